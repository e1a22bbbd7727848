/*
 * Signs turnover documents, sends them to the monitoring API, and reads documents and receipts
 * back by id. NewDocTrueApi() makes one attempt and reports in its outcome whether the document
 * exists, doesn't, or may exist; the last case must reach the user, because a second sending could
 * create a duplicate. GetDocForIdTrueApi() is the common way of reading: readDocument() builds on
 * it, and it passes the status it learns to the exchange's SentDocuments. processingResult() asks
 * nothing and just words a reply that the caller already has.
 */
#include "document_submission.h"

#include "lost_documents.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"
#include "text.h"

#include <QRegularExpression>

namespace
{
// After some failures nobody knows whether the document exists, and it must not be sent twice.
const QString LookForDocument =
    "\r\nДокумент мог быть создан. Прежде чем отправлять его снова, проверьте"
    " журнал документов";

// The caller gives the wording for a refusal, where %1 and %2 are filled in by failureText(); the
// words for a service that didn't answer are the same everywhere.
FailureWords documentWords(const QString &refused)
{
    return {.unanswered = monitoringUnavailable, .refused = refused};
}

/// The service may wrap the id into quotes and braces.
QString bareId(QString text)
{
    // Both ends are anchored, so {"ab-12"} becomes ab-12 while characters inside the id stay.
    static const QRegularExpression wrapping("^[\\s\"{}]+|[\\s\"{}]+$");
    return text.remove(wrapping);
}

/// A page of a proxy that answered in the service's place is no number, nor is a word: "null".
bool isDocumentId(const QString &text)
{
    // Letters, digits, underscores and hyphens with at least one digit among them: "ab-12" passes,
    // "null" and "<html>" don't.
    static const QRegularExpression id("^[\\w-]*\\d[\\w-]*$");
    return id.match(text).hasMatch();
}

// The content travels as Base64 of exactly the bytes that were signed; composing the JSON anew
// here could make the signature invalid. The signature is Base64 text already and isn't encoded
// again.
QByteArray envelope(const TurnoverDocument &document, const QByteArray &signature)
{
    return toBytes({{"document_format", "MANUAL"},
                    {"product_document", document.bytes.toBase64().toStdString()},
                    {"signature", signature.toStdString()},
                    {"type", typeCode(document.type)}});
}

void noteStatus(OperatorExchange &exchange, const QString &id, const QString &status)
{
    using enum SentDocuments::Result;
    // An answer without a status says nothing about the document, so what was recorded before
    // stays.
    if (status.isEmpty())
        return;
    const Decision decision = decisionOn(status);
    // Of one that was taken in part, some codes have gone.
    const bool isRefused = decision == Decision::Refused && status != "PARTIALLY";
    // A document taken in part is recorded as Other, neither accepted nor refused, together with
    // those that have no decision yet.
    exchange.sentDocuments().setStatus(id, StatusDocument(status),
                                       decision == Decision::Accepted ? Accepted
                                       : isRefused                    ? Refused
                                                                      : Other);
}
} // namespace

DocumentOutcome NewDocTrueApi(OperatorExchange &exchange, const TurnoverDocument &document)
{
    DocumentOutcome outcome;
    // Signing comes first: when it fails, nothing has been sent, so the outcome keeps code 0 and
    // mayExist stays false. The user may simply try again.
    const Signature signature = exchange.CreateSign(document.bytes);
    if (signature.base64.isEmpty()) {
        outcome.message = "Ошибка! Не удалось создать открепленную подпись для документа. "
                          "Проверьте ЭЦП";
        if (!signature.error.isEmpty())
            outcome.message += "\r\n" + signature.error;
        return outcome;
    }

    HttpRequest request;
    request.method = "POST";
    request.body = envelope(document, signature.base64);
    request.bodyInLog = HttpRequest::BodyInLog::AsLastDocument;
    request.noteInLog = "JSON: " + QString::fromUtf8(document.bytes);
    // The document's own product group wins; the chosen one serves those that name none.
    const QString &group =
        document.productGroup.isEmpty() ? exchange.state().group.GruppKod() : document.productGroup;
    const HttpReply reply = exchange.askMonitoring(
        "/api/v3/true-api/lk/documents/create?pg=" + urlPart(group), request);

    outcome.code = reply.code;
    outcome.retryAfter = retryAfter(reply).value_or(0);
    const QString id = bareId(reply.text());
    // A success code alone isn't enough. A 200 with a proxy's page has no id in it and ends as a
    // failure with a message.
    if (isSuccess(reply.code) && isDocumentId(id))
        outcome.id = id;
    else
        outcome.message = failureText(Service::Monitoring, reply, documentWords("%2"));
    // Two cases are unclear: a code after which the service may still have worked, and a success
    // code without a usable id. A plain refusal is neither, so the document may be corrected and
    // sent again.
    outcome.mayExist = !outcome.isCreated() && (isUncertain(reply.code) || isSuccess(reply.code));
    if (outcome.mayExist)
        outcome.message += LookForDocument;
    return outcome;
}

// Without any answer there is nothing to parse, so that case comes first. An answer with code 200
// but no status is reported as a failure too, because it tells nothing about the processing.
QString processingResult(const HttpReply &reply, const QString &documentName)
{
    if (reply.code == 0)
        return failureText(Service::Monitoring, reply, documentWords({}));
    const Json answer = readAnswer(reply);
    const Json &document = firstObject(answer);
    const QString status = textOf(document, "status");
    if (reply.code != 200 || status.isEmpty())
        return failureText(
            Service::Monitoring, reply,
            documentWords("Не удалось получить результат обработки документа. Ошибка (%1) %2"));
    if (status == "CHECKED_OK")
        return documentName + " успешно обработан";

    // Every status but CHECKED_OK is named in words, followed by the service's errors, one to a
    // line.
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
    const HttpReply reply = exchange.askMonitoring(path, request);
    // Receipts are left out, as SentDocuments is told about documents alone. A failed reply
    // doesn't touch the recorded status either.
    if (sort == DocumentSort::Document && reply.code == 200)
        noteStatus(exchange, id, textOf(firstObject(readAnswer(reply)), "status"));
    return reply;
}

bool ViewedDocument::isInvoice() const
{
    return textOf(document, "type") == "UNIVERSAL_TRANSFER_DOCUMENT";
}

// Either the document or the message is filled, not both. A reply with code 200 that holds no
// object also counts as a failure, so callers can test the document for null.
ViewedDocument readDocument(OperatorExchange &exchange, const QString &id, DocumentSort sort)
{
    const HttpReply reply = GetDocForIdTrueApi(exchange, id, sort, WithContent::Yes);
    const Json answer = readAnswer(reply);
    if (reply.code != 200 || firstObject(answer).is_null())
        return {{},
                failureText(Service::Monitoring, reply,
                            {.refused = "Ошибка получения документа (%1) %2"})};
    return {firstObject(answer), {}};
}
