#include "service_pause.h"

#include "busy.h"

#include <QDeadlineTimer>

#include <algorithm>

using namespace std::chrono_literals;

bool waitForService(Busy &busy, int seconds, int done, int total)
{
    constexpr int longestPause = 120;
    const QDeadlineTimer end(std::chrono::seconds(std::min(seconds, longestPause)));
    while (!busy.stopRequested() && !end.hasExpired()) {
        busy.progress("Честный знак просит подождать " +
                          QString::number(end.remainingTime() / 1000 + 1) + " сек.",
                      done, total);
        Activity::pause(100ms);
    }
    return !busy.stopRequested();
}
