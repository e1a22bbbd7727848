#include "line_changes.h"

#include "money.h"
#include "text.h"
#include "upd_lines.h"
#include "xlsx.h"

#include <QHash>

namespace
{
/// A price that can't be read changes nothing: goods would be invoiced for no money.
bool takePrice(UpdLine &line, const QString &text, PriceKind kind)
{
    const std::optional<qint64> price = toKopecks(text);
    if (!price)
        return false;
    if (!line.quantity)
        line.quantity = 1000;
    setPrice(line, *price, kind);
    return true;
}

/// In a document whose prices hold VAT, each line has such a price.
void addVat(UpdLine &line)
{
    setPrice(line, *line.price + vatOnTop(*line.price, vatPercent(line.vatRate).value_or(0)),
             PriceKind::WithVat);
}

qint64 shownPrice(const UpdLine &line)
{
    return line.priceWithVat.value_or(line.price.value_or(0));
}

void takeOff(UpdLine &line, int hundredths)
{
    if (!line.price && !line.priceWithVat)
        return;
    const bool hadCardPrice = line.hasCardPrice;
    constexpr int whole = 100'00;
    setPrice(line, (shownPrice(line) * (whole - hundredths) + whole / 2) / whole,
             line.priceWithVat ? PriceKind::WithVat : PriceKind::WithoutVat);
    line.hasCardPrice = hadCardPrice; // less of it is no price that somebody has entered
}

/// Gives the line another rate; the kind tells what its price is from now on.
void changeRate(UpdLine &line, const QString &rate, PriceKind kind)
{
    if (kind == PriceKind::WithVat && line.price && !line.priceWithVat) {
        if (line.hasCardPrice) {
            // The card knows what the goods cost, and the buyer goes on paying that.
            line.priceWithVat =
                *line.price + vatOnTop(*line.price, vatPercent(line.vatRate).value_or(0));
            line.settledSum = line.sum;
        } else {
            line.priceWithVat = line.price;
        }
    } else if (kind == PriceKind::WithoutVat && rate != line.vatRate) {
        line.priceWithVat.reset();
        line.settledSum.reset();
    }
    line.vatRate = rate;
    computeLine(line);
}

/// Spreadsheets take the leading zero off a GTIN.
QString key(const QString &gtin)
{
    return gtin.startsWith('0') ? gtin.mid(1) : gtin;
}

QString priceTitle(PriceKind kind)
{
    return kind == PriceKind::WithVat ? u"Цена с НДС"_qs : u"Цена без НДС"_qs;
}

enum PriceColumn { Price, Gtin, Name, ProductCode, Article, OzonId };
} // namespace

void apply(const LineChanges &changes, QVector<UpdLine> &lines, PriceKind kind)
{
    const bool hasRate = !changes.vatRate.isEmpty();
    const PriceKind includedKind =
        changes.isVatIncluded ? PriceKind::WithVat : PriceKind::WithoutVat;
    for (UpdLine &line : lines) {
        // Where only some lines get a price, its rate is theirs alone.
        if (changes.price && changes.onlyWherePriceIsZero && shownPrice(line) != 0)
            continue;
        if (changes.percentOff != 0)
            takeOff(line, changes.percentOff);
        if (changes.price) {
            if (hasRate)
                line.vatRate = changes.vatRate;
            setPrice(line, *changes.price, hasRate ? includedKind : kind);
        } else if (hasRate) {
            changeRate(line, changes.vatRate, includedKind);
        }
    }
}

bool writePriceWorkbook(const QString &fileName, const QVector<UpdLine> &lines, PriceKind kind)
{
    Xlsx::Sheet sheet{
        .name = "Цены на товары",
        .rows = {{priceTitle(kind), "GTIN", "Наименование", "Код товара", "Артикул", "Id Озон"}},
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

std::optional<int> readPriceWorkbook(const QString &fileName, QVector<UpdLine> &lines,
                                     PriceKind kind)
{
    const auto sheets = Xlsx::read(fileName);
    if (!sheets || sheets->isEmpty())
        return {};
    QHash<QString, UpdLine *> lineOf;
    for (auto line = lines.rbegin(); line != lines.rend(); ++line)
        lineOf.insert(key(line->gtin), &*line); // of equal ones the first
    // The template may have been saved for a document with the other kind of price.
    const QString title = trimmedText(sheets->first().rows.value(0).value(Price));
    PriceKind told = kind;
    for (const PriceKind titled : {PriceKind::WithVat, PriceKind::WithoutVat}) {
        if (title.compare(priceTitle(titled), Qt::CaseInsensitive) == 0)
            told = titled;
    }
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
        if (row.value(Price).isEmpty() || !takePrice(*line, row.value(Price), told))
            continue;
        if (kind == PriceKind::WithVat && told == PriceKind::WithoutVat)
            addVat(*line);
        ++found;
    }
    return found;
}

int readPriceList(const QString &text, QVector<UpdLine> &lines, PriceKind kind)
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
        found += takePrice(line, *price, kind);
    }
    return found;
}
