#include "money.h"

#include "text.h"

#include <QRegularExpression>

namespace
{
/// Halves are rounded away from zero, so that a returned sum has the same VAT as the sold one.
qint64 roundedShare(qint64 amount, int part, int whole)
{
    const qint64 product = amount * part;
    return (product + (product < 0 ? -whole : whole) / 2) / whole;
}
} // namespace

std::optional<qint64> toKopecks(QStringView typed)
{
    // Blanks, also those that workbooks use, stand between thousands only. Twelve digits of roubles
    // leave room for all that is calculated with them.
    static const QRegularExpression amount(
        R"(\A([0-9]{1,3}(?:[\s\x{A0}\x{2009}\x{202F}][0-9]{3}){1,3}|[0-9]{0,12})(?:[.,]([0-9]*))?\z)");
    const QRegularExpressionMatch match = amount.match(trimmedText(typed));
    QString roubles = match.captured(1);
    const QString fraction = match.captured(2);
    if (roubles.isEmpty() && fraction.isEmpty())
        return {};
    roubles.removeIf([](QChar character) { return character.isSpace(); });
    const qint64 tenths = (roubles + fraction.leftJustified(3, '0', true)).toLongLong();
    return (tenths + 5) / 10;
}

QString moneyText(qint64 kopecks)
{
    const QString digits = QString::number(qAbs(kopecks)).rightJustified(3, '0');
    return (kopecks < 0 ? QString("-") : QString()) + digits.chopped(2) + ',' + digits.right(2);
}

QString fullAmount(QStringView typed)
{
    const std::optional<qint64> kopecks = toKopecks(typed);
    return kopecks ? moneyText(*kopecks) : QString();
}

std::optional<int> vatPercent(QStringView rate)
{
    if (rate.compare(u"без НДС", Qt::CaseInsensitive) == 0)
        return 0;
    static const QRegularExpression number(R"(\A([0-9]{1,2}) ?%\z)");
    const QRegularExpressionMatch match = number.match(rate);
    return match.hasMatch() ? std::optional(match.capturedView(1).toInt()) : std::nullopt;
}

const QStringList &vatRates()
{
    static const QStringList rates = {"без НДС", "0%", "5%", "7%", "10%", "22%"};
    return rates;
}

qint64 vatOnTop(qint64 cost, int percent)
{
    return roundedShare(cost, percent, 100);
}

qint64 vatWithin(qint64 sum, int percent)
{
    return roundedShare(sum, percent, 100 + percent);
}
