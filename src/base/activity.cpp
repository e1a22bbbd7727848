#include "activity.h"

#include <QEventLoop>
#include <QTimer>

#include <utility>

Activity &Activity::instance()
{
    static Activity activity;
    return activity;
}

void Activity::whenIdle(QObject *context, std::function<void()> function)
{
    m_waiting.append({context, std::move(function)});
    if (m_waiting.size() == 1)
        callWaiting();
}

void Activity::enter()
{
    if (++m_marks == 1)
        emit runningChanged(true);
}

void Activity::leave()
{
    if (--m_marks > 0)
        return;
    emit runningChanged(false);
    callWaitingLater();
}

void Activity::callWaiting()
{
    if (isRunning() || m_waiting.isEmpty())
        return;
    const auto [context, function] = m_waiting.takeFirst();
    // The next one gets its turn even while this one has a dialog open.
    callWaitingLater();
    if (context)
        function();
}

void Activity::callWaitingLater()
{
    if (!m_waiting.isEmpty())
        QMetaObject::invokeMethod(this, &Activity::callWaiting, Qt::QueuedConnection);
}

void Activity::pause(std::chrono::milliseconds duration)
{
    QEventLoop loop;
    QTimer::singleShot(duration, &loop, &QEventLoop::quit);
    loop.exec();
}

Activity::Wait::Wait(QString awaited, bool canStop)
    : m_awaited(std::move(awaited))
    , m_canStop(canStop)
    , m_outer(std::exchange(instance().m_wait, this))
{
    emit instance().waitChanged();
}

Activity::Wait::~Wait()
{
    instance().m_wait = m_outer;
    emit instance().waitChanged();
}
