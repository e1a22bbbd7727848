#include "shipped_lines.h"

#include "code_table.h"
#include "invoice_shipment.h"
#include "marketplace_buyers.h"
#include "marking_code.h"
#include "text.h"
#include "upd_lines.h"

#include <QSet>

#include <map>

namespace
{

QString plainQuotes(QString name)
{
    return name.replace("”", "\"").replace("&quot;", "\"");
}

UpdLine newLine(const QString &gtin)
{
    UpdLine line;
    line.gtin = gtin;
    line.quantity = 0;
    line.unit = "шт";
    line.price = 0;
    line.vatRate = "без НДС";
    return line;
}

QString nameInAct(const CodeFacts &code)
{
    QString name = code.actName + " " + code.article;
    const QString size = trimmedText(code.size);
    if (!size.isEmpty() && size != "0")
        name += " " + size;
    return trimmedText(plainQuotes(name));
}

/// Data terminals list packages with the "00" of their symbols, which documents leave out.
QString shippedIdentifier(const QString &identifier)
{
    const QString sscc = toSscc20(identifier);
    return sscc.isEmpty() ? identifier : sscc.last(SsccLength);
}

QString gtinIn(const QString &identifier)
{
    return identifier.size() == SsccLength ? identifier : gtinOf(identifier);
}

UpdCode::Kind kindOf(const QString &identifier, bool isGroupedByGoods)
{
    constexpr qsizetype groupPackageLength = 25;
    const bool isPackage = identifier.size() == groupPackageLength ||
                           (isGroupedByGoods && identifier.size() == SsccLength);
    return isPackage ? UpdCode::GroupPackage : UpdCode::Item;
}

void add(UpdLine &line, const UpdCode &code, qint64 pieces)
{
    line.codes << code;
    *line.quantity += pieces * 1000;
}

/// The name is known after the check before a shipment only.
QVector<UpdLine> linesOfGoods(const QVector<CodeFacts> &codes, bool hasCheckedNames)
{
    std::map<QString, UpdLine> lines;
    for (const CodeFacts &code : codes) {
        const QString gtin = gtinIn(code.identifier);
        const auto [found, isNew] = lines.try_emplace(gtin, newLine(gtin));
        if (isNew && hasCheckedNames)
            found->second.name = plainQuotes(code.productName);
        add(found->second, {kindOf(code.identifier, true), code.identifier}, 1);
    }
    QVector<UpdLine> sorted;
    for (const auto &[gtin, line] : lines)
        sorted << line;
    return sorted;
}

/// Each box is a line of its own, pieces of the same name are one.
QVector<UpdLine> linesOfAct(const QVector<CodeFacts> &codes)
{
    QVector<UpdLine> boxes;
    std::map<QString, UpdLine> pieces;
    for (const CodeFacts &code : codes) {
        const QString name = nameInAct(code);
        if (code.identifier.size() == SsccLength) {
            UpdLine &line = boxes.emplace_back(newLine(code.barcode));
            line.name = name;
            add(line, {UpdCode::TransportPackage, code.identifier},
                toInteger(code.contentCount).value_or(1));
            continue;
        }
        const auto [found, isNew] = pieces.try_emplace(name, newLine(gtinIn(code.identifier)));
        found->second.name = name;
        add(found->second, {kindOf(code.identifier, false), code.identifier}, 1);
    }
    QVector<UpdLine> lines = boxes;
    for (const auto &[name, line] : pieces)
        lines << line;
    return lines;
}
} // namespace

QVector<UpdLine> linesOf(const CodeTable &table, const InvoiceShipment &shipment)
{
    QVector<CodeFacts> codes;
    QSet<QString> known;
    for (int row = 0; row < table.rows(); ++row) {
        const QString identifier = shippedIdentifier(table.text(row, CodeTable::Identifier));
        // A serial number that is masked can't be shipped.
        if (identifier.isEmpty() || identifier.contains("xxxxxxxx") || known.contains(identifier))
            continue;
        known << identifier;
        codes << factsOf(table, row);
        codes.last().identifier = identifier;
    }
    const bool toWildberries = isWildberries(shipment.buyerInn);
    QVector<UpdLine> lines = toWildberries && shipment.namesFromAct
                                 ? linesOfAct(codes)
                                 : linesOfGoods(codes, toWildberries);
    int number = 0;
    for (UpdLine &line : lines) {
        line.number = QString::number(++number);
        computeLine(line);
    }
    return lines;
}
