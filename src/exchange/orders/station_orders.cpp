/*
 * Builds the requests about existing orders, sends them through the OperatorExchange and puts
 * refusals into words. The functions that ask or command hand back the raw reply without judging
 * its code. A caller that finds a refusal passes the same reply to refusalText() or
 * firstRefusal(), which differ only in the style they try first.
 */
#include "station_orders.h"

#include "operator_exchange.h"
#include "text.h"

namespace
{
HttpRequest request(const QByteArray &method, int keepAliveSeconds)
{
    HttpRequest made;
    made.method = method;
    made.keepAliveSeconds = keepAliveSeconds;
    return made;
}

// A complete query parameter, name included; the callers add the "?" or "&" around it.
QString omsId(OperatorExchange &exchange)
{
    return "omsId=" + urlPart(exchange.station().omsId());
}

// Goes from the most telling source to the least: errors in the wanted style, errors in the
// Message style, the plain text of the reply, and last the meaning of the HTTP code. Texts are
// trimmed first, so blanks neither count as an error nor hide the "<" of a page.
QString refusal(const HttpReply &reply, ErrorStyle style)
{
    const Json answer = readAnswer(reply);
    for (const ErrorStyle known : {style, ErrorStyle::Message}) {
        const QString errors = trimmedText(answerErrors(answer, known));
        if (!errors.isEmpty())
            return errors;
    }
    // A plain text is meant for people; JSON and pages of HTML are not.
    const QString text = trimmedText(reply.text());
    if (answer.is_null() && !text.isEmpty() && !text.startsWith('<'))
        return text;
    // Without the advice to try again: codes and orders may exist already.
    return HttpStatusText(reply.code);
}
} // namespace

HttpReply askOrderList(OperatorExchange &exchange)
{
    return exchange.askStation("/api/v3/order/list?" + omsId(exchange), request("GET", 300));
}

HttpReply askOrderStatus(OperatorExchange &exchange, const QString &orderId, const QString &gtin,
                         int patience)
{
    HttpRequest question = request("GET", 100);
    // Set for this question alone; the other requests keep the silence limit that HttpRequest
    // starts with.
    question.silenceSeconds = patience;
    return exchange.askStation("/api/v3/order/status?orderId=" + urlPart(orderId) +
                                   "&gtin=" + urlPart(gtin) + "&" + omsId(exchange),
                               question);
}

QByteArray closingBody(const QString &orderId, const QString &gtin)
{
    Json body = {{"orderId", orderId}};
    // The member is left out altogether for an empty or blank GTIN, and that makes the command
    // close the whole order. A caller that means one product must therefore make sure that it has
    // a GTIN.
    if (!trimmedText(gtin).isEmpty())
        body["gtin"] = gtin;
    return toBytes(body);
}

ClosingReply CloseZakazSUZ(OperatorExchange &exchange, const QString &orderId, const QString &gtin)
{
    HttpRequest command = request("POST", 300);
    command.body = closingBody(orderId, gtin);
    command.bodyInLog = HttpRequest::BodyInLog::AsFirstDocument;
    // The body has to be complete before it is signed, and must not change afterwards, or the
    // signature would no longer fit it. If signing fails, nothing is sent and the reply keeps its
    // default value.
    if (const QString reason = exchange.signBody(command); !reason.isEmpty())
        return {.unsent = reason};
    return {exchange.askStation("/api/v3/order/close?" + omsId(exchange), command)};
}

HttpReply DeleteZakazSUZ(OperatorExchange &exchange, const QString &orderId)
{
    // The order's id travels as "docId" here, unlike the "orderId" of the other requests.
    return exchange.askStation("/api/v3/documents/delete?" + omsId(exchange) +
                                   "&docId=" + urlPart(orderId),
                               request("DELETE", 100));
}

HttpReply ZakazProductSUZ(OperatorExchange &exchange, const QString &orderId)
{
    return exchange.askStation("/api/v3/order/product?" + omsId(exchange) +
                                   "&orderId=" + urlPart(orderId),
                               request("GET", 300));
}

QString refusalText(const HttpReply &reply)
{
    return refusal(reply, ErrorStyle::Everything);
}

QString firstRefusal(const HttpReply &reply)
{
    return refusal(reply, ErrorStyle::First);
}
