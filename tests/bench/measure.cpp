/*
 * Times pieces of work, reads the peak memory and judges both against limits. compare() turns two
 * series of times into a ratio and hands it to holds(), which measures, prints a line and repeats
 * if the limit was broken.
 */
#include "measure.h"

#include <QElapsedTimer>
#include <QFile>

#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <vector>

namespace
{
// Takes a copy, since nth_element reorders it. The list must not be empty; of an even number, the
// upper of the two middle values is returned.
double median(std::vector<double> values)
{
    const auto middle = values.begin() + std::ptrdiff_t(values.size() / 2);
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}
} // namespace

double milliseconds(const std::function<void()> &work)
{
    QElapsedTimer timer;
    timer.start();
    work();
    return double(timer.nsecsElapsed()) / 1e6;
}

double freshMilliseconds(const std::function<void()> &work)
{
    // Gives free heap memory back before the clock starts, so that the work has to ask the system
    // for it again, much as in a program just started.
    malloc_trim(0);
    return milliseconds(work);
}

double peakMegabytes()
{
    QFile status("/proc/self/status");
    if (status.open(QIODevice::ReadOnly)) {
        for (const QByteArray &line : status.readAll().split('\n')) {
            // The line reads like "VmHWM:  204800 kB"; its second word divided by 1024 gives 200
            // MB.
            if (line.startsWith("VmHWM:"))
                return line.simplified().split(' ').at(1).toDouble() / 1024;
        }
    }
    qFatal("The system does not tell the memory used");
}

// One try within the limit is enough, as other load on the machine can spoil a measurement. Only a
// third failure in a row counts as broken.
bool holds(const QString &what, const QString &limit, const std::function<Measured()> &measure)
{
    constexpr int tries = 3;
    for (int tried = 1;; ++tried) {
        const Measured measured = measure();
        const bool isLast = measured.isWithin || tried == tries;
        const QString verdict = measured.isWithin ? u"ok"_qs
                                : isLast          ? u"TOO MUCH"_qs
                                                  : u"again"_qs;
        std::printf("%s\n",
                    qPrintable(what.leftJustified(46) + " " + measured.text.leftJustified(32) +
                               " " + limit.leftJustified(10) + " " + verdict));
        std::fflush(stdout);
        if (isLast)
            return measured.isWithin;
    }
}

bool compare(const QString &what, double limit, const std::function<double()> &work,
             const std::function<double()> &bareWork)
{
    return holds(what, QString::number(limit) + " times", [&]() -> Measured {
        constexpr std::size_t fewest = 3;
        constexpr std::size_t most = 9;
        constexpr qint64 enough = 3000; // ms
        std::vector<double> times;
        std::vector<double> bareTimes;
        QElapsedTimer started;
        started.start();
        // At least three rounds however long they take, then more up to nine until three seconds
        // have passed. The two works alternate, so a slow spell of the machine hits both.
        while (times.size() < fewest || (times.size() < most && started.elapsed() < enough)) {
            times.push_back(work());
            bareTimes.push_back(bareWork());
        }
        const double time = median(times);
        const double bareTime = median(bareTimes);
        // Medians of 30 and 12 ms give 2.5. The exact ratio is judged but a rounded one printed,
        // so 1.54 shows as 1.5 and still breaks a limit of 1.5.
        const double ratio = time / bareTime;
        return {QString("%1 times (%2 / %3 ms)")
                    .arg(ratio, 0, 'f', 1)
                    .arg(time, 0, 'f', 1)
                    .arg(bareTime, 0, 'f', 1),
                ratio <= limit};
    });
}
