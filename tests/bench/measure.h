#pragma once

#include <QString>

#include <functional>

// Times are ratios to the bare work underneath, taken in turns in one run, so that the limits hold
// on any computer.

constexpr int codeCount = 150000;

double milliseconds(const std::function<void()> &work);

/// The most memory that this process has had so far.
double peakMegabytes();

/// Prints a line of the table; false when the limit is broken.
bool report(const QString &what, const QString &measured, const QString &limit, bool holds);

/// The median of the work's times over that of the bare work. Both return milliseconds, so that
/// they can prepare without being timed.
bool compare(const QString &what, double limit, const std::function<double()> &work,
             const std::function<double()> &bareWork);
