#include "sale_date.h"

#include "dates.h"

QDate saleDate(const QString &text)
{
    const QDate date = text.contains(u'-') ? QDate::fromString(text.left(10), Qt::ISODate)
                                           : toDateTime(text).value_or(QDateTime()).date();
    return date.isValid() ? date : now().date();
}
