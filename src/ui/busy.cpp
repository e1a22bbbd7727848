#include "busy.h"

#include "progress_window.h"

#include <QApplication>
#include <QCursor>

namespace
{
constexpr int paintPause = 40;  // ms
constexpr int drainLimit = 100; // ms
int busyDepth = 0;
} // namespace

Busy::Busy(QWidget *window)
    : m_window(window ? window->window() : QApplication::activeWindow())
{
    ++busyDepth;
    m_started.start();
    const QCursor *cursor = QGuiApplication::overrideCursor();
    if (!cursor || cursor->shape() != Qt::WaitCursor) {
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
        m_cursorSet = true;
    }
}

Busy::~Busy()
{
    delete m_progress;
    // Clicks and keys that came while nothing was painted are still queued. They must meet the
    // lock, not press a button when it is gone.
    QCoreApplication::processEvents(QEventLoop::AllEvents, drainLimit);
    if (m_cursorSet)
        QGuiApplication::restoreOverrideCursor();
    --busyDepth;
}

int Busy::depth()
{
    return busyDepth;
}

void Busy::progress(const QString &text, int done, int total)
{
    progressWindow().report(text, done, total);
    if (m_painted.isValid() && m_painted.elapsed() < paintPause)
        return;
    QCoreApplication::processEvents();
    m_painted.start();
}

void Busy::allowStop(const QString &caption)
{
    progressWindow().allowStop(caption);
}

bool Busy::stopRequested() const
{
    return m_progress && m_progress->stopRequested();
}

ProgressWindow &Busy::progressWindow()
{
    if (!m_progress)
        m_progress = new ProgressWindow(m_window, m_started);
    return *m_progress;
}
