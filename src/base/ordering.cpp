#include "ordering.h"

#include "check_digits.h"
#include "dates.h"
#include "text.h"

#include <QtEndian>

#include <algorithm>
#include <array>
#include <cstring>
#include <span>

namespace
{
int sign(int number)
{
    return (number > 0) - (number < 0);
}

/// A row, and the part of its text that is being compared, as numbers. Codes of one product differ
/// within the first part.
struct SortItem {
    std::array<quint64, 3> part{};
    int row = 0;

    bool operator<(const SortItem &other) const
    {
        return part != other.part ? part < other.part : row < other.row;
    }
};

constexpr qsizetype partSize = sizeof(SortItem::part);
using TextFrom = std::function<QString(int row, qsizetype position)>;

/// Sorts by the texts from the position on: by their next bytes, and those that are equal in
/// them by what follows. Much quicker than comparing whole texts, which mostly begin alike.
void sortFrom(qsizetype position, std::span<SortItem> items, const TextFrom &textFrom)
{
    bool allEnded = true;
    for (SortItem &item : items) {
        const QByteArray bytes = toWindows1251(textFrom(item.row, position));
        item.part = {};
        std::memcpy(item.part.data(), bytes.constData(), std::min(bytes.size(), partSize));
        for (quint64 &number : item.part)
            number = qFromBigEndian(number);
        allEnded = allEnded && bytes.isEmpty();
    }
    if (allEnded)
        return;

    std::sort(items.begin(), items.end());
    for (auto first = items.begin(); first != items.end();) {
        const auto last = std::find_if(
            first, items.end(), [first](const SortItem &item) { return item.part != first->part; });
        if (last - first > 1)
            sortFrom(position + partSize, {first, last}, textFrom);
        first = last;
    }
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

QByteArray sortKey(const QString &cell)
{
    constexpr int longestNumber = 30;
    const QByteArray text = toWindows1251(cell);
    if (text.isEmpty())
        return text;
    if (!IsDigits(cell.first(1)))
        return '2' + text;
    if (const std::optional<QDateTime> time = toDateTime(cell))
        return '1' + time->toString("yyyyMMddHHmmss").toLatin1();

    QString number = cell;
    number.remove(u' ').remove(QChar::Nbsp).replace(',', '.');
    const qsizetype whole = number.contains('.') ? number.indexOf('.') : number.size();
    if (whole > longestNumber || !IsDigits(QString(number).remove(whole, 1)))
        return '2' + text;
    return '0' + QByteArray(longestNumber - whole, '0') + number.toLatin1();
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
    std::vector<SortItem> items(rowCount);
    for (int row = 0; row < rowCount; ++row)
        items[row].row = row;

    // What counts is key, "@" and row text together, so "A1" stands before "A". The row text is
    // made only where the keys don't decide.
    sortFrom(0, items, [&](int row, qsizetype position) {
        QString text = key(row);
        if (position + partSize > text.size())
            text += '@' + rowText(row);
        return text.mid(position, partSize);
    });

    std::vector<int> order(rowCount);
    std::transform(items.begin(), items.end(), order.begin(),
                   [](const SortItem &item) { return item.row; });
    return order;
}
