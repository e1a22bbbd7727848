/*
 * Picks the codes of one package type out of a single page of the code search. The search filter
 * can ask for packages but not for their type, so the type is compared here.
 */
#include "own_packages.h"

#include "code_search.h"
#include "operator_exchange.h"
#include "service_failure.h"

OwnPackages GetOnlyAgregat(OperatorExchange &exchange, const QString &packageType,
                           const QString &noneFound)
{
    const HttpReply reply = askCodes(exchange, {.onlyPackages = true});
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
    // Codes and a message don't exclude each other: the note below is added after noneFound, or
    // stands alone beside the codes.
    if (packages.codes.isEmpty())
        packages.message = noneFound;
    // The number is that of all packages on the page: with 1000 results and 3 of the wanted type
    // it says 1000. A missing flag adds no note.
    if (textOf(answer, "isLastPage") == "false")
        packages.message += (packages.message.isEmpty() ? QString() : u"\r\n"_qs) +
                            "Честный знак назвал только первые " + QString::number(results.size()) +
                            " упаковок. Код той, которой нет в списке, введите сами";
    return packages;
}
