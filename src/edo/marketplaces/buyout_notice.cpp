#include "buyout_notice.h"

#include "dates.h"
#include "marketplace_sheet.h"
#include "money.h"
#include "text.h"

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
    static const QRegularExpression pattern(
        R"(№\s*(.*?)(?:\s+от\s+(?:(\d{4}-\d\d-\d\d)|(\d\d\.\d\d\.\d{4})).*)?$)");
    const QRegularExpressionMatch match = pattern.match(title);
    const QDate date = match.captured(2).isEmpty()
                           ? toDate(match.captured(3)).value_or(QDate())
                           : QDate::fromString(match.captured(2), Qt::ISODate);
    return {"Уведомление о выкупе", trimmedText(match.captured(1)), date};
}

/// The notice tells the sum with VAT; everything else follows from it.
UpdLine lineOf(const QStringList &row, const QString &vatRate)
{
    UpdLine line;
    line.number = QString::number(toInteger(row.value(NoticeColumn::Number)).value_or(0));
    line.name = row.value(NoticeColumn::Name) + ' ' + row.value(NoticeColumn::Article);
    line.quantity =
        qRound64(QString(row.value(NoticeColumn::Quantity)).replace(',', '.').toDouble() * 1000);
    line.unit = "шт";
    line.vatRate = vatRate.isEmpty() ? row.value(NoticeColumn::VatRate) : vatRate;
    line.productCode = row.value(NoticeColumn::Article);
    line.sum = toKopecks(row.value(NoticeColumn::Sum)).value_or(0);
    line.vat = vatWithin(*line.sum, vatPercent(line.vatRate).value_or(0));
    line.cost = *line.sum - *line.vat;
    const auto each = [&line](qint64 sum) {
        return *line.quantity > 0 ? (sum * 1000 + *line.quantity / 2) / *line.quantity : 0;
    };
    line.price = each(*line.cost);
    line.priceWithVat = each(*line.sum);
    return line;
}
} // namespace

OutgoingUpd boughtOut(const MarketplaceSheet &sheet, const QList<QStringList> &rows,
                      const QString &vatRate)
{
    OutgoingUpd invoice;
    invoice.source = OutgoingUpd::Source::Buyout;
    invoice.basis = basisIn(rows.at(sheet.titleRow).at(sheet.titleColumn));
    invoice.shipment.buyerInn = "9714053621";
    invoice.shipment.buyerName = "ООО \"РВБ\"";
    invoice.shipment.date = invoice.basis.date;
    for (const QStringList &row : rows.sliced(sheet.headerRow + 1)) {
        if (row.value(NoticeColumn::Number).contains("Итого:"))
            break;
        invoice.lines << lineOf(row, vatRate);
    }
    return invoice;
}
