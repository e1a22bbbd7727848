/*
 * Uploads, fetches, signs and accepts single documents through OperatorExchange, and sorts the
 * replies into done, refused and uncertain, since a repeated request could send a document twice.
 * An outgoing document goes through UploadUPD, whose id SendSignUPD then needs to sign it. An
 * incoming one goes through acceptEdoDocument, which has GetEventID_EDO create the reply, fetches
 * that reply's content and posts a signature of it. Nothing is remembered between calls; ids and
 * bytes pass through the callers.
 */
#include "edo_lite.h"

#include "dates.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"
#include "text.h"

#include <QRegularExpression>
#include <QXmlStreamReader>

#include <algorithm>

namespace
{
// The multipart format requires that this text not occur in the uploaded document, as it marks
// where a part ends.
const QByteArray boundary = "----WebKitFormBoundary7MA4YWxkTrZu0gW";

// After some failures nobody knows what the service has done, and a document must not go twice.
const QString lookAtDrafts = "\r\nДокумент мог быть загружен. Прежде чем отправлять его снова, "
                             "проверьте исходящие документы ЭДО Лайт";
const QString lookAtSent = "\r\nДокумент мог быть отправлен. Прежде чем отправлять его снова, "
                           "проверьте его статус в исходящих документах ЭДО Лайт";
const QString lookAtAccepted = "\r\nДокумент мог быть подписан. Проверьте его статус в журнале";

QString pathOf(EdoDirection direction, const QString &id)
{
    const QString journal = direction == EdoDirection::Incoming ? u"/api/v1/incoming-documents/"_qs
                                                                : u"/api/v1/outgoing-documents/"_qs;
    return journal + urlPart(id);
}

/// Some proxy has answered in the service's place.
bool isPage(const HttpReply &reply)
{
    // The start is enough to know a page by, and the minimum is needed because first() may not be
    // asked for more bytes than there are. Lower case lets "<HTML" count too.
    return reply.body.first(std::min<qsizetype>(1000, reply.body.size()))
        .toLower()
        .contains("<html");
}

/// A page or an error in the document's place would be saved as it.
bool isDocument(const HttpReply &reply)
{
    // An opening brace, even behind white space, means a JSON object, which the service can send
    // with code 200 as well.
    return reply.code == 200 && !reply.body.isEmpty() && !isPage(reply) &&
           !reply.body.trimmed().startsWith('{');
}

/// Whether it is a document of the tax service's formats, whole: nothing else may be signed.
bool isTaxDocument(const QByteArray &bytes)
{
    // Bytes that are not valid UTF-8 are read as Windows-1251. The decoded text serves this check
    // alone; the signature is made over the bytes.
    QXmlStreamReader xml(fromUtf8(bytes).value_or(fromWindows1251(bytes)));
    const bool hasRoot = xml.readNextStartElement() && xml.name() == u"Файл";
    // The reader reports an error only when it gets there, so a document cut off in the middle
    // would pass if just its root were looked at. An error also makes atEnd true, which ends the
    // loop.
    while (!xml.atEnd())
        xml.readNext();
    return hasRoot && !xml.hasError();
}

/// Whether the service may have done what it was asked for, whatever the answer.
bool mayBeDone(const HttpReply &reply)
{
    // Below 300 lies 0 too, which is no answer at all: the request may have arrived and only the
    // reply been lost. A page leaves it equally open whether the request got through, even under
    // an error code.
    return isUncertain(reply.code) || reply.code < 300 || isPage(reply);
}

// All failures end as empty bytes, so the callers learn that there is no document but not why.
QByteArray download(OperatorExchange &exchange, const QString &path, const HttpRequest &request)
{
    const HttpReply reply = exchange.askEdoLite(path, request);
    return isDocument(reply) ? reply.body : QByteArray();
}

/// The messages of a refused document, a line each. The service wraps some of them into a text that
/// is JSON again.
QStringList refusals(const HttpReply &reply)
{
    // Held in a variable because the loop walks a reference into it.
    const Json answer = readAnswer(reply);
    QStringList messages;
    for (const Json &error : answer.is_array() ? answer : memberOf(answer, "errors")) {
        QString message = textOf(error, "error_message");
        // A wrapped text outranks error_message. If it parses, its own err_message counts first,
        // then its error_message; if it is plain text or holds neither, it is shown as it came. So
        // both {"error_message":"X"} and a bare X end up as X.
        if (const QString wrapped = textOf(error, "err_message"); !wrapped.isEmpty()) {
            const Json inner = parseJson(wrapped.toUtf8()).value_or(Json());
            message = textOf(inner, "err_message");
            if (message.isEmpty())
                message = textOf(inner, "error_message");
            if (message.isEmpty())
                message = wrapped;
        }
        if (!message.isEmpty())
            messages << message;
    }
    return messages;
}

QString lines(const QStringList &messages)
{
    return messages.join("\r\n") + "\r\n";
}

// The service's messages about the document come first; refusalReason steps in when there are
// none.
QString reasonOf(const HttpReply &reply)
{
    const QStringList messages = refusals(reply);
    return messages.isEmpty() ? refusalReason(reply) : messages.join("\r\n");
}

// The order matters: without an answer there is no body to read, and a page has to be recognised
// before the attempt to find messages in it.
QString uploadFailure(const HttpReply &reply)
{
    const QString start = "Ошибка (" + QString::number(reply.code) + ")! ";
    if (reply.code == 0)
        return start + " Нет ответа от сервера ЭДО лайт. Проверьте доступность интернета";
    if (isPage(reply))
        return start + "Вместо ответа ЭДО лайт получена веб-страница";
    const QStringList messages = refusals(reply);
    if (!messages.isEmpty())
        return start + ' ' + lines(messages);
    // The body is neither a JSON object nor an array, so the user gets it word for word.
    if (!readAnswer(reply).is_structured())
        return start + " Не удалось расшифровать содержание ошибки\r\n" + reply.text();
    return start + refusalReason(reply);
}

/// Of a signature that may have been taken: no word of a refusal, and none that asks to try again.
QString unconfirmed(const HttpReply &reply)
{
    if (reply.code == 0)
        return failureText(Service::EdoLite, reply);
    return (QStringList{"ЭДО лайт не подтвердил подпись документа (код ответа " +
                        QString::number(reply.code) + ')'} +
            refusals(reply))
        .join("\r\n");
}

// Serves outgoing documents and replies to incoming ones alike, since both take their signature
// under their own path plus "/signature". The signature has to be in base64 already, as the header
// declares.
HttpReply postSignature(OperatorExchange &exchange, const QString &documentPath,
                        const QByteArray &signature)
{
    HttpRequest request;
    request.method = "POST";
    request.contentType = "text/plain";
    request.headers << "Content-encoding:base64";
    request.body = signature;
    request.bodyInLog = HttpRequest::BodyInLog::AfterHeadersLabelled;
    return exchange.askEdoLite(documentPath + "/signature", request);
}
} // namespace

UploadedUpd UploadUPD(OperatorExchange &exchange, const QByteArray &xml, const QString &fileName)
{
    static const QRegularExpression forbidden("[\"\\x00-\\x1F\\x7F]");
    // The name goes between quotes in a header line of the part, where a quote or a line break
    // would end it early and spoil the body. Nothing has been sent yet, so the upload is not in
    // doubt.
    if (fileName.contains(forbidden))
        return {.message = "Имя файла документа содержит недопустимые знаки: " + fileName};

    HttpRequest request;
    request.method = "POST";
    request.contentType = "multipart/form-data; boundary=" + boundary;
    // The empty line ends the part's headers, and the xml follows unchanged. In the body each
    // boundary has "--" before it, and the last one "--" behind it too.
    request.body = "--" + boundary + "\r\n" +
                   R"(Content-Disposition: form-data; name="content"; filename=")" +
                   fileName.toUtf8() + "\"\r\n" + "content-type: application/xml\r\n\r\n" + xml +
                   "\r\n--" + boundary + "--\r\n";
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    const HttpReply reply = exchange.askEdoLite("/api/v1/outgoing-documents", request);

    UploadedUpd uploaded;
    if (isSuccess(reply.code)) {
        uploaded.id = trimmedText(textOf(readAnswer(reply), "id"));
        // Success without an id still leaves the upload in doubt: the draft may exist, but it
        // can't be signed from here without its id.
        uploaded.isInDoubt = uploaded.id.isEmpty();
        if (uploaded.isInDoubt)
            uploaded.message =
                "Не удалось загрузить файл информации продавца. Попробуйте позже" + lookAtDrafts;
        return uploaded;
    }
    uploaded.message = uploadFailure(reply);
    // A plain refusal can be corrected and sent again. When the code is 0 or a page came back, the
    // user is told to look through the outgoing documents first.
    uploaded.isInDoubt = mayBeDone(reply);
    if (uploaded.isInDoubt)
        uploaded.message += lookAtDrafts;
    return uploaded;
}

QByteArray GetContentUPD(OperatorExchange &exchange, const QString &id, EdoDirection direction)
{
    return download(exchange, pathOf(direction, id) + "/content", {});
}

QByteArray GetPrintEDO(OperatorExchange &exchange, const QString &id, EdoDirection direction)
{
    HttpRequest request;
    request.contentType = "application/pdf";
    request.logged = HttpRequest::Logged::Never;
    return download(exchange, pathOf(direction, id) + "/print", request);
}

QByteArray GetArchiveEDO(OperatorExchange &exchange, const QString &id, EdoDirection direction)
{
    HttpRequest request;
    // The path is that of the document itself, so it is this header that asks for the archive.
    request.headers << "Accept:application/zip";
    request.logged = HttpRequest::Logged::Never;
    return download(exchange, pathOf(direction, id), request);
}

// Only the signature travels, not the content. The content therefore has to be the very bytes that
// the service holds under this id, or the signature won't match them.
UpdSending SendSignUPD(OperatorExchange &exchange, const QString &id, const QByteArray &content)
{
    const Signature signature = exchange.CreateSign(content);
    // Nothing has been sent at this point, so isInDoubt stays false.
    if (signature.base64.isEmpty())
        return {trimmedText("Не удалось подписать документ. Проверьте ЭЦП\r\n" + signature.error)};

    const HttpReply reply =
        postSignature(exchange, pathOf(EdoDirection::Outgoing, id), signature.base64);
    // A success code alone is not enough: the body may be a proxy's page or carry error messages.
    // Such replies fall through to mayBeDone and count as uncertain, not as refused.
    if (isSuccess(reply.code) && !isPage(reply) && refusals(reply).isEmpty())
        return {};
    // Has to come before mayBeDone, which takes in code 0 as well and would give the less fitting
    // text.
    if (reply.code == 0)
        return {"Не удалось подписать документ. Сервер ЭДО не доступен" + lookAtSent, true};
    if (mayBeDone(reply))
        return {unconfirmed(reply) + lookAtSent, true};
    const QStringList messages = refusals(reply);
    return {"Документ отклонен по причине: " +
            (messages.isEmpty() ? refusalReason(reply) : "\r\n" + lines(messages))};
}

void GetJsonID_EDO(OperatorExchange &exchange, const QString &id)
{
    HttpRequest request;
    request.bodyInLog = HttpRequest::BodyInLog::AfterHeadersLabelled;
    // The reply is dropped, so a failure here goes unnoticed by the caller.
    exchange.askEdoLite(pathOf(EdoDirection::Incoming, id) + "/events/113006", request);
}

qint64 DateTimeToUnix(const QDateTime &local)
{
    // The same date and clock time are declared to be UTC, without conversion. One o'clock in the
    // night that begins the Unix epoch gives 3600 in whatever time zone the computer is set to.
    return QDateTime(local.date(), local.time(), Qt::UTC).toSecsSinceEpoch();
}

QByteArray acceptanceBody(const QString &type, const EdoSigner &signer, const QString &userName,
                          const QString &inn)
{
    const Json name = {
        {"name", signer.name}, {"surname", signer.surname}, {"patronymic", signer.patronymic}};
    Json content;
    // The type selects one of two layouts, which differ in more than their members: the code is
    // the text "1" here and the number 1 below. A type that is not in the list, an empty one too,
    // gets the second layout.
    if (QStringList{"520", "522", "524", "820", "822", "824"}.contains(type)) {
        content["acceptance"] = {{"content_code", {{"code", "1"}}},
                                 {"date", DateTimeToUnix(now())}};
        // The name goes in first, because this assignment replaces the whole signer; members set
        // before it would be lost.
        content["signer"] = name;
        content["signer"]["position"] = signer.post;
        content["signer"]["way_confirm"] = "1";
    } else {
        content["acceptance"] = {{"content_code", {{"code", 1}}}};
        // The copy is needed as replace changes the string in place. A name with "A" in quotes
        // goes out with &quot;A&quot;, XML's way of writing them; JSON's own escaping would
        // disappear again on reading.
        content["author"] = {{"name", QString(userName).replace("\"", "&quot;") + ", ИНН " + inn}};
        content["signer"] = name;
        content["signer"]["inn"] = inn;
        content["signer"]["details"] = "";
        content["signer"]["authority"] = 2;
        content["signer"]["status"] = 4;
        content["signer"]["grounds"] = "Должностные обязанности";
    }
    return toBytes({{"status", 4}, {"content", content}});
}

EdoEvent GetEventID_EDO(OperatorExchange &exchange, const QString &id, const QString &type,
                        const EdoSigner &signer)
{
    const Participant &participant = exchange.state().participant;
    HttpRequest request;
    request.method = "POST";
    request.body = acceptanceBody(type, signer, participant.userName(), participant.inn()) + "\r\n";
    request.bodyInLog = HttpRequest::BodyInLog::AfterHeadersLabelled;
    const HttpReply reply =
        exchange.askEdoLite(pathOf(EdoDirection::Incoming, id) + "/events", request);
    // Code 405 is taken to mean that the document has been signed before, and gets its own
    // message.
    if (reply.code == 405)
        return {.message = "Документ уже подписан (" + reasonOf(reply) + ")"};
    EdoEvent event;
    if (isSuccess(reply.code))
        event.id = textOf(readAnswer(reply), "id");
    // Below 300 there is no refusal to quote: either no answer came or a success lacked the id.
    // From 300 on the service's reason is shown.
    if (event.id.isEmpty())
        event.message = reply.code < 300 ? failureText(Service::EdoLite, reply) : reasonOf(reply);
    return event;
}

// Three requests in a fixed order: create the reply, fetch its content, post the signature. A
// failure before the last one is certain, as no signature has left; after it, the outcome can be
// in doubt.
EdoAcceptance acceptEdoDocument(OperatorExchange &exchange, const QString &id, const QString &type,
                                const EdoSigner &signer)
{
    const auto failed = [](const QString &reason) {
        return EdoAcceptance{false, trimmedText("Не удалось подписать документ\r\n" + reason)};
    };
    const EdoEvent event = GetEventID_EDO(exchange, id, type, signer);
    if (event.id.isEmpty())
        return failed(event.message);

    const QString path = pathOf(EdoDirection::Incoming, id) + "/events/" + urlPart(event.id);
    const HttpReply content = exchange.askEdoLite(path + "/content");
    // Both checks guard the signature: the first turns away errors and pages, the second other or
    // incomplete XML. With code 200 failureText would have no failure to describe, hence the
    // separate message.
    if (!isDocument(content) || !isTaxDocument(content.body))
        return failed(content.code == 200 ? "Вместо документа ЭДО лайт вернул другой ответ. Он не "
                                            "подписан. Попробуйте позже"
                                          : failureText(Service::EdoLite, content));
    // Signed as received; encoding the text anew could change bytes and make the signature
    // invalid.
    const Signature signature = exchange.CreateSign(content.body);
    if (signature.base64.isEmpty())
        return failed(signature.error);
    const HttpReply reply = postSignature(exchange, path, signature.base64);
    if (isDone(reply))
        return {true, "Документ успешно подписан"};
    // isSigned stays false although the signature may have been taken, and the message sends the
    // user to the journal to find out.
    if (mayBeDone(reply))
        return {false, unconfirmed(reply) + lookAtAccepted};
    return failed(reasonOf(reply));
}
