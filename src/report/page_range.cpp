#include "page_range.h"

#include "text.h"

#include <numeric>

QList<int> pagesOfRange(const QString &range, int pageCount)
{
    QList<int> pages;
    if (range.trimmed().isEmpty()) {
        pages.resize(pageCount);
        std::iota(pages.begin(), pages.end(), 1);
        return pages;
    }
    for (const QString &part : range.split(u',')) {
        const QStringList ends = part.split(u'-');
        const int first = toInteger(ends.first().trimmed()).value_or(0);
        const int last = toInteger(ends.last().trimmed()).value_or(0);
        if (ends.size() > 2 || first < 1)
            continue;
        for (int page = first; page <= qMin(last, pageCount); ++page)
            pages << page;
    }
    return pages;
}
