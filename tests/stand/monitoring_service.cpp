/*
 * Plays the marking system's API over the practice server: it answers questions about codes,
 * products, documents and money, and takes in signed documents. A request passes the token check
 * in handle(), which then holds the lock and hands the asker's INN to one handler. Code and
 * product answers come from the operator's books, while documents stand in a list here that
 * uploads and addDocument() extend. A sound upload changes the books at once, but its status and
 * errors are shown only after the processing time. The free functions turn kept records into the
 * JSON of the answers.
 */
#include "monitoring_service.h"

#include "document_effects.h"
#include "sign_in_service.h"
#include "signature_check.h"

#include <QMutexLocker>
#include <QRegularExpression>
#include <QUrl>
#include <QUuid>

#include <algorithm>

namespace
{
constexpr int mostCodes = 1000;
constexpr int mostProducts = 10'000;

// The code goes out twice, as the HTTP status and inside the body.
PracticeReply refusal(int code, const QString &text)
{
    return {code, toBytes({{"error_message", text}, {"code", code}})};
}

// Always in UTC with milliseconds, so 12:00 at +03:00 becomes "09:00:00.000Z". The code search
// compares these texts in place of times, which works only while the form has a fixed width and
// runs from year to millisecond.
QString apiTime(const QDateTime &time)
{
    return time.toUTC().toString("yyyy-MM-ddTHH:mm:ss.zzzZ");
}

QString participantName(const QString &inn)
{
    return "ООО \"Участник " + inn + "\"";
}

/// The body of a question about codes; nothing when it isn't a list of 1 to 1000 texts.
std::optional<QStringList> askedCodes(const PracticeRequest &request)
{
    // One element that isn't a text spoils the whole list: no part of it is answered.
    const std::optional<Json> body = parseJson(request.body);
    if (!body || !body->is_array() || body->empty() || body->size() > mostCodes)
        return std::nullopt;
    QStringList codes;
    for (const Json &code : *body) {
        if (!code.is_string())
            return std::nullopt;
        codes << textOf(code);
    }
    return codes;
}

PracticeReply wrongList()
{
    return refusal(400, "Тело запроса должно быть массивом от 1 до 1000 кодов");
}

// The asked text is echoed beside the unit's own code, so that the asker can match the answer to
// the question even where the two differ.
Json describe(const MarkedUnit &unit, const QString &asked, const OperatorBooks &books)
{
    // A unit whose GTIN has no card is still described, with the name and brand of a default card.
    const ProductCard card = books.card(unit.gtin).value_or(ProductCard{});
    Json json = {{"requestedCis", asked},
                 {"cis", unit.cis},
                 {"gtin", unit.gtin},
                 {"productName", card.name},
                 {"brand", card.brand},
                 {"productGroup", unit.productGroup},
                 {"tnVedEaes", "4011100009"},
                 {"status", unit.status},
                 {"statusEx", unit.statusEx},
                 {"emissionType", unit.emissionType},
                 {"emissionDate", apiTime(unit.emitted)},
                 {"packageType", unit.packageType},
                 {"producerInn", unit.producerInn},
                 {"producerName", participantName(unit.producerInn)},
                 {"ownerInn", unit.ownerInn},
                 {"ownerName", participantName(unit.ownerInn)},
                 {"turnoverType", "SELLING"}};
    // Empty texts are left out of the answer rather than sent as empty members.
    const auto addText = [&](const char *member, const QString &text) {
        if (!text.isEmpty())
            json[member] = text;
    };
    addText("parent", unit.parent);
    addText("withdrawReason", unit.withdrawReason);
    if (unit.introduced.isValid())
        json["introducedDate"] = apiTime(unit.introduced);
    // The member turns into an array with the first child, so a unit without children has no
    // "child" at all.
    for (const QString &child : unit.children)
        json["child"].push_back(child);
    return json;
}

/// Whether a code is one that the filter of the code search asks for.
bool isWanted(const MarkedUnit &unit, const Json &filter)
{
    // A list that is null lets every unit through, while an empty array lets none through. The
    // value must equal an element in type as well as in content.
    const auto lists = [&](const char *member, const Json &value) {
        const Json &list = memberOf(filter, member);
        return list.is_null() || std::find(list.begin(), list.end(), value) != list.end();
    };
    const Json &packed = memberOf(filter, "isAggregated");
    const Json &period = memberOf(filter, "emissionDatePeriod");
    const QString time = apiTime(unit.emitted);
    // States are compared as whole objects such as {"status": "RETIRED"}, and producer INNs as
    // numbers, not texts. "haveChildren" narrows the search only when true, but "isAggregated"
    // works both ways: false asks for units without a parent. Both ends of the period count as
    // inside it.
    return lists("states", {{"status", unit.status}}) &&
           lists("emissionTypes", unit.emissionType) && lists("gtins", unit.gtin) &&
           lists("producerInns", unit.producerInn.toLongLong()) &&
           (!unit.children.isEmpty() || memberOf(filter, "haveChildren") != true) &&
           (packed.is_null() || packed == !unit.parent.isEmpty()) &&
           (period.is_null() || (textOf(period, "from") <= time && time <= textOf(period, "to")));
}

// The status is handed in because the one to show depends on the time of asking; statusOf() works
// it out.
Json describe(const KeptDocument &document, const QString &status, bool withContent)
{
    Json json = {{"number", document.id},
                 {"docDate", apiTime(document.received)},
                 {"receivedAt", apiTime(document.received)},
                 {"type", document.type},
                 {"status", status},
                 {"senderInn", document.inn},
                 {"senderName", participantName(document.inn)}};
    if (!document.receiverInn.isEmpty()) {
        json["receiverInn"] = document.receiverInn;
        json["receiverName"] = participantName(document.receiverInn);
    }
    // Errors are known from the moment of upload, but showing them earlier would give away the
    // result of a check that still seems to run.
    if (status != "IN_PROGRESS") {
        for (const QString &error : document.errors)
            json["errors"].push_back(error);
    }
    // The content goes out as one string. "body" repeats it, also as a string and not as nested
    // JSON, only for documents other than receipts whose content parses.
    if (withContent) {
        json["content"] = document.content.toStdString();
        if (!document.isReceipt && parseJson(document.content))
            json["body"] = document.content.toStdString();
    }
    return json;
}
Json describe(const ProductCard &card, const QString &inn)
{
    // The id is the last nine digits of the GTIN: 04601234567893 gives 234567893. Nine digits
    // always fit an int. A card that names no owner is shown as the asker's.
    Json json = {{"id", card.gtin.right(9).toInt()},
                 {"gtin", card.gtin},
                 {"name", card.name},
                 {"brand", card.brand},
                 {"inn", card.ownerInn.isEmpty() ? inn : card.ownerInn},
                 {"goodStatus", card.status},
                 {"isSet", !card.attachments.isEmpty()},
                 {"isKit", false},
                 {"isTechGtin", card.gtin.startsWith("029")}};
    // Details come last, so one that has the name of a member above replaces its value.
    for (const auto &[name, value] : card.details)
        json[name.toStdString()] = value;
    return json;
}

// The total may exceed the number of results: the paged questions pass the count before the page
// was cut.
PracticeReply productList(const Json &results, qsizetype total)
{
    return {200, toBytes({{"results", results}, {"total", total}, {"errorCode", ""}})};
}
} // namespace

// The routes keep a pointer to this service, so it must live as long as the server may call them.
MonitoringService::MonitoringService(PracticeServer &server, const SignInService &signIn,
                                     OperatorBooks &books)
    : m_server(server)
    , m_signIn(signIn)
    , m_books(books)
{
    handle("POST", "/api/v3/true-api/cises/info", &MonitoringService::codeInformation);
    handle("POST", "/api/v3/true-api/cises/short/list", &MonitoringService::codeStates);
    handle("POST", "/api/v4/true-api/cises/search", &MonitoringService::codeSearch);
    handle("POST", "/api/v3/true-api/cises/history", &MonitoringService::codeHistory);
    handle("POST", "/api/v3/true-api/lk/documents/create", &MonitoringService::createDocument);
    handle("GET", "/api/v4/true-api/doc/list", &MonitoringService::documentList);
    handle("POST", "/api/v3/true-api/receipt/search", &MonitoringService::receiptSearch);
    // Documents and receipts share a handler, which reads from the path which of the two is meant.
    handle("GET", "/api/v4/true-api/doc", &MonitoringService::documentInformation);
    handle("GET", "/api/v4/true-api/receipt", &MonitoringService::documentInformation);
    handle("GET", "/api/v4/true-api/receipt/list", &MonitoringService::soldCodes);
    handle("GET", "/api/v4/true-api/edo/inn", &MonitoringService::edoId);
    handle("GET", "/api/v3/true-api/elk/product-groups/balance", &MonitoringService::balance);
    handle("GET", "/api/v4/true-api/product/gtin", &MonitoringService::productGtins);
    handle("POST", "/api/v4/true-api/product/info", &MonitoringService::productRecords);
    handle("GET", "/api/v3/product/search", &MonitoringService::productSearch);
    handle("POST", "/api/v3/true-api/elk/crm-api/prequests", &MonitoringService::requestInvoice);
}

// The time counts from a document's receipt and is looked up at each question, so a change also
// affects documents kept earlier.
void MonitoringService::setProcessing(int milliseconds)
{
    const QMutexLocker lock(&m_mutex);
    m_processing = milliseconds;
}

// The errors wait for the next upload that passes the checks of form and signature; a refused one
// doesn't use them up. A second call before that replaces them.
void MonitoringService::findErrorsInNext(const QStringList &errors)
{
    const QMutexLocker lock(&m_mutex);
    m_nextErrors = errors;
}

// Only enters the document in the list: its content isn't applied to the books, and a given id
// isn't compared with those already kept.
QString MonitoringService::addDocument(KeptDocument document)
{
    const QMutexLocker lock(&m_mutex);
    if (document.id.isEmpty())
        document.id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    m_documents.append(document);
    return document.id;
}

// Returns a copy made under the lock, so the caller can go through it while requests change the
// list.
QList<KeptDocument> MonitoringService::documents() const
{
    const QMutexLocker lock(&m_mutex);
    return m_documents;
}

// An empty id makes edoId() answer that the participant isn't found, instead of making up an id.
void MonitoringService::setEdoId(const QString &inn, const QString &id)
{
    const QMutexLocker lock(&m_mutex);
    m_edoIds.insert(inn, id);
}

// The digit 2 and the first nine digits of the INN: 7701234567 gives "2770123456". balance() tells
// this number and requestInvoice() demands it back.
QString MonitoringService::contractId(const QString &inn)
{
    return "2" + inn.left(9);
}

// The token is checked before the lock is taken. Handlers run one at a time with the lock held, so
// they and their helpers use the fields directly and mustn't call the public methods that take the
// lock themselves.
void MonitoringService::handle(const QByteArray &method, const QString &path, Answer answer)
{
    m_server.handle(method, path, [this, answer](const PracticeRequest &request) {
        const QString inn = m_signIn.bearerInn(request);
        if (inn.isEmpty())
            return refusal(401, "Токен не найден или просрочен");
        const QMutexLocker lock(&m_mutex);
        return (this->*answer)(request, inn);
    });
}

PracticeReply MonitoringService::codeInformation(const PracticeRequest &request, const QString &)
{
    const std::optional<QStringList> codes = askedCodes(request);
    if (!codes)
        return wrongList();
    Json answer = Json::array();
    // Each asked code gets one entry, in the order asked. An unknown code is an error inside its
    // entry, and the answer as a whole stays 200.
    for (const QString &code : *codes) {
        if (const std::optional<MarkedUnit> unit = m_books.unit(code))
            answer.push_back(Json{{"cisInfo", describe(*unit, code, m_books)}});
        else
            answer.push_back({{"cisInfo", Json{{"requestedCis", code}}},
                              {"errorMessage", "КМ/КИ не найден"},
                              {"errorCode", "404"}});
    }
    return {200, toBytes(answer)};
}

PracticeReply MonitoringService::codeStates(const PracticeRequest &request, const QString &)
{
    const std::optional<QStringList> codes = askedCodes(request);
    if (!codes)
        return wrongList();
    Json answer = Json::array();
    // The entry of an unknown code doesn't repeat the code, so the asker has to match entries to
    // codes by position.
    for (const QString &code : *codes) {
        if (const std::optional<MarkedUnit> unit = m_books.unit(code))
            answer.push_back(Json{{"result", describe(*unit, code, m_books)}});
        else
            answer.push_back({{"errorMessage", "Код маркировки не найден"}, {"errorCode", "404"}});
    }
    return {200, toBytes(answer)};
}

PracticeReply MonitoringService::codeSearch(const PracticeRequest &request, const QString &inn)
{
    const Json body = parseJson(request.body).value_or(Json());
    const Json &filter = memberOf(body, "filter");
    const Json &pagination = memberOf(body, "pagination");
    const Json &groups = memberOf(filter, "productGroups");
    const int perPage = textOf(pagination, "perPage").toInt();
    // Exactly one product group and only direction "1" are accepted. A missing page size reads as
    // 0 and is refused too.
    if (!groups.is_array() || groups.size() != 1 || perPage < 1 || perPage > mostCodes ||
        textOf(pagination, "direction") != "1")
        return refusal(400, "Неверный запрос кодов");

    QList<MarkedUnit> units = m_books.unitsOf(inn);
    const std::pair last(textOf(pagination, "lastEmissionDate"), textOf(pagination, "sgtin"));
    // Drops what earlier pages gave, by emission time and then by code. After a page that ended at
    // time T with code B, codes A and B of time T go and C stays; without the code, units emitted
    // together would be lost or repeated. On the first page both texts are empty, so nothing is
    // dropped. Nothing is sorted here: paging rests on the order in which unitsOf() gives the
    // units.
    units.removeIf([&](const MarkedUnit &unit) {
        return unit.productGroup != textOf(groups[0]) || !isWanted(unit, filter) ||
               std::pair(apiTime(unit.emitted), unit.cis) <= last;
    });
    // The search goes on from the first code of a page, so that one is the newest.
    Json result = Json::array();
    for (const MarkedUnit &unit : units.mid(0, perPage)) {
        Json json = describe(unit, unit.cis, m_books);
        json["sgtin"] = unit.cis;
        json["generalPackageType"] = unit.generalPackageType;
        result.insert(result.begin(), json);
    }
    // Counts what is left after the earlier pages: with 100 a page, 250 left means more to come,
    // and exactly 100 is the last page.
    return {200, toBytes({{"result", result}, {"isLastPage", units.size() <= perPage}})};
}

// An unknown code refuses the whole question here, unlike in the questions about lists of codes.
PracticeReply MonitoringService::codeHistory(const PracticeRequest &request, const QString &)
{
    const std::optional<MarkedUnit> unit = m_books.unit(request.parameter("cis"));
    if (!unit)
        return refusal(404, "Код маркировки не найден");
    Json answer = Json::array();
    for (const MarkedUnit::Event &event : unit->history)
        answer.push_back({{"operationDate", apiTime(event.time)},
                          {"status", event.status},
                          {"docId", event.documentId}});
    return {200, toBytes(answer)};
}

// Faults of the envelope, signature or JSON are refused with 400 and leave no trace. After those
// checks the document is kept and answered with 201 even if its content has errors; the sender
// learns of them only by asking for the document.
PracticeReply MonitoringService::createDocument(const PracticeRequest &request, const QString &inn)
{
    if (request.parameter("pg").isEmpty())
        return refusal(400, "Не указана товарная группа");
    const Json envelope = parseJson(request.body).value_or(Json());
    if (textOf(envelope, "document_format") != "MANUAL")
        return refusal(400, "Неизвестный формат документа");
    KeptDocument document;
    document.type = textOf(envelope, "type");
    if (document.type.isEmpty())
        return refusal(400, "Не указан тип документа");

    // Without the abort option, Qt would skip illegal characters and decode the rest, so a damaged
    // text would pass for a document.
    const auto content = QByteArray::fromBase64Encoding(
        textOf(envelope, "product_document").toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    if (!content || content.decoded.isEmpty())
        return refusal(400, "Документ должен быть строкой Base64");
    const QByteArray signature = textOf(envelope, "signature").toLatin1();
    // The signature covers the decoded bytes, not their Base64 text, and is judged against the INN
    // of the token. An empty fault means that it is accepted.
    if (const QString fault = m_signIn.faultOf(checkDetached(signature, *content), inn);
        !fault.isEmpty())
        return refusal(400, "Подпись документа неверна: " + fault);
    const std::optional<Json> body = parseJson(*content);
    if (!body || !body->is_object())
        return refusal(400, "Документ не является объектом JSON");

    // The id is needed before the effects are applied, because they are handed it.
    document.id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    document.inn = inn;
    document.productGroup = request.parameter("pg");
    document.content = *content;
    // Takes the planned errors and clears them in one step, so they hit a single document. Each
    // branch below needs an empty list, so a document with planned errors leaves the books and
    // other documents as they were.
    document.errors = std::exchange(m_nextErrors, {});
    // Cancellations name an earlier document by its id, so they have to search the list kept here
    // before anything is applied.
    if (document.errors.isEmpty() && document.type == "LK_RECEIPT_CANCEL")
        document.errors = cancelWithdrawal(textOf(*body, "lk_receipt_id"), document.id, inn);
    else if (document.errors.isEmpty() && document.type == "LK_GTIN_RECEIPT_CANCEL")
        document.errors = cancelGtinWithdrawal(textOf(*body, "lk_gtin_receipt_id"), inn);
    else if (document.errors.isEmpty())
        document.errors = applyDocument(m_books, document.type, *body, document.id, inn);
    if (!document.errors.isEmpty())
        document.status = "CHECKED_NOT_OK";
    // Appended only after the effects, so a cancellation never meets itself in the search. Failed
    // documents are kept as well.
    m_documents.append(document);
    return {201, document.id.toLatin1(), {"Content-Type: text/plain;charset=UTF-8"}};
}

// Only the asker's own LK_RECEIPT in state CHECKED_OK is found, so cancelling the same one twice
// fails as not found. The kept status counts, not the shown one: a withdrawal still shown as
// IN_PROGRESS can be cancelled.
QStringList MonitoringService::cancelWithdrawal(const QString &withdrawal,
                                                const QString &documentId, const QString &inn)
{
    for (KeptDocument &document : m_documents) {
        if (document.id != withdrawal || document.type != "LK_RECEIPT" || document.inn != inn ||
            document.status != "CHECKED_OK")
            continue;
        // The cancellation holds just an id, so the codes come from the content of the withdrawal
        // itself.
        const Json codes = parseJson(document.content).value_or(Json());
        const QStringList faults =
            applyDocument(m_books, "LK_RECEIPT_CANCEL", codes, documentId, inn);
        // After faults the withdrawal stays CHECKED_OK and can be cancelled by a later document.
        if (faults.isEmpty())
            document.status = "CANCELLED";
        return faults;
    }
    return {"Документ вывода из оборота не найден"};
}

// Finds its document by the same rules as cancelWithdrawal(), but changes the status alone and
// leaves the books untouched.
QStringList MonitoringService::cancelGtinWithdrawal(const QString &withdrawal, const QString &inn)
{
    for (KeptDocument &document : m_documents) {
        if (document.id != withdrawal || document.type != "LK_GTIN_RECEIPT" ||
            document.inn != inn || document.status != "CHECKED_OK")
            continue;
        document.status = "CANCELLED"; // no codes are kept of such goods
        return {};
    }
    return {"Документ вывода из оборота не найден"};
}

// No timer runs: the status follows from the clock at each question. Received at 12:00:00 with
// 5000 ms of processing, a document is IN_PROGRESS until 12:00:05 and then shows its kept status.
// With 0 ms it shows that at once.
QString MonitoringService::statusOf(const KeptDocument &document) const
{
    const bool isDone = document.received.addMSecs(m_processing) <= QDateTime::currentDateTimeUtc();
    return isDone ? document.status : QString("IN_PROGRESS");
}

QList<KeptDocument> MonitoringService::listed(const QString &inn, bool receipts,
                                              const QString &productGroup, const QString &from,
                                              const QString &to) const
{
    const QDateTime start = QDateTime::fromString(from, Qt::ISODateWithMs);
    const QDateTime end = QDateTime::fromString(to, Qt::ISODateWithMs);
    QList<KeptDocument> documents;
    for (const KeptDocument &document : m_documents) {
        // Both the sender and the receiver find the document, and both ends of the period are
        // included.
        if (document.isReceipt == receipts && document.productGroup == productGroup &&
            (document.inn == inn || document.receiverInn == inn) && document.received >= start &&
            document.received <= end)
            documents.append(document);
    }
    // Newest first. The stable sort keeps documents of the same moment in the order they were
    // entered, so pages don't shift between questions.
    std::stable_sort(documents.begin(), documents.end(),
                     [](const KeptDocument &one, const KeptDocument &other) {
                         return one.received > other.received;
                     });
    return documents;
}

PracticeReply MonitoringService::documentList(const PracticeRequest &request, const QString &inn)
{
    const int limit = request.parameter("limit").toInt();
    if (limit < 1 || limit > mostCodes)
        return refusal(400, "Параметр limit должен быть от 1 до 1000");
    if (request.parameter("pg").isEmpty())
        return refusal(400, "Не указана товарная группа");
    // The parameter may be repeated to ask for several types; without it all types are listed.
    const QStringList types = request.query.allQueryItemValues("documentType", QUrl::FullyDecoded);
    QList<KeptDocument> documents =
        listed(inn, false, request.parameter("pg"), request.parameter("dateFrom"),
               request.parameter("dateTo"));
    documents.removeIf([&](const KeptDocument &document) {
        return !types.isEmpty() && !types.contains(document.type);
    });
    Json results = Json::array();
    for (const KeptDocument &document : documents.mid(0, limit))
        results.push_back(describe(document, statusOf(document), false));
    // The types are filtered before the page is cut, so with a limit of 10 and 11 matches this is
    // true, and with 10 it is false.
    return {200, toBytes({{"results", results}, {"nextPage", documents.size() > limit}})};
}

PracticeReply MonitoringService::receiptSearch(const PracticeRequest &request, const QString &inn)
{
    const Json body = parseJson(request.body).value_or(Json());
    const Json &filter = memberOf(body, "filter");
    const Json &time = memberOf(filter, "sourceDocDate");
    const Json &details = memberOf(filter, "details");
    const Json &pagination = memberOf(body, "pagination");
    const Json &groups = memberOf(details, "productGroups");
    const int perPage = textOf(pagination, "perPage").toInt();
    if (!groups.is_array() || groups.empty() || perPage < 1 || perPage > mostCodes)
        return refusal(400, "Неверный запрос чеков");
    // Only the first group is searched, even if the list names more.
    const QString group = textOf(groups[0]);
    QList<KeptDocument> receipts =
        listed(inn, true, group, textOf(time, "from"), textOf(time, "to"));
    const Json &types = memberOf(details, "receiptTypes");
    // Without a list of types all receipts stay; an empty list removes them all.
    receipts.removeIf([&](const KeptDocument &receipt) {
        return types.is_array() &&
               std::find(types.begin(), types.end(), Json(receipt.type)) == types.end();
    });

    // The page token is simply the offset of the next page. 250 receipts at 100 a page give the
    // tokens "100" and "200" and then none; a missing token starts at 0.
    const int first = textOf(pagination, "pageToken").toInt();
    Json answer = {{"results", Json::array()}};
    for (const KeptDocument &receipt : receipts.mid(first, perPage)) {
        const Json content = parseJson(receipt.content).value_or(Json());
        // The receipt is JSON text within a string of the content, hence the second parse. If
        // either fails, null stands in and the search goes on.
        const Json told = parseJson(textOf(content, "receipt").toUtf8()).value_or(Json());
        answer["results"].push_back({{"status", statusOf(receipt)},
                                     {"details",
                                      {{"did", receipt.id},
                                       {"documentDateTime", apiTime(receipt.received)},
                                       {"receiptType", receipt.type},
                                       {"documentNumber", textOf(told, "documentNumber")},
                                       {"fiscalDriveNumber", textOf(told, "fiscalDriveNumber")},
                                       {"productGroups", Json::array({group})}}}});
    }
    if (first + perPage < receipts.size())
        answer["nextPageToken"] = QString::number(first + perPage);
    return {200, toBytes(answer)};
}

PracticeReply MonitoringService::soldCodes(const PracticeRequest &request, const QString &inn)
{
    const QString group = request.parameter("pg");
    Json results = Json::array();
    for (const MarkedUnit &unit : m_books.unitsOf(inn)) {
        if (unit.productGroup != group || unit.status != "RETIRED")
            continue;
        Json json = describe(unit, unit.cis, m_books);
        json["uit"] = unit.cis;
        // Relies on a retired unit having at least one event, as last() mustn't be called on an
        // empty list.
        json["lastStatusChangeDate"] = apiTime(unit.history.last().time);
        results.push_back(std::move(json));
    }
    return {200, toBytes({{"results", results}})};
}

PracticeReply MonitoringService::documentInformation(const PracticeRequest &request,
                                                     const QString &)
{
    // From the target as it came: an id may hold anything, slashes too.
    const QList<QByteArray> path = request.target.split('?').constFirst().split('/');
    // "/api/v4/true-api/doc/ID/info" splits into seven parts, the first one empty, with the kind
    // at index 4 and the id at 5.
    if (path.size() != 7 || path.last() != "info")
        return refusal(404, "Нет такого запроса");
    // Decoded only after the split: a slash in the id arrives as %2F and would otherwise cut the
    // id in two.
    const QString id = QUrl::fromPercentEncoding(path.at(5));
    const bool isReceipt = path.at(4) == "receipt";
    const auto found =
        std::find_if(m_documents.begin(), m_documents.end(), [&](const KeptDocument &document) {
            // The kind must match too, so a receipt isn't found through the path of documents.
            return document.id == id && document.isReceipt == isReceipt;
        });
    if (found == m_documents.end())
        return refusal(404, "Документ не найден");
    const bool withContent = request.parameter("content") == "true";
    return {200, toBytes(Json::array({describe(*found, statusOf(*found), withContent)}))};
}

PracticeReply MonitoringService::edoId(const PracticeRequest &request, const QString &)
{
    // The INN is the last part of the path. One with no id set gets a made-up one: 7701234567
    // gives "2LT-11007701234567".
    const QString inn = request.path.section('/', -1);
    const QString id = m_edoIds.value(inn, "2LT-1100" + inn);
    if (inn.isEmpty() || id.isEmpty())
        return refusal(404, "Участник не найден");
    return {200, toBytes({{"id", id}, {"inn", inn}})};
}

// The group id is only echoed: the balance is looked up by INN alone, so it is the same for each
// group.
PracticeReply MonitoringService::balance(const PracticeRequest &request, const QString &inn)
{
    return {200, toBytes({{"contractId", contractId(inn)},
                          {"productGroupId", request.parameter("productGroupId").toInt()},
                          {"balance", m_books.balance(inn)}})};
}

PracticeReply MonitoringService::productGtins(const PracticeRequest &request, const QString &inn)
{
    const int limit = request.parameter("limit").toInt();
    if (limit < 1 || limit > mostProducts)
        return refusal(400, "Параметр limit должен быть от 1 до 10000");
    QList<ProductCard> cards = m_books.cards(inn, request.parameter("pg"));
    // Unpublished cards go before the page is cut, so neither the pages nor the total count them.
    // Pages count from 0: page 2 with a limit of 100 starts at card 200.
    cards.removeIf([](const ProductCard &card) { return card.status != "published"; });
    Json results = Json::array();
    for (const ProductCard &card : cards.mid(request.parameter("page").toInt() * limit, limit))
        results.push_back(Json{{"gtin", card.gtin}});
    return productList(results, cards.size());
}

PracticeReply MonitoringService::productRecords(const PracticeRequest &request, const QString &inn)
{
    const Json body = parseJson(request.body).value_or(Json());
    const Json &gtins = memberOf(body, "gtins");
    if (!gtins.is_array() || gtins.empty() || gtins.size() > mostCodes)
        return refusal(400, "В запросе должно быть от 1 до 1000 GTIN");
    Json results = Json::array();
    // GTINs without a card are left out silently, so the answer can be shorter than the question,
    // and the total counts only the cards found.
    for (const Json &gtin : gtins) {
        if (const std::optional<ProductCard> card = m_books.card(textOf(gtin)))
            results.push_back(describe(*card, inn));
    }
    return productList(results, qsizetype(results.size()));
}

// Unlike productGtins(), this gives cards of any status, starts at an offset instead of a page
// number, and cuts a limit that is too high instead of refusing it. A missing limit reads as 0 and
// gives no cards, but still the total.
PracticeReply MonitoringService::productSearch(const PracticeRequest &request, const QString &inn)
{
    const QList<ProductCard> cards = m_books.cards(inn, request.parameter("pg"));
    const int limit = std::min(request.parameter("limit").toInt(), mostProducts);
    Json results = Json::array();
    for (const ProductCard &card : cards.mid(request.parameter("offset").toInt(), limit))
        results.push_back(describe(card, inn));
    return productList(results, cards.size());
}

PracticeReply MonitoringService::requestInvoice(const PracticeRequest &request, const QString &inn)
{
    const Json body = parseJson(request.body).value_or(Json());
    // All three must be JSON strings, so an amount sent as a number is refused.
    for (const char *member : {"contractId", "sendto", "amount"}) {
        if (!memberOf(body, member).is_string())
            return refusal(400, "Поле " + QString::fromLatin1(member) + " должно быть строкой");
    }
    if (textOf(body, "contractId") != contractId(inn))
        return refusal(400, "Лицевой счет не найден");
    // Kopecks are required: "1500.00" passes, but "1500" and "1500.5" don't. "0.00" fits the
    // pattern, which is why the value is checked as well.
    static const QRegularExpression roubles(R"(^\d+\.\d\d$)");
    const QString amount = textOf(body, "amount");
    if (!roubles.match(amount).hasMatch() || amount.toDouble() <= 0)
        return refusal(400, "Неверная сумма счета");
    // Nothing is recorded and the balance stays as it was; the answer only says that the request
    // was accepted.
    return {200, "{}"};
}
