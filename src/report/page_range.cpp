#include "page_range.h"

#include "text.h"

#include <QRegularExpression>

#include <numeric>

namespace
{
struct RangePart {
    std::optional<int> from;
    std::optional<int> to;
    QString text;

    bool isRead() const { return from && to && *from <= *to; }
};

QList<RangePart> partsOf(const QString &range)
{
    static const QRegularExpression separators("[,;]");
    static const QRegularExpression dashes("[-‐‑–—−]");
    QList<RangePart> parts;
    for (const QString &text : range.split(separators)) {
        const QStringList ends = text.split(dashes);
        if (text.trimmed().isEmpty())
            continue;
        RangePart part{toInteger(ends.first().trimmed()), {}, text.trimmed()};
        if (ends.size() <= 2)
            part.to = toInteger(ends.last().trimmed());
        parts << part;
    }
    return parts;
}
} // namespace

QList<int> numbersOfRange(const QString &range, int first, int last)
{
    QList<int> numbers;
    if (range.trimmed().isEmpty()) {
        numbers.resize(last - first + 1);
        std::iota(numbers.begin(), numbers.end(), first);
        return numbers;
    }
    if (!unreadPartOfRange(range).isEmpty())
        return {};
    for (const RangePart &part : partsOf(range)) {
        for (int number = qMax(*part.from, first); number <= qMin(*part.to, last); ++number)
            numbers << number;
    }
    return numbers;
}

QString unreadPartOfRange(const QString &range)
{
    for (const RangePart &part : partsOf(range)) {
        if (!part.isRead())
            return part.text;
    }
    return {};
}
