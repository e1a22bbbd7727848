#pragma once

#include <QString>

#include <optional>

// Numbers as people type them, and copy them from pages, letters and accounting programs.

/// "4 500 шт" as "4500" and "12.5" as "12,5": digits with at most one comma. A text that holds no
/// number, or several, stays as it is; without any digit nothing remains.
QString plainNumber(const QString &typed);

/// The same of an amount of money, which may have points between its thousands and a dash before
/// its kopecks: "4.500,50 руб.", "4500-50".
QString plainAmount(const QString &typed);

/// How many pieces: "10,000", as accounting programs write ten, is ten. Nothing for "12,5".
std::optional<int> toCount(const QString &typed);
