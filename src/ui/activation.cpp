/*
 * Watches show and hide events and turns those that bring the user to a window into calls of one
 * function. The filter only listens: it returns false, so events go on to their receivers.
 */
#include "activation.h"

#include "dialogs.h"

#include <QApplication>
#include <QEvent>
#include <QScopedValueRollback>

namespace
{
/// A window of the program's own, not a menu, a notice or a question.
bool isPlace(const QWidget *widget)
{
    const Qt::WindowType type = widget->windowType();
    return (type == Qt::Window || type == Qt::Dialog) &&
           !widget->testAttribute(Qt::WA_ShowWithoutActivating) && !isQuestion(widget);
}
} // namespace

Activation::Activation(QWidget *window, When when, std::function<void()> function)
    : QObject(window)
    , m_window(window)
    , m_when(when)
    , m_function(std::move(function))
{
    // Closing dialogs are other objects than the window, so noticing them takes a filter on the
    // whole application.
    if (when == When::Shown)
        window->installEventFilter(this);
    else
        qApp->installEventFilter(this);
}

bool Activation::eventFilter(QObject *watched, QEvent *event)
{
    // Spontaneous ones come from minimising and restoring.
    if (event->spontaneous() || m_calling)
        return false;
    if (event->type() == QEvent::Show && watched == m_window) {
        // Queued, because the event comes before the window has been painted.
        QMetaObject::invokeMethod(this, &Activation::call, Qt::QueuedConnection);
    } else if (event->type() == QEvent::Hide && m_when == When::ShownOrReturnedTo &&
               watched->isWidgetType()) {
        const auto *closed = static_cast<QWidget *>(watched);
        if (closed->isWindow() && closed->parentWidget() &&
            closed->parentWidget()->window() == m_window->window() && isPlace(closed))
            call();
    }
    return false;
}

void Activation::call()
{
    // A queued call may arrive when the window is hidden again.
    if (m_calling || !m_window->isVisible())
        return;
    const QScopedValueRollback calling(m_calling, true);
    m_function();
}
