#include "sold_codes.h"

#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"

namespace
{
constexpr int mostListed = 10'000;
}

SoldCodes askSoldCodes(OperatorExchange &exchange)
{
    const HttpReply reply = exchange.askMonitoring(
        "/api/v4/true-api/receipt/list?limit=" + QString::number(mostListed) +
        "&order=DESC&orderColumn=docDate&pageDir=NEXT&pg=" +
        urlPart(exchange.state().group.GruppKod()));
    SoldCodes sold;
    if (reply.code != 200) {
        sold.message = "Ошибка получения кодов маркировки (" + QString::number(reply.code) + ")";
        return sold;
    }
    const Json answer = readAnswer(reply);
    const Json &results = memberOf(answer, "results");
    if (!results.is_array()) {
        sold.message = unreadable(Service::Monitoring);
        return sold;
    }

    if (results.size() >= mostListed)
        sold.remark = "Показаны последние " + QString::number(results.size()) +
                      " проданных кодов. Коды более ранних продаж добавьте сами";
    for (const Json &code : results) {
        CodeFacts facts;
        facts.identifier = textOf(code, "uit");
        if (facts.identifier.isEmpty())
            facts.identifier = textOf(code, "uitu");
        facts.status = StatusKM(textOf(code, "status"));
        facts.productName = textOf(code, "productName");
        facts.ownerName = textOf(code, "ownerName");
        facts.ownerInn = textOf(code, "ownerInn");
        const QString date = textOf(code, "lastStatusChangeDate");
        facts.receiptDate =
            date.size() > 9 ? date.mid(8, 2) + '.' + date.mid(5, 2) + '.' + date.left(4) : date;
        setFacts(sold.rows.emplace_back(), codeLayout(TableContent::SoldCodes), facts);
    }
    return sold;
}
