#include "own_packages.h"

#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"

OwnPackages GetOnlyAgregat(OperatorExchange &exchange, const QString &packageType,
                           const QString &noneFound)
{
    HttpRequest request;
    request.method = "POST";
    request.effect = HttpRequest::Effect::None;
    request.body = toBytes({{"filter",
                             {{"haveChildren", true},
                              {"productGroups", Json::array({exchange.state().group.GruppKod()})}}},
                            {"pagination",
                             {{"perPage", 1000},
                              {"lastEmissionDate", "2019-01-01T00:00:00.000Z"},
                              {"sgtin", "0000000000000000000000000000"},
                              {"direction", 1}}}});
    const HttpReply reply = exchange.askMonitoring("/api/v4/true-api/cises/search", request);
    if (reply.code != 200)
        return {.message = failureText(Service::Monitoring, reply, {.refused = "Ошибка (%1) %2"})};
    const Json answer = readAnswer(reply);
    const Json &results = memberOf(answer, "result");
    if (!results.is_array())
        return {.message = "Сервер вернул пустой ответ. Повторите запрос позже"};

    OwnPackages packages;
    for (const Json &result : results) {
        if (textOf(result, "generalPackageType") == packageType)
            packages.codes << textOf(result, "cis");
    }
    if (packages.codes.isEmpty())
        packages.message = noneFound;
    return packages;
}
