#include "page_range.h"

#include "text.h"

#include <numeric>

QList<int> numbersOfRange(const QString &range, int first, int last)
{
    QList<int> numbers;
    if (range.trimmed().isEmpty()) {
        numbers.resize(last - first + 1);
        std::iota(numbers.begin(), numbers.end(), first);
        return numbers;
    }
    for (const QString &part : range.split(u',')) {
        const QStringList ends = part.split(u'-');
        const std::optional<int> from = toInteger(ends.first().trimmed());
        const std::optional<int> to = toInteger(ends.last().trimmed());
        if (ends.size() > 2 || !from || !to)
            continue;
        for (int number = qMax(*from, first); number <= qMin(*to, last); ++number)
            numbers << number;
    }
    return numbers;
}
