/*
 * Builds the JSON bodies of reports, sends them signed to the station and reads what it answers
 * about them. A body goes through sendReport(), which yields a report id; with that id the state
 * and the receipt are asked for, the receipt names a document, and codeResults() takes the
 * document apart code by code. No state is kept between the steps, so the caller carries the ids
 * along. Each step that talks to the station returns either its result or a message for the user.
 */
#include "utilisation_reports.h"

#include "operator_exchange.h"
#include "product_group.h"
#include "report_texts.h"
#include "service_failure.h"
#include "station_orders.h"
#include "text.h"

namespace
{
const QString Unreachable = "Сервер СУЗ не отвечает или отсутствует интернет"; // users know it so
const QString LookForReport =
    "\r\nОтчет мог быть принят. Прежде чем отправлять его снова, проверьте "
    "статус кодов";

// Wraps the errors of one kind in an object of their own, so that answerErrors() sees no others
// and the caller decides which kind comes first.
QString errorsOf(const Json &answer, const char *kind)
{
    const QString errors =
        answerErrors(Json{{kind, memberOf(answer, kind)}}, ErrorStyle::Everything);
    // The line end is added only to a text that is there, so two results can be joined without a
    // blank line.
    return errors.isEmpty() ? errors : errors + "\r\n";
}

/// Why a question was not answered; empty when it was.
QString failure(const HttpReply &reply, const QString &question, const QString &colon = ":")
{
    // Code 0 stands for no answer at all, so there is no body to take errors from.
    if (reply.code == 0)
        return failureText(Service::Station, reply, {.unanswered = Unreachable});
    // Only 200 counts as answered here, while sendReport() accepts whatever isSuccess() does.
    if (reply.code == 200)
        return {};
    return "Ошибка получения " + question + " отчета о нанесении (" + QString::number(reply.code) +
           ")" + colon + "\r\n" + errorLines(reply);
}

// Signs the body, posts it and gives the report's id as the text. A message that leaves the
// outcome open also tells the user to check the codes first, since a second report on the same
// codes could follow a first one that was accepted.
ReportAnswer sendReport(OperatorExchange &exchange, ReportKind kind, const QByteArray &body)
{
    HttpRequest request;
    request.method = "POST";
    request.body = body;
    request.keepAliveSeconds = 300;
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    // Signed here and not by the exchange, so that a missing signature is not taken for a silent
    // station.
    if (const QString error = exchange.signBody(request); !error.isEmpty())
        return {.message = error};

    const QString path =
        kind == ReportKind::Utilisation ? QString("/api/v3/utilisation") : "/api/v3/dropout";
    const HttpReply reply =
        exchange.askStation(path + "?omsId=" + urlPart(exchange.station().omsId()), request);
    // Silence doesn't prove that the report was lost: it may have arrived and only the answer gone
    // missing.
    if (reply.code == 0)
        return {.message = Unreachable + LookForReport};
    const Json answer = readAnswer(reply);
    const QString reportId = textOf(answer, "reportId");
    // Success needs both a good code and an id, because without the id neither the state nor the
    // receipt can be asked for later.
    if (isSuccess(reply.code) && !reportId.isEmpty())
        return {.text = reportId};
    const QString failed = "Ошибка создания отчета о " + reportSubject(kind) + " (" +
                           QString::number(reply.code) + "):\r\n";
    // The station agreed but named no report, so this too may have been accepted.
    if (isSuccess(reply.code))
        return {.message = failed + "В ответе нет номера отчета" + LookForReport};
    // A clear refusal gets its errors alone; the hint to look for the report is added only for
    // codes that leave the outcome open.
    return {.message =
                failed + errorLines(reply) + (isUncertain(reply.code) ? LookForReport : QString())};
}

// The path must already hold a "?" with at least one parameter, since the station's omsId is
// appended with "&".
HttpReply ask(OperatorExchange &exchange, const QString &pathAndQuery)
{
    HttpRequest request;
    request.keepAliveSeconds = 300;
    return exchange.askStation(pathAndQuery + "&omsId=" + urlPart(exchange.station().omsId()),
                               request);
}
} // namespace

QString reportSubject(ReportKind kind)
{
    return kind == ReportKind::Utilisation ? QString("нанесении") : "отбраковке";
}

// The flags of the product group decide which attributes are written, so a field filled in for a
// group that has no use for it is dropped silently. The production date is written for every
// group.
QByteArray utilisationBody(const ProductGroup &group, const UtilisationReport &report)
{
    Json attributes = {{"productionDate", report.productionDate.toString(Qt::ISODate)}};
    if (group.utilisationExpiry)
        attributes["expirationDate"] = report.expirationDate.toString(Qt::ISODate);
    if (group.utilisationFias && !report.vetisGuid.isEmpty())
        attributes["vetisGuid"] = report.vetisGuid;
    if (group.utilisationNumbers && !report.batchNumber.isEmpty())
        attributes["batchNumber"] = report.batchNumber;
    if (group.utilisationNumbers && !report.seriesNumber.isEmpty())
        attributes["seriesNumber"] = report.seriesNumber;
    return toBytes({{"productGroup", group.code},
                    {"sntins", arrayOf(report.codes)},
                    {"attributes", attributes}});
}

QByteArray dropoutBody(const ProductGroup &group, const QString &reason, const QStringList &codes)
{
    return toBytes(
        {{"productGroup", group.code}, {"dropoutReason", reason}, {"sntins", arrayOf(codes)}});
}

ReportAnswer NewReportApplication(OperatorExchange &exchange, const QByteArray &body)
{
    return sendReport(exchange, ReportKind::Utilisation, body);
}

ReportAnswer KillReportApplication(OperatorExchange &exchange, const QByteArray &body)
{
    return sendReport(exchange, ReportKind::Dropout, body);
}

ReportAnswer ReportInfo(OperatorExchange &exchange, const QString &reportId)
{
    const HttpReply reply = ask(exchange, "/api/v3/report/info?reportId=" + urlPart(reportId));
    if (const QString message = failure(reply, "статуса", " "); !message.isEmpty())
        return {.message = message};
    // A reply of 200 without a state is reported as unreadable, so that the text is never empty
    // when there is no message.
    const QString status = textOf(readAnswer(reply), "reportStatus");
    return status.isEmpty() ? ReportAnswer{.message = unreadable(Service::Station)}
                            : ReportAnswer{.text = status};
}

Receipt GetReceipts(OperatorExchange &exchange, const QString &reportId)
{
    const HttpReply reply =
        ask(exchange, "/api/v3/receipts/receipt?resultDocId=" + urlPart(reportId));
    if (const QString message = failure(reply, "квитанции"); !message.isEmpty())
        return {.message = message};
    return readReceipt(readAnswer(reply));
}

// Joins the results into one text and picks out the id of the document with the details. An answer
// that can't be read puts its complaint into the text and not into the message, so the caller sees
// it as a receipt.
Receipt readReceipt(const Json &answer)
{
    const QString Unreadable = "Ошибка обработки ответа";
    Receipt receipt;
    const Json &results = memberOf(answer, "results");
    if (!results.is_array())
        return {.text = Unreadable};
    for (const Json &result : results) {
        const QString codeText = textOf(result, "code");
        const std::optional<int> code = toInteger(codeText);
        // One unreadable code replaces the text gathered so far and ends the reading. A document
        // id found in an earlier result stays.
        if (!code) {
            receipt.text = Unreadable;
            return receipt;
        }
        const QString description = textOf(result, "description");
        // Code 0 with the description "OK" gives "(0) OK", a line end and "Обработка кода
        // завершена успешно".
        receipt.text +=
            "(" + codeText + ") " + description + "\r\n" + KvitStatus(*code, description);
        // If several operations match, in this result or a later one, the last one's id is kept.
        for (const Json &operation : memberOf(result, "operations")) {
            if (textOf(operation, "operationType") == "RNMS_GIS_PROCESSED")
                receipt.documentId = textOf(operation, "docId");
        }
    }
    return receipt;
}

ReportAnswer GetDocument(OperatorExchange &exchange, const QString &reportId,
                         const QString &documentId)
{
    const HttpReply reply =
        ask(exchange, "/api/v3/receipts/document?resultDocId=" + urlPart(reportId) +
                          "&docId=" + urlPart(documentId));
    if (const QString message = failure(reply, "квитанции"); !message.isEmpty())
        return {.message = message};
    // Read as a document without codes it would pass for a receipt that has nothing to object to.
    if (textOf(readAnswer(reply), "content").isEmpty())
        return {.message = "СУЗ прислал непонятный ответ вместо квитанции. Запросите её позже"};
    // The whole reply is handed on, not just its content, because codeResults() starts from the
    // outer object.
    return {.text = reply.text()};
}

// The document is JSON within JSON: "content" is a string that has to be parsed a second time
// before its "cisList" can be read. Text that doesn't parse becomes an empty value, so the outcome
// is an empty list and not an error.
std::vector<CodeResult> codeResults(const QString &document)
{
    const Json answer = parseJson(document.toUtf8()).value_or(Json());
    const Json content = parseJson(textOf(answer, "content").toUtf8()).value_or(Json());
    std::vector<CodeResult> results;
    for (const Json &code : memberOf(content, "cisList")) {
        // Entries that aren't objects are skipped, so there can be fewer results than entries.
        if (code.is_object())
            results.push_back({textOf(code, "cis"), textOf(code, "description")});
    }
    return results;
}

QString errorLines(const HttpReply &reply)
{
    const Json answer = readAnswer(reply);
    const QString errors = errorsOf(answer, "globalErrors") + errorsOf(answer, "fieldErrors");
    // An answer with neither kind of error falls back on the meaning of the HTTP code, with the
    // same line end as the others.
    return errors.isEmpty() ? refusalText(reply) + "\r\n" : errors;
}
