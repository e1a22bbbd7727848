#include "cell_typing.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QEvent>
#include <QMenuBar>

namespace
{
/// The cell's field that has the focus, or holds what has it.
QWidget *openCell()
{
    for (QWidget *widget = QApplication::focusWidget(); widget; widget = widget->parentWidget()) {
        const QWidget *parent = widget->parentWidget();
        const auto *view =
            parent ? qobject_cast<QAbstractItemView *>(parent->parentWidget()) : nullptr;
        if (view && view->viewport() == parent)
            return widget;
    }
    return nullptr;
}
} // namespace

CellTyping::CellTyping()
{
    qApp->installEventFilter(this);
}

bool CellTyping::eventFilter(QObject *watched, QEvent *event)
{
    const bool isPressed =
        event->type() == QEvent::MouseButtonPress &&
        (qobject_cast<QAbstractButton *>(watched) || qobject_cast<QMenuBar *>(watched));
    if (!isPressed && event->type() != QEvent::Shortcut)
        return false;
    const QWidget *cell = openCell();
    const auto *pressed = qobject_cast<QWidget *>(watched);
    if (cell && pressed != cell && !(pressed && cell->isAncestorOf(pressed)))
        cell->parentWidget()->parentWidget()->setFocus(); // the cell is taken over as it closes
    return false;
}
