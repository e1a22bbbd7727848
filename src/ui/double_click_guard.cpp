#include "double_click_guard.h"

#include <QApplication>
#include <QEvent>
#include <QPushButton>

DoubleClickGuard::DoubleClickGuard(QObject *parent)
    : QObject(parent)
{
    qApp->installEventFilter(this);
}

bool DoubleClickGuard::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::MouseButtonDblClick)
        return false;
    const auto *button = qobject_cast<QPushButton *>(watched);
    return button && !button->text().isEmpty();
}
