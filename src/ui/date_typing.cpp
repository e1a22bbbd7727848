#include "date_typing.h"

#include <QApplication>
#include <QDateTimeEdit>
#include <QKeyEvent>
#include <QLineEdit>

#include <utility>

DateTyping::DateTyping(QObject *parent)
    : QObject(parent)
{
    qApp->installEventFilter(this);
}

bool DateTyping::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return false;
    auto *field = qobject_cast<QDateTimeEdit *>(watched);
    if (!field || field->isReadOnly())
        return false;
    const QString typed = static_cast<QKeyEvent *>(event)->text();
    const bool isDigit = !typed.isEmpty() && typed.front().isDigit();
    const bool isAfterDigit = std::exchange(m_afterDigit, isDigit);
    const auto *text = field->findChild<QLineEdit *>();
    // The last digit of a day has gone on to the month by itself, and selected it.
    if (typed == "." && isAfterDigit && text->hasSelectedText())
        return true;
    const bool isAllSelected = text->selectedText() == text->text();
    if (isDigit && (isAllSelected || (!text->hasSelectedText() && text->cursorPosition() == 0)))
        field->setSelectedSection(field->sectionAt(0));
    return false;
}
