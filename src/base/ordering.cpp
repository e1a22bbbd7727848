#include "ordering.h"

#include "dates.h"
#include "text.h"

#include <algorithm>
#include <cstring>
#include <numeric>

namespace
{
int sign(int number)
{
    return (number > 0) - (number < 0);
}
} // namespace

int CompareStringsAsc(const QString &a, const QString &b)
{
    return sign(toWindows1251(a).compare(toWindows1251(b)));
}

int CompareStringsDesc(const QString &a, const QString &b)
{
    return -CompareStringsAsc(a, b);
}

int CompareDateTimes(const QString &a, const QString &b)
{
    const std::optional<QDateTime> first = toDateTime(a);
    const std::optional<QDateTime> second = toDateTime(b);
    if (!first || !second)
        return int(!first) - int(!second);
    return int(*first > *second) - int(*first < *second);
}

std::vector<int> sortedOrder(int rowCount, const std::function<QString(int row)> &key,
                             const std::function<QString(int row)> &rowText)
{
    // What is compared is key, "@" and row text together, so "A1" stands before "A". The row text
    // is appended only to items that another one equals up to there: mostly to none.
    struct Item {
        QByteArray text;
        bool complete = false;
    };
    std::vector<Item> items(rowCount);
    for (int row = 0; row < rowCount; ++row)
        items[row].text = toWindows1251(key(row) + '@');

    const auto wholeText = [&](int row) -> const QByteArray & {
        Item &item = items[row];
        if (!item.complete)
            item.text += toWindows1251(rowText(row));
        item.complete = true;
        return item.text;
    };
    const auto isBefore = [&](int a, int b) {
        const QByteArray &first = items[a].text;
        const QByteArray &second = items[b].text;
        const int difference = std::memcmp(first.constData(), second.constData(),
                                           std::min(first.size(), second.size()));
        if (difference != 0)
            return difference < 0;
        const int wholeDifference = wholeText(a).compare(wholeText(b));
        return wholeDifference != 0 ? wholeDifference < 0 : a < b;
    };

    std::vector<int> order(rowCount);
    std::iota(order.begin(), order.end(), 0);
    std::sort(order.begin(), order.end(), isBefore);
    return order;
}
