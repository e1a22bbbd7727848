#include "gtin_generation.h"

#include "catalogue_client.h"
#include "json.h"
#include "operator_exchange.h"
#include "service_failure.h"

using namespace std::chrono_literals;

namespace
{
constexpr int GtinsInBatch = 100;

/// The GTINs of an answer with code 200; without any, the catalogue's reason.
GivenGtins given(const HttpReply &reply)
{
    GivenGtins result;
    const Json answer = readAnswer(reply);
    const Json &body = memberOf(answer, "result");
    for (const Json &draft : memberOf(body, "drafts")) {
        if (const QString gtin = textOf(draft, "gtin"); !gtin.isEmpty())
            result.gtins << gtin;
    }
    if (!result.gtins.isEmpty())
        return result;
    result.technicalOnly = body.is_object();
    result.message = body.is_object() ? textOf(body, "error") : unreadable(Service::Catalogue);
    return result;
}
} // namespace

GivenGtins generateGtin(CatalogueClient &client)
{
    const HttpReply reply = client.generateGtins(1);
    if (reply.code != 200)
        return {.message = catalogueFailure(reply, " при генерации GTIN. Описание: ", {})};
    GivenGtins result = given(reply);
    if (result.technicalOnly)
        result.message = QString(8, u' ') + result.message +
                         "\r\nНо Вы можете создавать технические карточки для перемаркировки";
    return result;
}

GivenGtins freeGtins(CatalogueClient &client)
{
    const HttpReply reply = client.freeGtins();
    if (reply.code != 200)
        return {.message = catalogueFailure(
                    reply, " при получении GTIN. Описание: ",
                    "Сервер Национального каталога не доступен. Попробуйте позже")};
    GivenGtins result = given(reply);
    result.technicalOnly = false;
    if (result.gtins.isEmpty() && result.message.isEmpty())
        result.message = "У Вас отсутствуют сгенерированные, но не использованные ГТИН";
    return result;
}

GivenGtins generateGtins(CatalogueClient &client, int count,
                         const std::function<bool(int done)> &goesOn)
{
    GivenGtins all;
    while (all.gtins.size() < count) {
        if (!goesOn(int(all.gtins.size()))) {
            all.message = "Генерация GTIN остановлена";
            return all;
        }
        const int wanted = std::min(GtinsInBatch, count - int(all.gtins.size()));
        const HttpReply reply = client.generateGtins(wanted);
        if (reply.code != 200) {
            all.message = catalogueFailure(
                reply, " при генерации GTIN. Описание: ",
                "Сервер Национального каталога не отвечает или отсутствует интернет");
            return all;
        }
        const GivenGtins batch = given(reply);
        if (batch.gtins.isEmpty()) {
            all.message = batch.message;
            all.technicalOnly = batch.technicalOnly;
            return all;
        }
        all.gtins << batch.gtins.first(std::min<qsizetype>(batch.gtins.size(), wanted));
        if (all.gtins.size() < count)
            client.pause(5000ms);
    }
    return all;
}
