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

GtinCards cardsOf(OperatorExchange &exchange)
{
    return GtinCards(exchange.state());
}

/// Returns the card itself.
GridModel::Row readCard(UpdLine &line, const GtinCards &cards)
{
    GridModel::Row card;
    cards.read(line.gtin, card);
    if (const QString name = cards.name(line.gtin); !trimmedText(name).isEmpty())
        line.name = name;
    const QString rate = card.value(GtinColumn::VatRate);
    line.vatRate = vatPercent(rate) ? rate : QString("без НДС");
    const qint64 price = toKopecks(card.value(GtinColumn::Price)).value_or(0);
    if (price != 0) {
        line.price = price;
        line.priceWithVat.reset();
    }
    computeLine(line);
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
    const GtinCards cards = cardsOf(exchange);
    const bool toOzon = isOzon(buyerInn);
    for (UpdLine &line : lines) {
        const GridModel::Row card = readCard(line, cards);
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

void takeCard(UpdLine &line, OperatorExchange &exchange)
{
    readCard(line, cardsOf(exchange));
}

void rememberPrices(const QVector<UpdLine> &lines, OperatorExchange &exchange,
                    const QString &buyerInn)
{
    QList<GtinCards::Field> fields;
    for (const UpdLine &line : lines) {
        if (trimmedText(line.gtin).isEmpty())
            continue;
        if (line.price.value_or(0) != 0)
            fields << GtinCards::Field{line.gtin, GtinColumn::Price, moneyText(*line.price)}
                   << GtinCards::Field{line.gtin, GtinColumn::VatRate, line.vatRate};
        if (!isOzon(buyerInn))
            continue;
        if (!line.ozonId.isEmpty())
            fields << GtinCards::Field{line.gtin, GtinColumn::OzonId, line.ozonId};
        if (!line.productCode.isEmpty())
            fields << GtinCards::Field{line.gtin, GtinColumn::OzonArticle, line.productCode};
    }
    if (!fields.isEmpty())
        cardsOf(exchange).writeFields(fields);
}
