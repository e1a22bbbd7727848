#include "sale_date.h"

#include "dates.h"
#include "text.h"

std::optional<QDateTime> saleTime(const QString &text)
{
    const QString told = trimmedText(text);
    if (!told.contains(u'-'))
        return toDateTime(told);
    const QDate date = QDate::fromString(told.left(10), Qt::ISODate);
    if (!date.isValid())
        return std::nullopt;
    const QTime time = QTime::fromString(told.mid(11, 8), Qt::ISODate);
    return QDateTime(date, time.isValid() ? time : QTime(0, 0));
}

QDate saleDate(const QString &text)
{
    return saleTime(text).value_or(now()).date();
}
