#include "participant_account.h"

#include "money.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"

namespace
{
const QString unreachable = "Сервер \"Честного знака\" не доступен или отсутствует интернет";

QString refusal(const HttpReply &reply)
{
    return "Ошибка (" + QString::number(reply.code) + ") " +
           answerErrors(readAnswer(reply), ErrorStyle::Message);
}
} // namespace

AccountBalance askBalance(OperatorExchange &exchange)
{
    HttpRequest request;
    request.keepAliveSeconds = 0;
    const HttpReply reply =
        exchange.askMonitoring("/api/v3/true-api/elk/product-groups/balance" +
                                   ProductGroupIdQuery(exchange.state().group.GruppKod()),
                               request);
    if (reply.code != 200)
        return {.error = reply.code == 0 ? unreachable : refusal(reply)};
    const Json answer = readAnswer(reply);
    return {.contractId = textOf(answer, "contractId"),
            .kopecks = textOf(answer, "balance").toLongLong()};
}

QString balanceText(qint64 kopecks)
{
    if (kopecks == 0)
        return "Баланс: 0,00 руб.";
    return "Баланс: " + moneyText(kopecks).replace(u',', u'.') + " руб.";
}

QByteArray body(const Invoice &invoice)
{
    return toBytes({{"contractId", invoice.contractId},
                    {"sendto", invoice.email},
                    {"amount", QString(invoice.amount).replace(u',', u'.')}});
}

InvoiceFault faultOf(const Invoice &invoice)
{
    if (invoice.email.isEmpty())
        return {InvoiceField::Email, "Необходимо ввести E-Mail, на который будет отправлен счет!"};
    if (!invoice.email.contains(u'@') || !invoice.email.contains(u'.'))
        return {InvoiceField::Email,
                "Необходимо ввести корректный E-Mail, на который будет отправлен счет!"};
    if (invoice.contractId.isEmpty())
        return {InvoiceField::ContractId,
                "Необходимо ввести лицевой счет, который будет пополнен!"};
    if (toKopecks(invoice.amount).value_or(0) == 0)
        return {InvoiceField::Amount, "Необходимо ввести сумму пополнения!"};
    return {};
}

InvoiceOutcome requestInvoice(OperatorExchange &exchange, const Invoice &invoice)
{
    HttpRequest request;
    request.method = "POST";
    request.body = body(invoice);
    request.keepAliveSeconds = 300;
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    const HttpReply reply =
        exchange.askMonitoring("/api/v3/true-api/elk/crm-api/prequests", request);
    if (reply.code == 0)
        return {false, "Сервер честного знака не отвечает или отсутствует интернет"};
    if (reply.code != 200)
        return {true, refusal(reply)};
    return {true, "Счет на сумму " + invoice.amount + " руб. отправлен на E-Mail " + invoice.email};
}

EdoIdAnswer askEdoId(OperatorExchange &exchange)
{
    HttpRequest request;
    request.keepAliveSeconds = 0;
    request.logged = HttpRequest::Logged::Never;
    const HttpReply reply = exchange.askMonitoring(
        "/api/v4/true-api/edo/inn/" + urlPart(exchange.state().participant.inn()), request);
    if (reply.code == 0)
        return {.error = unreachable};
    // Other operators' ids begin differently.
    if (reply.code != 200 || !reply.body.contains("2LT-"))
        return {};
    return {.id = textOf(firstObject(readAnswer(reply)), "id")};
}
