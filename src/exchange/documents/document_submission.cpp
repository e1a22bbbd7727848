#include "document_submission.h"

#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "text.h"

namespace
{
const QString Unreachable = "Сервер Честного знака не доступен или отсутствует интернет";
// After some failures nobody knows whether the document exists, and it must not be sent twice.
const QString LookFirst = "\r\nДокумент мог быть создан. Прежде чем отправлять его снова, проверьте"
                          " журнал документов";

/// The service's own words, or at least what the code means: a proxy may have answered.
QString refusal(const HttpReply &reply)
{
    const QString text = textOf(readAnswer(reply), "error_message");
    return text.isEmpty() ? HttpStatusText(reply.code) : text;
}

QByteArray envelope(const QByteArray &document, const QByteArray &signature, const QString &type)
{
    return toBytes({{"document_format", "MANUAL"},
                    {"product_document", document.toBase64().toStdString()},
                    {"signature", signature.toStdString()},
                    {"type", type}});
}
} // namespace

DocumentOutcome NewDocTrueApi(OperatorExchange &exchange, const QByteArray &document,
                              const QString &type)
{
    DocumentOutcome outcome;
    const Signature signature = exchange.CreateSign(document);
    if (signature.base64.isEmpty()) {
        outcome.message = "Ошибка! Не удалось создать открепленную подпись для документа. "
                          "Проверьте ЭЦП";
        if (!signature.error.isEmpty())
            outcome.message += "\r\n" + signature.error;
        return outcome;
    }

    HttpRequest request;
    request.method = "POST";
    request.body = envelope(document, signature.base64, type);
    request.bodyInLog = HttpRequest::BodyInLog::AsLastDocument;
    request.noteInLog = "JSON: " + QString::fromUtf8(document);
    const HttpReply reply = exchange.askMonitoring("/api/v3/true-api/lk/documents/create?pg=" +
                                                       urlPart(exchange.state().group.GruppKod()),
                                                   request);

    outcome.code = reply.code;
    if (outcome.isCreated())
        outcome.id = trimmedText(reply.text());
    else
        outcome.message = reply.code == 0 ? Unreachable : refusal(reply);
    if (isUncertain(reply.code))
        outcome.message += LookFirst;
    return outcome;
}

QString processingResult(const HttpReply &reply, const QString &documentName)
{
    if (reply.code == 0)
        return Unreachable;
    const Json answer = readAnswer(reply);
    const Json &document = firstObject(answer);
    const QString status = textOf(document, "status");
    if (reply.code != 200 || status.isEmpty())
        return "Не удалось получить результат обработки документа. Ошибка (" +
               QString::number(reply.code) + ") " + refusal(reply);
    if (status == "CHECKED_OK")
        return documentName + " успешно обработан";

    QString result = "Статус обработки документа " + StatusDocument(status) + "\r\n";
    for (const Json &error : memberOf(document, "errors"))
        result += textOf(error) + "\r\n";
    return result;
}

HttpReply GetDocForIdTrueApi(OperatorExchange &exchange, const QString &id, DocumentSort sort,
                             WithContent content)
{
    HttpRequest request;
    request.noteInLog = "Document: " + id;
    QString path = "/api/v4/true-api/doc/";
    if (sort == DocumentSort::Receipt)
        path = "/api/v4/true-api/receipt/";
    path += urlPart(id) + "/info";
    if (content == WithContent::Yes)
        path += "?body=true&content=true";
    return exchange.askMonitoring(path, request);
}

bool ViewedDocument::isInvoice() const
{
    return textOf(document, "type") == "UNIVERSAL_TRANSFER_DOCUMENT";
}

ViewedDocument readDocument(OperatorExchange &exchange, const QString &id, DocumentSort sort)
{
    const HttpReply reply = GetDocForIdTrueApi(exchange, id, sort, WithContent::Yes);
    if (reply.code == 0)
        return {{}, "Сервер честного знака не отвечает или отсутствует интернет"};
    const Json answer = readAnswer(reply);
    if (reply.code != 200 || firstObject(answer).is_null())
        return {{},
                "Ошибка получения документа (" + QString::number(reply.code) + ") " +
                    refusal(reply)};
    return {firstObject(answer), {}};
}
