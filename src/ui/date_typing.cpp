#include "date_typing.h"

#include "dates.h"
#include "fields.h"
#include "typed_text.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDateTimeEdit>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenuBar>
#include <QRegularExpression>

std::optional<QDate> typedDate(const QString &typed, QDate shown)
{
    const QString text = typedLine(typed);
    if (const std::optional<QDate> date = toDateFromAnywhere(text))
        return date;
    static const QRegularExpression parts(
        R"(\A[^\d]*(\d{1,2})(?:[^\w]+(\d{1,2})(?:[^\w]+(\d{4}|\d\d))?|(\d\d)(\d{4}|\d\d)?)?\W*(?:г\W*)?\z)",
        QRegularExpression::UseUnicodePropertiesOption);
    const QRegularExpressionMatch match = parts.match(text);
    const bool hasYear = match.capturedLength(3) + match.capturedLength(5) > 0;
    if (!match.hasMatch() || (!hasYear && !shown.isValid()))
        return {};
    const auto told = [&match](int apart, int together, int shownPart) {
        const QString digits = match.captured(apart) + match.captured(together);
        return digits.isEmpty() ? shownPart : digits.toInt();
    };
    const int year = told(3, 5, shown.year());
    const QDate date(year < 100 ? 2000 + year : year, told(2, 4, shown.month()),
                     match.captured(1).toInt());
    return date.isValid() ? std::optional(date) : std::nullopt;
}

namespace
{
QLineEdit *textOf(const QDateTimeEdit *field)
{
    return field->findChild<QLineEdit *>();
}

/// Tool buttons, menus and shortcuts take no focus.
bool isCommand(const QObject *watched, const QEvent *event)
{
    return event->type() == QEvent::Shortcut || (event->type() == QEvent::MouseButtonPress &&
                                                 (qobject_cast<const QAbstractButton *>(watched) ||
                                                  qobject_cast<const QMenuBar *>(watched)));
}

/// Over a whole date a digit takes the place of the one behind the cursor, as on a paper form, and
/// a pasted date that of all.
void selectReplaced(QLineEdit *text, const QKeyEvent *key)
{
    static const QRegularExpression whole(R"(\A\d\d\.\d\d\.\d{4}\z)");
    const QString typed = key->text();
    const int cursor = text->cursorPosition();
    if (text->hasSelectedText() || !whole.match(text->text()).hasMatch())
        return;
    if (key->matches(QKeySequence::Paste)) {
        text->selectAll();
    } else if (!typed.isEmpty() && cursor < text->text().size()) {
        const bool isBeforeDot = text->text().at(cursor) == '.';
        if (typed == "." ? isBeforeDot : typed.front().isDigit())
            text->setSelection(cursor + (isBeforeDot && typed != "." ? 1 : 0), 1);
    }
}

/// Qt follows the cursor to know which part of a date is meant by the arrow keys, and whether Tab
/// leaves the field. It would also move the cursor while somebody types.
constexpr char cursorSlot[] = "_q_editorCursorPositionChanged";

void tellCursor(QDateTimeEdit *field)
{
    QMetaObject::invokeMethod(field, cursorSlot, Q_ARG(int, -1),
                              Q_ARG(int, textOf(field)->cursorPosition()));
}
} // namespace

DateTyping::DateTyping(QObject *parent)
    : QObject(parent)
{
    qApp->installEventFilter(this);
}

bool DateTyping::eventFilter(QObject *watched, QEvent *event)
{
    if (isCommand(watched, event)) {
        if (auto *open = qobject_cast<QDateTimeEdit *>(QApplication::focusWidget()))
            read(open);
    }
    auto *field = qobject_cast<QDateTimeEdit *>(watched);
    if (!field || field->isReadOnly())
        return false;
    switch (event->type()) {
    case QEvent::Polish:
        textOf(field)->setValidator(nullptr);
        disconnect(textOf(field), SIGNAL(cursorPositionChanged(int, int)), field,
                   SLOT(_q_editorCursorPositionChanged(int, int)));
        field->setKeyboardTracking(false);
        break;
    case QEvent::FocusIn:
        // As in other fields; Qt selects the day alone.
        if (static_cast<QFocusEvent *>(event)->reason() != Qt::MouseFocusReason)
            QMetaObject::invokeMethod(textOf(field), &QLineEdit::selectAll, Qt::QueuedConnection);
        break;
    case QEvent::ContextMenu: // with "paste" in it
        textOf(field)->selectAll();
        break;
    case QEvent::FocusOut:
        read(field);
        break;
    case QEvent::KeyPress:
        return type(field, static_cast<QKeyEvent *>(event));
    default:
        break;
    }
    return false;
}

/// Returns whether the key has done all that it does.
bool DateTyping::type(QDateTimeEdit *field, QKeyEvent *key)
{
    switch (key->key()) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab: // leave the field from any part of the date
        read(field);
        textOf(field)->setCursorPosition(
            key->key() == Qt::Key_Tab ? int(dateText(field->date()).size()) : 0);
        tellCursor(field);
        return false;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        read(field);
        // Another date may follow; Qt selects the year alone.
        QMetaObject::invokeMethod(textOf(field), &QLineEdit::selectAll, Qt::QueuedConnection);
        return false;
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        read(field);
        tellCursor(field);
        return false;
    default:
        break;
    }
    if (m_typedInto != field) {
        m_typedInto = field;
        m_before = field->date();
    }
    QLineEdit *text = textOf(field);
    selectReplaced(text, key);
    text->event(key); // sendEvent() would hand a key that isn't taken to the field again
    const QString typed = text->text();
    const int cursor = text->cursorPosition();
    if (const std::optional<QDate> date = toDate(typed);
        date && dateText(*date) == typed && *date != field->date()) {
        field->setDate(*date);
        text->setCursorPosition(cursor);
    }
    return key->isAccepted();
}

void DateTyping::read(QDateTimeEdit *field)
{
    const QDate before = m_typedInto == field ? m_before : field->date();
    m_typedInto = nullptr;
    const QString typed = textOf(field)->text();
    if (typed == dateText(field->date()))
        return;
    const std::optional<QDate> date = typedDate(typed, before);
    field->setDate(date.value_or(before)); // the same one, too: it replaces the typed text
    if (!date && !typed.isEmpty())
        showHint(field, "Нет такой даты: " + typed + ". Осталась " + dateText(before));
}
