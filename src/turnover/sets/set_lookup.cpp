/*
 * Fills sets with what the catalogue tells of them and asks the operator about their codes.
 * Neighbouring sets of one GTIN share one answer, which describeSet() turns into state, name and a
 * flat list of goods. The operator is asked in batches, and CheckSetCodes() judges the joined
 * answers.
 */
#include "set_lookup.h"

#include "code_information.h"
#include "ean_of_code.h"
#include "operator_exchange.h"
#include "order_table.h"
#include "product_card.h"
#include "service_failure.h"
#include "set_card.h"
#include "set_checks.h"

#include <algorithm>

void describeSet(GoodsSet &set, const HttpReply &reply)
{
    const std::optional<QList<SetCard>> cards = readSetCards(readAnswer(reply));
    if (!cards) {
        set.state = GoodsSet::Fault.toString();
        set.name = "Не найден";
        return;
    }
    for (const SetCard &card : *cards) {
        set.state = (card.isSet ? GoodsSet::Set : GoodsSet::Fault).toString();
        set.name = card.name;
        // Each piece gets an entry of its own: a part with quantity 3 adds its GTIN three times,
        // and a quantity below 1 still adds it once. Shorter GTINs get leading zeros, so 13 digits
        // become 14.
        for (const SetCard::Part &part : card.parts)
            set.goods += QStringList(std::max(1, orderedQuantity(part.quantity)),
                                     part.gtin.rightJustified(14, '0'));
    }
}

QString lookUpSets(OperatorExchange &exchange, QList<GoodsSet> &sets,
                   const std::function<bool(int done)> &progress)
{
    QString failure;
    QString gtinBefore;
    for (int i = 0; i < sets.size() && progress(i); ++i) {
        GoodsSet &set = sets[i];
        const QString gtin = gtinOf(set.code.identifier);
        // Only the set just before is compared: GTINs A, A, B, A cost three requests.
        if (i > 0 && gtin == gtinBefore) {
            const GoodsSet &same = sets.at(i - 1);
            set = {set.code, same.state, same.name, same.goods};
            continue;
        }
        gtinBefore = gtin;
        const HttpReply reply = GetProductNK(exchange, eanOf(gtin));
        // A failed reply still goes to describeSet(), and the run goes on. Of several failures the
        // last one is returned.
        if (reply.code != 200)
            failure = failureText(Service::Catalogue, reply);
        describeSet(set, reply);
    }
    return failure;
}

QString askSetCodes(OperatorExchange &exchange, const QStringList &codes,
                    const std::function<void(int done)> &progress)
{
    constexpr int mostAsked = 1000;
    Json answers = Json::array();
    // 2500 codes make batches from 0, 1000 and 2000, the last with 500. One failed batch ends the
    // check without a verdict on the others.
    for (qsizetype first = 0; first < codes.size(); first += mostAsked) {
        progress(int(first));
        const HttpReply reply = GetInfoCIS(exchange, codes.mid(first, mostAsked));
        if (reply.code != 200)
            return "ОШИБКА (" + QString::number(reply.code) +
                   ") при получении информации о кодах наборов\r\n"
                   "Попробуйте сформировать наборы позже";
        const Json batch = readAnswer(reply);
        answers.insert(answers.end(), batch.begin(), batch.end());
    }
    return CheckSetCodes(codes, answers);
}
