#pragma once

#include <QString>

#include <functional>
#include <vector>

// Lists are sorted by the character codes of Windows-1251, as users are used to see them.

int CompareStringsAsc(const QString &a, const QString &b);  ///< -1, 0 or 1
int CompareStringsDesc(const QString &a, const QString &b); ///< the inverse

/// What a cell is sorted by among those of its column, as bytes to be compared: numbers and sums by
/// their value, then dates by time, then texts.
QByteArray sortKey(const QString &cell);

/// Earlier before later; a text that is no date and time comes after all that are.
int CompareDateTimes(const QString &a, const QString &b);

/// The order in which rows stand when sorted by a key each, equal keys by the rows' own texts.
/// Returns row indexes. Made for tables of more than 100 000 rows.
std::vector<int> sortedOrder(int rowCount, const std::function<QString(int row)> &key,
                             const std::function<QString(int row)> &rowText);
