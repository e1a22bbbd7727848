#pragma once

#include <QString>

#include <functional>

// Times are ratios to the bare work underneath, taken in turns in one run, so that the limits hold
// on any computer.

constexpr int codeCount = 150000;

double milliseconds(const std::function<void()> &work);

/// The most memory that this process has had so far.
double peakMegabytes();

struct Measured {
    QString text;
    bool isWithin; ///< the limit
};

/// Prints a line of the table. How the memory happens to lie, or what else the computer does, can
/// break any limit once: false when it is broken three times running.
bool holds(const QString &what, const QString &limit, const std::function<Measured()> &measure);

/// The median of the work's times over that of the bare work. Both return milliseconds, so that
/// they can prepare without being timed.
bool compare(const QString &what, double limit, const std::function<double()> &work,
             const std::function<double()> &bareWork);
