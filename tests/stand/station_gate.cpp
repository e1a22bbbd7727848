/*
 * Decides whether a request may use the order station and builds the refusals in the shapes the
 * station answers with. admitToStation() checks the client token, the station's id and the
 * signature in this order; the first failure fills refusal and returns an empty string, while
 * success returns the INN and leaves refusal alone.
 */
#include "station_gate.h"

#include "sign_in_service.h"
#include "signature_check.h"

#include <QUuid>

QString stationId(const QString &inn)
{
    // Computed from the name, so an INN has the same id in each run and nothing has to be stored.
    return QUuid::createUuidV5(QUuid(), "station of " + inn).toString(QUuid::WithoutBraces);
}

PracticeReply stationRefusal(int code, const QString &globalError)
{
    const Json errors = Json::array({Json{{"error", globalError}, {"errorCode", code}}});
    return {code, toBytes({{"globalErrors", errors}, {"success", false}})};
}

// Here the errors are bare strings, without a code of their own.
PracticeReply stationRefusalInTexts(int code, const QString &globalError)
{
    return {code,
            toBytes({{"globalErrors", Json::array({Json(globalError)})}, {"success", false}})};
}

PracticeReply stationFieldRefusal(const QString &fieldName, const QString &fieldError)
{
    const Json errors = Json::array(
        {Json{{"fieldError", fieldError}, {"fieldName", fieldName}, {"errorCode", 400}}});
    return {400, toBytes({{"fieldErrors", errors}, {"success", false}})};
}

QString admitToStation(const SignInService &signIn, const PracticeRequest &request,
                       SignatureRule rule, PracticeReply &refusal)
{
    const QString inn = signIn.clientInn(request);
    if (inn.isEmpty()) {
        refusal = stationRefusal(401, "Клиентский токен не найден или просрочен");
        return {};
    }
    // The token comes first, since the id expected here follows from its INN.
    if (request.parameter("omsId") != stationId(inn)) {
        refusal = stationFieldRefusal("omsId", "Неверный идентификатор СУЗ");
        return {};
    }
    const QByteArray signature = request.header("X-Signature");
    // None ignores even a wrong signature. IfAny lets a missing one pass, but one that is sent has
    // to hold.
    if (rule == SignatureRule::None || (rule == SignatureRule::IfAny && signature.isEmpty()))
        return inn;
    const QString fault = signature.isEmpty()
                              ? "подписи нет"
                              : signIn.faultOf(checkDetached(signature, request.body), inn);
    if (!fault.isEmpty()) {
        refusal = stationRefusal(400, "Подпись запроса неверна: " + fault);
        return {};
    }
    return inn;
}
