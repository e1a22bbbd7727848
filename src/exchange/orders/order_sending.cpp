/*
 * Sends the order table to the station as a series of separate requests. Each round takes the
 * first group of rows, builds and signs a body, posts it and, on success, deletes those rows, so
 * the loop ends with an empty table or at the first failure. SentOrders gathers the result across
 * the rounds, and on failure the rows left in the table are those not confirmed.
 */
#include "order_sending.h"

#include "activity.h"
#include "operator_exchange.h"
#include "service_failure.h"
#include "station_orders.h"

using namespace std::chrono_literals;

namespace
{
constexpr auto pauseAfterOrder = 500ms;

// After these nobody knows whether the order exists.
const QString LookForOrder =
    ". Заказ мог быть создан. Прежде чем повторять, получите статус заказов"
    " и проверьте журнал";

HttpRequest orderRequest(const QByteArray &body)
{
    HttpRequest request;
    request.method = "POST";
    request.contentType = "application/json;charset=UTF-8";
    request.body = body;
    request.keepAliveSeconds = 300;
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    return request;
}

// The same isUncertain test sets mayExist in SendZakazSUZ, so the advice in the text and the flag
// agree.
QString refusal(const HttpReply &reply)
{
    return "Ошибка создания заказа (" + QString::number(reply.code) +
           "). Описание: " + firstRefusal(reply) +
           (isUncertain(reply.code) ? LookForOrder : QString());
}
} // namespace

SentOrders SendZakazSUZ(OperatorExchange &exchange, OrderTable &orders, const OrderTerms &terms,
                        const std::function<void(const SentOrders &sent)> &created)
{
    SentOrders sent;
    while (orders.rows() > 0) {
        // Cut anew in each round, because deleting lines shifts the row numbers of the remaining
        // groups.
        const QList<int> rows = cutIntoOrders(orders).first();
        HttpRequest request = orderRequest(orderBody(orders, rows, terms));

        // Signed here and not by the exchange: an order that was never sent must not be reported
        // as one that got no answer.
        sent.error = exchange.signBody(request);
        if (!sent.error.isEmpty())
            return sent;

        const HttpReply reply = exchange.askStation(
            "/api/v3/order?omsId=" + urlPart(exchange.station().omsId()), request);
        // Code 0 means that no answer came, which doesn't prove that the order failed to arrive.
        if (reply.code == 0) {
            sent.stationSilent = true;
            sent.mayExist = true;
            sent.error = unanswered(Service::Station) + LookForOrder;
            return sent;
        }
        if (!isSuccess(reply.code)) {
            sent.error = refusal(reply);
            sent.mayExist = isUncertain(reply.code);
            return sent;
        }
        const Json answer = readAnswer(reply);
        const QString id = textOf(answer, "orderId");
        // The station reported success, so the order may exist, but without its number the rows
        // stay in the table.
        if (id.isEmpty()) {
            sent.error = "Станция управления заказами не назвала номер заказа" + LookForOrder;
            sent.mayExist = true;
            return sent;
        }
        orders.deleteLines(rows);

        ++sent.created;
        sent.lastId = id;
        sent.waitingTime = textOf(answer, "expectedCompleteTimestamp").trimmed();
        // The rows are gone by now, so the callback sees the table as it will be for the next
        // order. It must be callable: an empty std::function throws here.
        created(sent);
        Activity::pause(pauseAfterOrder);
    }
    return sent;
}

QString ZakazWaitText(const QString &milliseconds)
{
    bool isNumber = false;
    const qint64 seconds = milliseconds.toLongLong(&isNumber) / 1000;
    if (!isNumber)
        return {};
    // Both divisions round down: 60000 gives "60 сек.", 60001 gives "1 мин." and 150000 gives "2
    // мин.".
    return milliseconds.toLongLong() <= 60000 ? QString::number(seconds) + " сек."
                                              : QString::number(seconds / 60) + " мин.";
}
