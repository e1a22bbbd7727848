#include "set_lookup.h"

#include "ean_of_code.h"
#include "operator_exchange.h"
#include "order_table.h"
#include "product_card.h"
#include "service_failure.h"
#include "text.h"

#include <algorithm>

void describeSet(GoodsSet &set, const HttpReply &reply)
{
    const Json answer = readAnswer(reply);
    const Json &cards = memberOf(answer, "result");
    if (!cards.is_array()) {
        set.state = GoodsSet::Fault.toString();
        set.name = "Не найден";
        return;
    }
    for (const Json &card : cards) {
        const bool isSet = textOf(card, "is_set") == "true";
        set.state = (isSet ? GoodsSet::Set : GoodsSet::Fault).toString();
        set.name = textOf(card, "good_name");
        const Json &parts = memberOf(card, "set_gtins");
        for (const Json &part : isSet &&parts.is_array() ? parts : Json::array()) {
            const QString gtin = trimmedText(textOf(part, "gtin"));
            const int quantity = std::max(1, orderedQuantity(textOf(part, "quantity")));
            if (!gtin.isEmpty())
                set.goods += QStringList(quantity, gtin.rightJustified(14, '0'));
        }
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
        if (i > 0 && gtin == gtinBefore) {
            const GoodsSet &same = sets.at(i - 1);
            set = {set.code, same.state, same.name, same.goods};
            continue;
        }
        gtinBefore = gtin;
        const HttpReply reply = GetProductNK(exchange, eanOf(gtin));
        if (reply.code != 200)
            failure = failureText(Service::Catalogue, reply);
        describeSet(set, reply);
    }
    return failure;
}
