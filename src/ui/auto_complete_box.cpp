#include "auto_complete_box.h"

#include <QAbstractItemView>
#include <QCompleter>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScreen>
#include <QScrollBar>

AutoCompleteBox::AutoCompleteBox(QWidget *parent)
    : QComboBox(parent)
    , m_completer(new QCompleter(&m_proposals, this))
{
    setEditable(true);
    setInsertPolicy(NoInsert);
    // Long entries must not stretch the form.
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(10);

    // The proposals are sorted out here, and the completer is told that case matters: else the
    // combo box would replace "michelin" by its entry "MICHELIN" when the user leaves the field.
    m_completer->setCompletionMode(QCompleter::UnfilteredPopupCompletion);
    m_completer->setCaseSensitivity(Qt::CaseSensitive);
    m_completer->setMaxVisibleItems(12);
    // Not QComboBox::setCompleter(), which empties the field when the drop-down list lacks what was
    // chosen.
    lineEdit()->setCompleter(m_completer);
    m_completer->popup()->installEventFilter(this);

    connect(lineEdit(), &QLineEdit::textEdited, this, &AutoCompleteBox::propose);
    connect(m_completer, qOverload<const QString &>(&QCompleter::activated), this,
            [this](const QString &text) {
                setEditText(text);
                emit chosen(text);
            });
    connect(this, &QComboBox::textActivated, this, &AutoCompleteBox::chosen);
}

void AutoCompleteBox::setEntries(const QStringList &entries)
{
    const QString text = currentText();
    const int cursor = lineEdit()->cursorPosition();
    clear();
    addItems(entries);
    setCurrentIndex(findText(text, Qt::MatchFixedString | Qt::MatchCaseSensitive));
    setEditText(text);
    lineEdit()->setCursorPosition(cursor);
}

void AutoCompleteBox::propose(const QString &typed)
{
    m_typed = typed;
    QStringList all = m_candidates;
    if (all.isEmpty()) {
        for (int i = 0; i < count(); ++i)
            all.append(itemText(i));
    }
    QStringList proposals;
    for (const QString &candidate : std::as_const(all)) {
        const bool matches = m_match == Match::Beginning
                                 ? candidate.startsWith(typed, Qt::CaseInsensitive)
                                 : candidate.contains(typed, Qt::CaseInsensitive);
        if (matches && !candidate.isEmpty())
            proposals.append(candidate);
    }
    // A list of nothing but what has been typed is only in the way.
    if (proposals == QStringList(typed))
        proposals.clear();
    m_proposals.setStringList(proposals);

    widenToEntries(m_completer->popup());
}

void AutoCompleteBox::showPopup()
{
    widenToEntries(view());
    QComboBox::showPopup();
}

/// Codes with their descriptions are told apart by how they end.
void AutoCompleteBox::widenToEntries(QAbstractItemView *list) const
{
    const int needed = list->sizeHintForColumn(0) + list->verticalScrollBar()->sizeHint().width();
    list->setMinimumWidth(
        qMin(needed, screen()->availableGeometry().right() - mapToGlobal(QPoint()).x()));
}

void AutoCompleteBox::keyPressEvent(QKeyEvent *event)
{
    // Plain arrows would put the neighbouring entry in place of what has been typed.
    if ((event->key() == Qt::Key_Down || event->key() == Qt::Key_Up) && !event->modifiers()) {
        if (event->key() == Qt::Key_Down)
            showPopup();
        event->accept();
        return;
    }
    QComboBox::keyPressEvent(event);
}

/// Turning the wheel is meant for the form around the field.
void AutoCompleteBox::wheelEvent(QWheelEvent *event)
{
    event->ignore();
}

bool AutoCompleteBox::eventFilter(QObject *watched, QEvent *event)
{
    // The arrows show each proposal in the field; Esc brings back what was typed.
    if (watched == m_completer->popup() && event->type() == QEvent::KeyPress &&
        static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape)
        setEditText(m_typed);
    return QComboBox::eventFilter(watched, event);
}
