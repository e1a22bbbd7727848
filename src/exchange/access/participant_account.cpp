#include "participant_account.h"

#include "money.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"

namespace
{
QString failure(const HttpReply &reply)
{
    return failureText(Service::Monitoring, reply,
                       {.unanswered = operatorUnavailable, .refused = "Ошибка (%1) %2"});
}

const QString edoIdKey = "EDO_ID"; // in the company's own section
} // namespace

AccountBalance askBalance(OperatorExchange &exchange)
{
    HttpRequest request;
    request.keepAliveSeconds = 0;
    const HttpReply reply =
        exchange.askMonitoring("/api/v3/true-api/elk/product-groups/balance" +
                                   ProductGroupIdQuery(exchange.state().group.GruppKod()),
                               request);
    const Json answer = readAnswer(reply);
    const QString balance = textOf(answer, "balance");
    bool isNumber = false;
    const qint64 kopecks = balance.toLongLong(&isNumber);
    // An empty account may be told by an empty text, but not by a page of some proxy.
    const bool isTold = answer.is_object() && answer.contains("balance");
    if (reply.code != 200 || !isTold || (!isNumber && !balance.isEmpty()))
        return {.error = failure(reply)};
    return {.contractId = textOf(answer, "contractId"), .kopecks = kopecks};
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
        return {false, failureText(Service::Monitoring, reply)};
    if (!isDone(reply))
        return {true, failure(reply)};
    return {true, "Счет на сумму " + invoice.amount + " руб. отправлен на E-Mail " + invoice.email};
}

EdoIdAnswer askEdoId(OperatorExchange &exchange)
{
    HttpRequest request;
    request.keepAliveSeconds = 0;
    request.logged = HttpRequest::Logged::Never;
    const QString inn = exchange.state().participant.inn();
    const HttpReply reply =
        exchange.askMonitoring("/api/v4/true-api/edo/inn/" + urlPart(inn), request);
    if (reply.code == 0)
        return {.error = failure(reply)};
    // Other operators' ids begin differently.
    if (reply.code != 200 || !reply.body.contains("2LT-"))
        return {};
    const QString id = textOf(firstObject(readAnswer(reply)), "id");
    if (!id.isEmpty() && !inn.isEmpty())
        exchange.state().settings.WriteString(inn, edoIdKey, id);
    return {.id = id};
}

QString storedEdoId(const ProgramState &state)
{
    const QString &inn = state.participant.inn();
    return inn.isEmpty() ? QString() : state.settings.ReadString(inn, edoIdKey);
}

namespace
{
HttpRequest edoIdQuestion()
{
    HttpRequest request;
    request.keepAliveSeconds = 60;
    return request;
}

QString edoIdPath(const QString &inn)
{
    return "/api/v4/true-api/edo/inn/" + urlPart(inn);
}

EdoIdAnswer keepEdoId(OperatorExchange &exchange, const QString &inn, const HttpReply &reply)
{
    const Json answer = readAnswer(reply);
    const Json &found = firstObject(answer);
    if (reply.code != 200 || !found.is_object()) {
        const QString reason = textOf(found, "error_message");
        return {.error = reason.isEmpty() ? failure(reply) : reason};
    }
    const QString id = textOf(found, "id");
    exchange.state().settings.WriteString(inn, edoIdKey, id);
    return {.id = id};
}
} // namespace

EdoIdAnswer GetEdoIdByInn(OperatorExchange &exchange, const QString &inn)
{
    return keepEdoId(exchange, inn, exchange.askMonitoring(edoIdPath(inn), edoIdQuestion()));
}

void findEdoIdBehind(OperatorExchange &exchange, const QString &inn, QObject *context,
                     std::function<void(const EdoIdAnswer &)> answered)
{
    exchange.askMonitoringBehind(
        edoIdPath(inn), edoIdQuestion(), context,
        [=, &exchange](const HttpReply &reply) { answered(keepEdoId(exchange, inn, reply)); });
}
