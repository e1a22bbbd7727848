/*
 * Keeps the amounts of a line in step with each other. A price without VAT leads up to cost, VAT
 * and sum; a price with VAT leads down from the sum to VAT, cost and price. setPrice chooses the
 * way and computeLine goes it, while agreedPriceWithVat tries both on copies to learn which one a
 * line that was read came from.
 */
#include "upd_lines.h"

#include "money.h"

namespace
{
/// Quantity times price, to the nearest kopeck. Quantities count thousandths.
qint64 costOf(qint64 quantity, qint64 price)
{
    // Half a kopeck goes up: 1500 thousandths at 333 make 499500, with 500 added 500000, so 500.
    return (quantity * price + 500) / 1000;
}
} // namespace

void computeLine(UpdLine &line)
{
    if (!line.quantity || !(line.price || line.priceWithVat))
        return;
    const int percent = vatPercent(line.vatRate).value_or(0);
    if (!line.priceWithVat) {
        line.cost = costOf(*line.quantity, *line.price);
        line.vat = vatOnTop(*line.cost, percent);
        line.sum = *line.cost + *line.vat;
        return;
    }
    line.sum = line.settledSum.value_or(costOf(*line.quantity, *line.priceWithVat));
    line.vat = vatWithin(*line.sum, percent);
    line.cost = *line.sum - *line.vat;
    // Rounded to the nearest kopeck too: a cost of 1000 for 3000 thousandths gives 333. Price
    // times quantity may therefore miss the cost, which is why cost comes from the sum and not
    // from this price.
    line.price =
        *line.quantity == 0 ? 0 : (*line.cost * 1000 + *line.quantity / 2) / *line.quantity;
}

void setPrice(UpdLine &line, qint64 price, PriceKind kind)
{
    line.hasCardPrice = false;
    line.settledSum.reset();
    if (kind == PriceKind::WithVat) {
        line.priceWithVat = price;
    } else {
        line.priceWithVat.reset();
        line.price = price;
    }
    computeLine(line);
}

std::optional<qint64> agreedPriceWithVat(const UpdLine &line, std::optional<qint64> known)
{
    if (!line.sum || !line.price || line.quantity.value_or(0) <= 0)
        return {};
    UpdLine plain = line;
    setPrice(plain, *line.price, PriceKind::WithoutVat);
    UpdLine agreed = line;
    setPrice(agreed, (*line.sum * 1000 + *line.quantity / 2) / *line.quantity, PriceKind::WithVat);
    const bool isPossible = agreed.price == line.price && agreed.cost == line.cost &&
                            agreed.vat == line.vat && agreed.sum == line.sum;
    const auto isWhole = [](qint64 kopecks) { return kopecks % 100 == 0; };
    // Example: one piece with price and cost 81.97, VAT 18.03 and sum 100.00. The price without
    // VAT explains the sum as well, but 100.00 is whole roubles and 81.97 is not, so 100.00 is
    // taken.
    const bool isSure = plain.sum != line.sum || agreed.priceWithVat == known ||
                        (isWhole(*agreed.priceWithVat) && !isWhole(*line.price));
    return isPossible && isSure ? agreed.priceWithVat : std::nullopt;
}

UpdTotals totalsOf(const QVector<UpdLine> &lines)
{
    UpdTotals totals;
    for (const UpdLine &line : lines) {
        totals.cost += line.cost.value_or(0);
        totals.vat += line.vat.value_or(0);
        totals.sum += line.sum.value_or(0);
    }
    return totals;
}
