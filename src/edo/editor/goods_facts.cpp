#include "goods_facts.h"

#include "code_information.h"
#include "gtin_cards.h"
#include "gtin_list.h"
#include "known_codes.h"
#include "marketplace_buyers.h"
#include "money.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "text.h"
#include "upd_lines.h"

#include <QHash>

namespace
{
bool isNameless(const UpdLine &line)
{
    return trimmedText(line.name).isEmpty();
}

GoodsCard readCard(const QString &gtin, const GtinCards &cards, const GridModel::Row &row)
{
    GoodsCard card{.name = trimmedText(cards.name(gtin)),
                   .vatRate = row.value(GtinColumn::VatRate),
                   .price = toKopecks(row.value(GtinColumn::Price)).value_or(0),
                   .priceWithVat = cards.priceWithVat(gtin)};
    if (!vatPercent(card.vatRate)) // a card without a rate doesn't say that there is no VAT
        card.vatRate.clear();
    return card;
}

void nameFromList(QVector<UpdLine> &lines, const ProgramState &state)
{
    QHash<QString, QString> names;
    for (const GridModel::Row &goods : readGtinList(gtinListFile(state)))
        names.insert(goods.value(GtinColumn::Gtin), goods.value(GtinColumn::Name));
    for (UpdLine &line : lines) {
        if (isNameless(line))
            line.name = names.value(line.gtin);
    }
}

/// The monitoring API names the goods of a code.
void nameFromCodes(QVector<UpdLine> &lines, OperatorExchange &exchange,
                   const GoodsProgress &progress)
{
    constexpr qsizetype batchSize = 1000;
    QHash<QString, UpdLine *> nameless;
    QStringList codes;
    for (UpdLine &line : lines) {
        if (!isNameless(line) || line.codes.isEmpty())
            continue;
        nameless.insert(line.gtin, &line);
        codes << line.codes.first().text;
    }
    for (qsizetype first = 0; first < codes.size(); first += batchSize) {
        progress("Наименования товаров", int(first), int(codes.size()));
        const HttpReply reply = InfoCIS_Full(exchange, codes.mid(first, batchSize));
        if (reply.code != 200)
            continue;
        for (const KnownCode &code : readKnownCodes(readAnswer(reply))) {
            UpdLine *line = nameless.value(code.gtin);
            if (line && !code.productName.isEmpty())
                line->name = code.productName;
        }
    }
}

/// Nothing when the catalogue doesn't answer at all.
std::optional<QString> GetNameGtinNK(OperatorExchange &exchange, const QString &gtin)
{
    const HttpReply reply = exchange.askCatalogue("/v3/product?gtin=" + urlPart(gtin));
    if (reply.code == 0)
        return {};
    if (reply.code != 200)
        return "";
    const Json answer = readAnswer(reply);
    const Json &cards = memberOf(answer, "result");
    return cards.is_array() && !cards.empty() ? textOf(cards.back(), "good_name") : QString();
}
} // namespace

void describeGoods(QVector<UpdLine> &lines, OperatorExchange &exchange, const QString &buyerInn,
                   const GoodsProgress &progress)
{
    const GtinCards cards(exchange.state());
    const bool toOzon = isOzon(buyerInn);
    for (UpdLine &line : lines) {
        GridModel::Row card;
        cards.read(line.gtin, card);
        takeCard(line, readCard(line.gtin, cards, card));
        if (toOzon) {
            line.ozonId = card.value(GtinColumn::OzonId);
            line.productCode = card.value(GtinColumn::OzonArticle);
        }
    }
    nameFromList(lines, exchange.state());
    nameFromCodes(lines, exchange, progress);
    for (int i = 0; i < int(lines.size()); ++i) {
        if (!isNameless(lines.at(i)))
            continue;
        progress("Карточки каталога", i, int(lines.size()));
        const std::optional<QString> name = GetNameGtinNK(exchange, lines.at(i).gtin);
        if (!name)
            break;
        lines[i].name = *name;
    }
    for (UpdLine &line : lines)
        line.name.replace("”", "\"");
}

GoodsCard goodsCard(const QString &gtin, OperatorExchange &exchange)
{
    const GtinCards cards(exchange.state());
    GridModel::Row row;
    cards.read(gtin, row);
    return readCard(gtin, cards, row);
}

void takeCard(UpdLine &line, const GoodsCard &card, const GoodsCard &before)
{
    if (!card.name.isEmpty() && card.name != before.name)
        line.name = card.name;
    if (!card.vatRate.isEmpty() && card.vatRate != before.vatRate)
        line.vatRate = card.vatRate;
    if (card.price != 0 &&
        (card.price != before.price || card.priceWithVat != before.priceWithVat)) {
        line.price = card.price;
        line.priceWithVat = card.priceWithVat;
        line.settledSum.reset();
        line.hasCardPrice = true;
    }
    computeLine(line);
}

void rememberPrices(const QVector<UpdLine> &lines, OperatorExchange &exchange,
                    const QString &buyerInn)
{
    QList<GtinCards::AgreedPrice> prices;
    QList<GtinCards::Field> ozonIds;
    for (const UpdLine &line : lines) {
        if (trimmedText(line.gtin).isEmpty())
            continue;
        if (line.price.value_or(0) != 0)
            prices.append({.gtin = line.gtin,
                           .amount = line.priceWithVat.value_or(*line.price),
                           .holdsVat = line.priceWithVat.has_value(),
                           .vatRate = line.vatRate});
        if (!isOzon(buyerInn))
            continue;
        if (!line.ozonId.isEmpty())
            ozonIds << GtinCards::Field{line.gtin, GtinColumn::OzonId, line.ozonId};
        if (!line.productCode.isEmpty())
            ozonIds << GtinCards::Field{line.gtin, GtinColumn::OzonArticle, line.productCode};
    }
    GtinCards cards(exchange.state());
    if (!prices.isEmpty())
        cards.writePrices(prices);
    if (!ozonIds.isEmpty())
        cards.writeFields(ozonIds);
}
