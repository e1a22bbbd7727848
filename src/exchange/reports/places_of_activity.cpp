/*
 * Asks the station for the participant's places of activity and keeps the VETIS ids of those for
 * food supplements. The reply passes three checks in turn: that one came, that its code is 200,
 * and that it lists places. Each failed check returns a message and no ids.
 */
#include "places_of_activity.h"

#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"
#include "utilisation_reports.h"

namespace
{
const QString foodSupplements = "17"; // the operator's number of the product group
}

PlacesOfActivity GetModSUZ(OperatorExchange &exchange)
{
    HttpRequest request;
    request.keepAliveSeconds = 300;
    const HttpReply reply =
        exchange.askStation("/api/v3/mod?omsId=" + urlPart(exchange.station().omsId()) +
                                "&productGroup=" + urlPart(exchange.state().group.GruppKod()),
                            request);
    if (reply.code == 0)
        return {.message = failureText(Service::Monitoring, reply)};

    const Json answer = readAnswer(reply);
    if (reply.code != 200)
        return {.message = "Ошибка (" + QString::number(reply.code) +
                           ") при выполнении запроса: \r\n" + errorLines(reply)};
    const Json &places = memberOf(answer, "manufactureInfo");
    // Only this case sets isMissing: the request went well, but there is no list or an empty one.
    if (!places.is_array() || places.empty())
        return {.message = "ОШИБКА! Отправка отчета не возможна\r\n"
                           "Места осуществления деятельности не найдены\r\n"
                           "Добавьте их в личном кабинете честного знака",
                .isMissing = true};
    QStringList guids;
    for (const Json &place : places) {
        if (textOf(place, "groupId") == foodSupplements)
            guids << textOf(place, "vetisGuid");
    }
    // Can be empty without a message, when places are registered but none has group 17. The caller
    // has to look at the list itself and not only at the message.
    return {.vetisGuids = guids};
}
