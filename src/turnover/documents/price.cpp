#include "price.h"

#include "text.h"

#include <QRegularExpression>

QString fullPrice(const QString &price)
{
    // Decimal digits all the way: binary fractions would lose a kopeck here and there.
    static const QRegularExpression number("^([0-9]{0,12})(?:[.,]([0-9]*))?$");
    const QRegularExpressionMatch match = number.match(trimmedText(price));
    const QString roubles = match.captured(1);
    const QString fraction = match.captured(2);
    if (roubles.isEmpty() && fraction.isEmpty())
        return {};

    const qint64 tenths = (roubles + fraction.leftJustified(3, '0', true)).toLongLong();
    const qint64 kopecks = (tenths + 5) / 10;
    return QString("%1,%2").arg(kopecks / 100).arg(kopecks % 100, 2, 10, QChar('0'));
}

QString priceInKopecks(const QString &price)
{
    return fullPrice(price).remove(',');
}
