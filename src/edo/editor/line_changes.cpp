#include "line_changes.h"

#include "money.h"
#include "text.h"
#include "upd_lines.h"
#include "xlsx.h"

#include <QHash>

namespace
{
/// Lines whose price holds VAT keep it so.
std::optional<qint64> &basePrice(UpdLine &line)
{
    return line.priceWithVat ? line.priceWithVat : line.price;
}

/// A price that can't be read changes nothing: goods would be invoiced for no money.
bool setPrice(UpdLine &line, const QString &text)
{
    const std::optional<qint64> price = toKopecks(text);
    if (!price)
        return false;
    basePrice(line) = price;
    if (!line.quantity)
        line.quantity = 1000;
    computeLine(line);
    return true;
}

/// Spreadsheets take the leading zero off a GTIN.
QString key(const QString &gtin)
{
    return gtin.startsWith('0') ? gtin.mid(1) : gtin;
}

enum PriceColumn { Price, Gtin, Name, ProductCode, Article, OzonId };
} // namespace

void apply(const LineChanges &changes, QVector<UpdLine> &lines)
{
    for (UpdLine &line : lines) {
        std::optional<qint64> &price = basePrice(line);
        const bool isRepriced = changes.price && (!changes.onlyWherePriceIsZero || price == 0);
        if (isRepriced)
            price = changes.price;
        if (price)
            price = (*price * (100 - changes.percentOff) + 50) / 100;
        const std::optional<qint64> typed = price;
        computeLine(line);
        if (changes.vatRate.isEmpty())
            continue;
        line.vatRate = changes.vatRate;
        if (changes.isVatIncluded) {
            line.priceWithVat = typed;
        } else {
            line.priceWithVat.reset();
            if (isRepriced)
                line.price = typed;
        }
        computeLine(line);
    }
}

bool writePriceWorkbook(const QString &fileName, const QVector<UpdLine> &lines)
{
    Xlsx::Sheet sheet{
        .name = "Цены на товары",
        .rows = {{"Цена без НДС", "GTIN", "Наименование", "Код товара", "Артикул", "Id Озон"}},
        .columnWidths = {},
        .firstRowIsTitle = true};
    for (const UpdLine &line : lines)
        sheet.rows << QStringList{QString(),        line.gtin,    line.name,
                                  line.productCode, line.article, line.ozonId};
    return Xlsx::write(fileName, {sheet});
}

QByteArray priceList(const QVector<UpdLine> &lines)
{
    QString text;
    for (const UpdLine &line : lines)
        text += line.gtin + ";\r\n";
    return toWindows1251(text);
}

std::optional<int> readPriceWorkbook(const QString &fileName, QVector<UpdLine> &lines)
{
    const auto sheets = Xlsx::read(fileName);
    if (!sheets || sheets->isEmpty())
        return {};
    QHash<QString, UpdLine *> lineOf;
    for (auto line = lines.rbegin(); line != lines.rend(); ++line)
        lineOf.insert(key(line->gtin), &*line); // of equal ones the first
    int found = 0;
    for (const QStringList &row : sheets->first().rows.mid(1)) {
        const QString gtin = key(row.value(Gtin));
        UpdLine *line = gtin.isEmpty() ? nullptr : lineOf.value(gtin);
        if (!line)
            continue;
        for (const auto &[column, field] :
             {std::pair(Name, &UpdLine::name), std::pair(ProductCode, &UpdLine::productCode),
              std::pair(Article, &UpdLine::article), std::pair(OzonId, &UpdLine::ozonId)}) {
            if (!row.value(column).isEmpty())
                line->*field = row.value(column);
        }
        if (!row.value(Price).isEmpty() && setPrice(*line, row.value(Price)))
            ++found;
    }
    return found;
}

int readPriceList(const QString &text, QVector<UpdLine> &lines)
{
    enum ListColumn { ListedGtin, ListedPrice };
    QHash<QString, QString> prices;
    for (const QString &line : text.split('\n')) {
        const QStringList fields = separatedFields(line);
        const QString price = trimmedText(fields.value(ListedPrice));
        const QString gtin = key(trimmedText(fields.value(ListedGtin)));
        if (!price.isEmpty() && !prices.contains(gtin))
            prices.insert(gtin, price);
    }
    int found = 0;
    for (UpdLine &line : lines) {
        const auto price = prices.constFind(key(line.gtin));
        if (line.gtin.isEmpty() || price == prices.constEnd())
            continue;
        found += setPrice(line, *price);
    }
    return found;
}
