#pragma once

#include <QList>
#include <QObject>
#include <QPointer>

#include <atomic>
#include <chrono>
#include <functional>

/// Whether the program is in the middle of something: a request, an import, a print.
///
/// While it is, the windows take no input, and whatever comes from elsewhere (timers, scanners,
/// sockets) waits by handing its work to whenIdle().
class Activity : public QObject
{
    Q_OBJECT

public:
    static Activity &instance();

    bool isRunning() const { return m_marks > 0; }

    /// Calls the function once nothing runs any more: at once, or after the last mark has gone, and
    /// then from the event loop, so that it never runs inside the command that held the mark.
    /// Several are called in the order they came, each one waiting if the one before it started
    /// something. Not called when the context is gone by then.
    void whenIdle(QObject *context, std::function<void()> function);

    /// Waits while the windows go on painting. What runs meanwhile holds a mark.
    static void pause(std::chrono::milliseconds duration);

    /// Something runs as long as this object lives.
    class Mark
    {
    public:
        Mark() { instance().enter(); }
        ~Mark() { instance().leave(); }
        Mark(const Mark &) = delete;
        Mark &operator=(const Mark &) = delete;
    };

    /// Something outside the program is waited for as long as this object lives, a service as a
    /// rule. Only one at a time is told of.
    class Wait
    {
    public:
        Wait(QString awaited, bool canStop);
        ~Wait();
        Wait(const Wait &) = delete;
        Wait &operator=(const Wait &) = delete;

        const QString &awaited() const { return m_awaited; }
        bool canStop() const { return m_canStop; }
        /// Asks whoever waits to give up; heeded where stopping does no harm.
        void stop() { m_isStopped = m_canStop; }
        /// From any thread.
        bool isStopped() const { return m_isStopped; }

    private:
        QString m_awaited;
        bool m_canStop;
        std::atomic_bool m_isStopped = false;
        Wait *m_outer;
    };
    /// The present one; null when nothing is waited for.
    Wait *wait() const { return m_wait; }

signals:
    void runningChanged(bool running);
    void waitChanged();

private:
    Activity() = default;
    void enter();
    void leave();
    void callWaiting();
    void callWaitingLater();

    int m_marks = 0;
    Wait *m_wait = nullptr;
    QList<std::pair<QPointer<QObject>, std::function<void()>>> m_waiting;
};
