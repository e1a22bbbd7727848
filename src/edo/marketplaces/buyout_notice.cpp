/*
 * Turns the sheet of a Wildberries buyout notice into an outgoing invoice. boughtOut() takes the
 * number and date from the title, which also dates the shipment, and then makes one line of each
 * row below the header until the total. The notice gives only a sum with VAT, so lineOf() derives
 * the price from it and leaves the remaining amounts to computeLine().
 */
#include "buyout_notice.h"

#include "dates.h"
#include "marketplace_sheet.h"
#include "money.h"
#include "text.h"
#include "upd_lines.h"

#include <QRegularExpression>

namespace
{
/// Of a notice's table.
struct NoticeColumn {
    enum { Number, Article, Name, Quantity, Sum, VatRate };
};

/// The title reads "УВЕДОМЛЕНИЕ О ВЫКУПЕ № 77 от 2024-05-17".
UpdBasis basisIn(const QString &title)
{
    // The number ends before "от" only if a date in one of the two forms follows. Otherwise the
    // optional part matches nothing, the rest of the title becomes the number and the date stays
    // invalid.
    static const QRegularExpression pattern(
        R"(№\s*(.*?)(?:\s+от\s+(?:(\d{4}-\d\d-\d\d)|(\d\d\.\d\d\.\d{4})).*)?$)");
    const QRegularExpressionMatch match = pattern.match(title);
    const QDate date = match.captured(2).isEmpty()
                           ? toDate(match.captured(3)).value_or(QDate())
                           : QDate::fromString(match.captured(2), Qt::ISODate);
    return {"Уведомление о выкупе", trimmedText(match.captured(1)), date};
}

/// A rate as invoices write it, whether the cell says "22", "22 %", "0.22" or "Без НДС". Empty when
/// it is none.
QString rateIn(const QString &cell)
{
    static const QRegularExpression number(R"(\A(?:НДС)?\s*(\d{1,2}(?:[.,]\d+)?)\s*(%?)\z)",
                                           QRegularExpression::CaseInsensitiveOption);
    const QString rate = cell.simplified();
    // "0%" has its sign and so goes on to the pattern, which gives it back as "0%".
    if (vatPercent(rate) == 0 && !rate.endsWith('%'))
        return vatRates().first();
    const QRegularExpressionMatch match = number.match(rate);
    if (!match.hasMatch())
        return {};
    double percent = match.captured(1).replace(',', '.').toDouble();
    // "0,22" becomes 22 here, while "0.5%" keeps its value and is refused below as not whole.
    if (match.capturedView(2).isEmpty() && percent < 1) // a spreadsheet keeps percentages so
        percent *= 100;
    const int whole = qRound(percent);
    // The tolerance absorbs what binary fractions add when 0.22 is multiplied by 100.
    return qAbs(percent - whole) < 0.001 ? QString::number(whole) + '%' : QString();
}

/// The notice tells the sum with VAT; everything else follows from it.
UpdLine lineOf(const QStringList &row, const QString &usualRate)
{
    UpdLine line;
    line.number = QString::number(toInteger(row.value(NoticeColumn::Number)).value_or(0));
    line.name = row.value(NoticeColumn::Name) + ' ' + row.value(NoticeColumn::Article);
    // In thousandths: "2,5" gives 2500, and a text that is no number gives 0.
    line.quantity =
        qRound64(QString(row.value(NoticeColumn::Quantity)).replace(',', '.').toDouble() * 1000);
    line.unit = "шт";
    line.vatRate = rateIn(row.value(NoticeColumn::VatRate));
    if (line.vatRate.isEmpty())
        line.vatRate = usualRate;
    line.productCode = row.value(NoticeColumn::Article);
    line.settledSum = toKopecks(row.value(NoticeColumn::Sum)).value_or(0);
    // Adding half the divisor rounds to the nearest kopeck: 200000 kopecks for 3 pieces (3000)
    // give 66667. A quantity of 0 gives a price of 0 instead of a division by zero.
    line.priceWithVat =
        *line.quantity > 0 ? (*line.settledSum * 1000 + *line.quantity / 2) / *line.quantity : 0;
    computeLine(line);
    return line;
}
} // namespace

OutgoingUpd boughtOut(const MarketplaceSheet &sheet, const QList<QStringList> &rows,
                      const QString &usualRate)
{
    OutgoingUpd invoice;
    invoice.source = OutgoingUpd::Source::Buyout;
    invoice.basis = basisIn(rows.at(sheet.titleRow).at(sheet.titleColumn));
    invoice.shipment.buyerInn = "9714053621";
    invoice.shipment.buyerName = "ООО \"РВБ\"";
    invoice.shipment.date = invoice.basis.date;
    for (const QStringList &row : rows.sliced(sheet.headerRow + 1)) {
        // Whatever stands below the total is not read.
        if (row.value(NoticeColumn::Number).contains("Итого:"))
            break;
        invoice.lines << lineOf(row, usualRate);
    }
    return invoice;
}
