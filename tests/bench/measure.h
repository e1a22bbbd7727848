#pragma once

#include <QString>

#include <functional>

// Times are ratios to the bare work underneath, taken in turns in one run, so that the limits hold
// on any computer.

constexpr int codeCount = 150000;

double milliseconds(const std::function<void()> &work);

/// With memory that the system has to give first, as to a program that opens its first file.
/// Whether the heap still had what the last try has used would be chance, the same for every try,
/// and count for more than the work.
double freshMilliseconds(const std::function<void()> &work);

/// The most memory that this process has had so far.
double peakMegabytes();

struct Measured {
    QString text;
    bool isWithin; ///< the limit
};

/// Prints a line of the table for each try. What else the computer does can break any limit once:
/// false when it is broken three times running.
bool holds(const QString &what, const QString &limit, const std::function<Measured()> &measure);

/// The median of the work's times over that of the bare work. Both return milliseconds, so that
/// they can prepare without being timed.
bool compare(const QString &what, double limit, const std::function<double()> &work,
             const std::function<double()> &bareWork);
