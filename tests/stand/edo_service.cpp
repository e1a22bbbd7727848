/*
 * Passes electronic invoices from seller to buyer over HTTP and keeps them in memory. Each request
 * comes to answer, which finds the participant by token, takes the path apart into a Call and
 * picks the method for it. A document is a Draft after upload, Sent after sendSigned, and Accepted
 * after makeEvent and then accept; acceptance hands its codes to the buyer and reports the
 * document to the monitoring service. The list of documents is shared, so it is touched only under
 * the mutex, and a Call points into it, so nothing may be added while that pointer is in use.
 */
#include "edo_service.h"

#include "monitoring_service.h"
#include "sign_in_service.h"
#include "signature_check.h"
#include "text.h"

#include <quazip.h>
#include <quazipfile.h>
#include <quazipnewinfo.h>

#include <QBuffer>
#include <QMutexLocker>
#include <QUrl>
#include <QUuid>

#include <algorithm>
#include <memory>

namespace
{
const QString incomingPath = "/api/v1/incoming-documents";
const QString outgoingPath = "/api/v1/outgoing-documents";

QString newId()
{
    return QUuid::createUuid().toString(QUuid::WithoutBraces);
}

PracticeReply refusal(int code, const QStringList &errors)
{
    Json list = Json::array();
    for (const QString &error : errors)
        list.push_back(Json{{"error_message", error}});
    return {code, toBytes(Json{{"errors", list}})};
}

/// Faults found while a file is checked come as texts that hold JSON again.
PracticeReply wrappedRefusal(const QString &error)
{
    const QByteArray inner = toBytes(Json{{"err_message", error}});
    return {400, toBytes(Json::array({Json{{"err_message", inner.toStdString()}}}))};
}

// Nine in the morning UTC keeps the calendar day the same from UTC-9 to UTC+14: 01.02.2024 gives
// 1706778000.
qint64 secondsOf(const QString &date)
{
    return QDateTime(QDate::fromString(date, "dd.MM.yyyy"), QTime(9, 0), Qt::UTC)
        .toSecsSinceEpoch();
}

QByteArray printedForm(const KeptEdoDocument &document)
{
    // The text goes into a PDF string, where parentheses would need escapes; ids from newId hold
    // only hex digits and hyphens. Length below has to be the size of this line in bytes.
    const QByteArray line = "BT /F1 24 Tf 72 720 Td (" + document.id.toLatin1() + ") Tj ET";
    return "%PDF-1.4\n"
           "1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj\n"
           "2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj\n"
           "3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources"
           "<</Font<</F1<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>>>>>>>endobj\n"
           "4 0 obj<</Length " +
           QByteArray::number(line.size()) + ">>stream\n" + line +
           "\nendstream endobj\ntrailer<</Root 1 0 R>>\n%%EOF\n";
}

QByteArray archive(const KeptEdoDocument &document)
{
    QBuffer bytes;
    QuaZip zip(&bytes);
    zip.open(QuaZip::mdCreate);
    QuaZipFile entry(&zip);
    entry.open(QIODevice::WriteOnly, QuaZipNewInfo(document.invoice.fileId + ".xml"));
    entry.write(document.content);
    // The entry has to be closed before the archive, and the archive before the bytes are taken,
    // since closing it writes the directory that a zip file ends with.
    entry.close();
    zip.close();
    return bytes.data();
}

/// The file in a form of one part, as its name and bytes.
std::optional<std::pair<QString, QByteArray>> uploadedFile(const PracticeRequest &request)
{
    const QByteArray type = request.header("Content-Type");
    const qsizetype mark = type.indexOf("boundary=");
    if (!type.startsWith("multipart/form-data") || mark < 0)
        return std::nullopt;
    const QByteArray boundary = "--" + type.mid(mark + 9);
    const qsizetype headEnd = request.body.indexOf("\r\n\r\n");
    // The last closing mark is sought, as the file itself may hold similar bytes, and the line
    // break before it belongs to the mark, not to the file.
    const qsizetype end = request.body.lastIndexOf("\r\n" + boundary + "--");
    const QByteArray head = request.body.left(headEnd);
    const QByteArray nameStart = "name=\"content\"; filename=\"";
    const qsizetype name = head.indexOf(nameStart);
    if (!request.body.startsWith(boundary + "\r\n") || headEnd < 0 || end < headEnd || name < 0)
        return std::nullopt;
    const qsizetype from = name + nameStart.size();
    // Four is the length of the two line breaks after the head: with the head ending at 100 and
    // the mark at 350, the file is the 246 bytes from 104.
    return std::pair{QString::fromUtf8(head.mid(from, head.indexOf('"', from) - from)),
                     request.body.mid(headEnd + 4, end - headEnd - 4)};
}
} // namespace

/// A request taken apart: its journal, and the document when it names one.
struct EdoService::Call {
    const PracticeRequest &request;
    QString inn;
    bool isIncoming;
    QStringList rest;                    ///< of the path, after the document's id
    KeptEdoDocument *document = nullptr; ///< null when the path names none
};

EdoService::EdoService(PracticeServer &server, const SignInService &signIn, OperatorBooks &books,
                       MonitoringService &monitoring)
    : m_signIn(signIn)
    , m_books(books)
    , m_monitoring(monitoring)
{
    for (const QString &path : {incomingPath, outgoingPath})
        for (const char *method : {"GET", "POST"})
            server.handle(method, path,
                          [this](const PracticeRequest &request) { return answer(request); });
}

// Enters an invoice as already sent, without upload's checks or the seller's signature; the buyer
// named in it can see it at once.
QString EdoService::addSent(const QByteArray &xml)
{
    const QMutexLocker lock(&m_mutex);
    m_documents.append({.id = newId(),
                        .invoice = readPracticeInvoice(xml),
                        .content = xml,
                        .state = KeptEdoDocument::Sent,
                        .created = QDateTime::currentSecsSinceEpoch()});
    return m_documents.constLast().id;
}

// A copy, so the caller can go through it without the lock while requests change the original.
QList<KeptEdoDocument> EdoService::documents() const
{
    const QMutexLocker lock(&m_mutex);
    return m_documents;
}

PracticeReply EdoService::answer(const PracticeRequest &request)
{
    const QString inn = m_signIn.bearerInn(request);
    if (inn.isEmpty())
        return {401, R"({"error_message":"Токен не найден или просрочен"})"};
    const QMutexLocker lock(&m_mutex);

    // From the target as it came: an id may hold anything, slashes too.
    QStringList path;
    for (const QByteArray &part : request.target.split('?').constFirst().split('/'))
        path << QUrl::fromPercentEncoding(part);
    // The path was split before it was decoded, so a slash in an id stays in its part:
    // incoming-documents/a%2Fb/events gives the id a/b at index 4 and leaves events in rest.
    Call call{.request = request,
              .inn = inn,
              .isIncoming = request.path.startsWith(incomingPath),
              .rest = path.mid(5)};
    const bool isPost = request.method == "POST";
    if (path.size() == 4)
        return isPost ? (call.isIncoming ? refusal(405, {}) : upload(call)) : list(call);

    for (KeptEdoDocument &document : m_documents) {
        const PracticeInvoice &invoice = document.invoice;
        // A buyer doesn't see drafts, and a document of others is treated like an unknown one:
        // both end in 404.
        const bool isTheirs =
            call.isIncoming ? invoice.buyer.inn == inn && document.state != KeptEdoDocument::Draft
                            : invoice.seller.inn == inn;
        if (document.id == path.at(4) && isTheirs)
            call.document = &document;
    }
    if (!call.document)
        return refusal(404, {"Документ не найден"});
    if (!isPost)
        return download(call);
    if (!call.isIncoming && call.rest == QStringList{"signature"})
        return sendSigned(call);
    if (call.isIncoming && call.rest == QStringList{"events"})
        return makeEvent(call);
    if (call.isIncoming && call.rest.size() == 3 && call.rest.at(2) == "signature")
        return accept(call);
    return refusal(404, {"Нет такого запроса"});
}

PracticeReply EdoService::list(const Call &call)
{
    const int limit = call.request.parameter("limit").toInt();
    // The limit has to be given: without it toInt yields 0, which is refused.
    if (limit < 1 || limit > 10'000)
        return {400, R"({"error":"Bad Request","message":"limit: от 1 до 10000"})"};
    const qint64 from = call.request.parameter("created_from").toLongLong();
    const QString to = call.request.parameter("created_to");

    // Codes of the states, for the partner and the participant.
    static const int incomingStatus[] = {0, 3, 13, 4};
    // Both tables are indexed by the document's state, so they have to follow the order of that
    // enum and need an entry for each new state.
    static const int outgoingStatus[] = {0, 1, 13, 4};
    Json items = Json::array();
    // From the last added back, so when more documents match than limit allows, the oldest ones
    // are left out: of five with a limit of 2, the fifth and the fourth are listed.
    for (auto document = m_documents.crbegin(); document != m_documents.crend(); ++document) {
        const PracticeInvoice &invoice = document->invoice;
        const bool isListed = call.isIncoming ? invoice.buyer.inn == call.inn &&
                                                    document->state != KeptEdoDocument::Draft
                                              : invoice.seller.inn == call.inn;
        // Both ends of the period are included; without created_to it is open at the end.
        if (!isListed || document->created < from ||
            (!to.isEmpty() && document->created > to.toLongLong()) || int(items.size()) == limit)
            continue;
        const PracticeInvoice::Party &partner = call.isIncoming ? invoice.seller : invoice.buyer;
        items.push_back(
            {{"id", document->id},
             {"number", invoice.number},
             {"date", secondsOf(invoice.date)},
             {"create_time_stamp", document->created},
             {"type", invoice.type.toInt()},
             {"status", (call.isIncoming ? incomingStatus : outgoingStatus)[document->state]},
             {"total_price", QString::number(invoice.sum)},
             {"total_vat_amount", QString::number(invoice.vat)},
             {call.isIncoming ? "sender" : "recipient",
              {{"name", partner.name}, {"inn", partner.inn}}}});
    }
    return {200, toBytes({{"items", items}, {"count", items.size()}})};
}

PracticeReply EdoService::upload(const Call &call)
{
    const auto file = uploadedFile(call.request);
    if (!file)
        return {400, "Bad multipart request"};
    const auto &[name, xml] = *file;
    const PracticeInvoice invoice = readPracticeInvoice(xml);
    if (!invoice.fault.isEmpty())
        return wrappedRefusal(invoice.fault);
    QStringList errors;
    if (name != invoice.fileId + ".xml")
        errors << "Имя файла не совпадает с ИдФайл";
    if (!invoice.sellerEdoId.startsWith("2LT-"))
        errors << "Отправитель не является участником ЭДО Лайт";
    if (invoice.buyerEdoId.isEmpty())
        errors << "Не указан получатель";
    if (invoice.seller.inn != call.inn)
        errors << "ИНН продавца не совпадает с ИНН отправителя";
    // Looks at the documents of all sellers, so an upload can't reuse the name of any file kept
    // here.
    for (const KeptEdoDocument &document : std::as_const(m_documents)) {
        if (document.invoice.fileId == invoice.fileId)
            errors << "Файл с таким именем уже загружен";
    }
    if (!errors.isEmpty())
        return refusal(400, errors);
    // The state stays at its default here; sendSigned goes on only from Draft.
    m_documents.append({.id = newId(),
                        .invoice = invoice,
                        .content = xml,
                        .created = QDateTime::currentSecsSinceEpoch()});
    return {201, toBytes(Json{{"id", m_documents.constLast().id}})};
}

PracticeReply EdoService::sendSigned(const Call &call)
{
    KeptEdoDocument &document = *call.document;
    if (document.state != KeptEdoDocument::Draft)
        return refusal(400, {"Документ уже отправлен"});
    // The body is a signature without the file, so it is checked against the stored bytes, which
    // must be kept exactly as they were uploaded.
    if (const QString fault =
            m_signIn.faultOf(checkDetached(call.request.body, document.content), call.inn);
        !fault.isEmpty())
        return refusal(400, {"Подпись неверна: " + fault});
    QStringList errors;
    for (const QString &code : std::as_const(document.invoice.codes)) {
        const auto unit = m_books.unit(code);
        // Codes that the books don't know pass; a known one must be in circulation and belong to
        // the seller.
        if (unit && (unit->status != "INTRODUCED" || unit->ownerInn != call.inn))
            errors << "Код " + code + " не в обороте или принадлежит другому участнику";
    }
    if (!errors.isEmpty())
        return refusal(400, errors);
    document.state = KeptEdoDocument::Sent;
    return {201, "{}"};
}

// Makes the file that the buyer has to sign to accept the document. A second event takes the place
// of the first, whose id accept then refuses.
PracticeReply EdoService::makeEvent(const Call &call)
{
    KeptEdoDocument &document = *call.document;
    if (document.state == KeptEdoDocument::Accepted)
        return refusal(405, {"Документ подписан ранее"});
    // A body that isn't JSON becomes an empty value and is refused below for want of a signer.
    const Json body = parseJson(call.request.body).value_or(Json());
    const Json &content = memberOf(body, "content");
    const Json &signer = memberOf(content, "signer");
    if (textOf(body, "status") != "4" || textOf(signer, "surname").isEmpty())
        return refusal(400, {"Не указан подписант"});
    // Invoice types that begin with 52 need the signer's position, the others the INN.
    const bool isNewFormat = document.invoice.type.startsWith("52");
    if (textOf(signer, isNewFormat ? "position" : "inn").isEmpty())
        return refusal(400, {"Подписант указан не полностью"});
    document.eventId = newId();
    // Kept as bytes in the encoding that its header declares, since accept checks the signature
    // against exactly these.
    document.event = toWindows1251("<?xml version=\"1.0\" encoding=\"windows-1251\"?><Файл>" +
                                   document.eventId + "<Подписант/></Файл>");
    return {201, toBytes(Json{{"id", document.eventId}})};
}

PracticeReply EdoService::accept(const Call &call)
{
    KeptEdoDocument &document = *call.document;
    if (document.state == KeptEdoDocument::Accepted)
        return refusal(405, {"Документ подписан ранее"});
    // The test for an empty id matters: without it a path with nothing between two slashes would
    // match a document that has no event yet.
    if (document.eventId.isEmpty() || call.rest.at(1) != document.eventId)
        return refusal(404, {"Событие не найдено"});
    if (const QString fault =
            m_signIn.faultOf(checkDetached(call.request.body, document.event), call.inn);
        !fault.isEmpty())
        return refusal(400, {"Подпись неверна: " + fault});
    // Only now, with the signature checked, does anything change: the state, then the owners of
    // the codes, then the report, whose content is turned into UTF-8.
    document.state = KeptEdoDocument::Accepted;
    for (const QString &code : std::as_const(document.invoice.codes))
        m_books.change(code, [&](MarkedUnit &unit) { unit.ownerInn = call.inn; });
    m_monitoring.addDocument({.id = document.id,
                              .type = "UNIVERSAL_TRANSFER_DOCUMENT",
                              .inn = document.invoice.seller.inn,
                              .receiverInn = call.inn,
                              .content = fromWindows1251(document.content).toUtf8()});
    return {201, "{}"};
}

PracticeReply EdoService::download(const Call &call)
{
    KeptEdoDocument &document = *call.document;
    const auto file = [](const QByteArray &bytes, const QByteArray &type) {
        return PracticeReply{200, bytes, {"Content-Type: " + type}};
    };
    if (call.rest.isEmpty())
        return file(archive(document), "application/zip");
    if (call.rest == QStringList{"content"})
        return file(document.content, "application/xml");
    if (call.rest == QStringList{"print"})
        return file(printedForm(document), "application/pdf");
    if (call.rest == QStringList{"events", "113006"}) {
        // The larger of the two, so that an Accepted document doesn't fall back to Viewed; this
        // relies on the order of the enum.
        document.state = std::max(document.state, KeptEdoDocument::Viewed);
        return {200, "{}"};
    }
    if (call.rest.size() == 3 && call.rest.at(1) == document.eventId &&
        call.rest.at(2) == "content")
        return file(document.event, "application/xml");
    return refusal(404, {"Нет такого запроса"});
}
