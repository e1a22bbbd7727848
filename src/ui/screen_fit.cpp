#include "screen_fit.h"

#include <QApplication>
#include <QEvent>
#include <QScreen>
#include <QStyle>
#include <QWidget>

namespace
{
/// The size that the frame and title bar leave to a window. They aren't there yet when it opens.
QRect roomFor(const QWidget *window)
{
    const int title = window->style()->pixelMetric(QStyle::PM_TitleBarHeight, nullptr, window);
    constexpr int border = 4;
    return window->screen()->availableGeometry().adjusted(border, title + border, -border, -border);
}
} // namespace

ScreenFit::ScreenFit(QObject *parent)
    : QObject(parent)
{
    qApp->installEventFilter(this);
}

bool ScreenFit::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::Show || event->spontaneous() || !watched->isWidgetType())
        return false;
    auto *window = static_cast<QWidget *>(watched);
    const bool hasFrame = window->windowType() == Qt::Window || window->windowType() == Qt::Dialog;
    if (!window->isWindow() || !hasFrame || window->isMaximized() || window->isFullScreen())
        return false;
    const QRect room = roomFor(window);
    const QSize size = window->size().boundedTo(room.size());
    if (size != window->size())
        window->resize(size);
    // One that was placed by the program, or by its parent, must not hang over the edge.
    if (window->testAttribute(Qt::WA_Moved)) {
        const QPoint farthest = room.bottomRight() - QPoint(size.width(), size.height());
        window->move(std::clamp(window->x(), room.left(), std::max(room.left(), farthest.x())),
                     std::clamp(window->y(), room.top(), std::max(room.top(), farthest.y())));
    }
    return false;
}
