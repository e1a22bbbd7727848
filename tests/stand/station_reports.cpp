/*
 * Takes reports on codes and answers later questions about them. take admits the sender, checks
 * the body, changes the books code by code and stores the outcome under a new id; tell finds it
 * again for state, receipt or document. The progress a client sees is played back from a list of
 * states, although the work is already done. A client asks for the state until the last one is
 * reached, then gets the receipt, and with the document id from it the list of codes. One mutex
 * covers the stored reports and the settings.
 */
#include "station_reports.h"

#include "sign_in_service.h"
#include "station_gate.h"

#include <QDate>
#include <QMutexLocker>
#include <QUuid>

#include <algorithm>

namespace
{
constexpr int mostCodes = 30'000;

const QStringList dropoutReasons = {
    "DEFECT",          "EXPIRY",       "QA_SAMPLES",    "PRODUCT_RECALL", "COMPLAINTS",
    "PRODUCT_TESTING", "DEMO_SAMPLES", "OTHER",         "DAMAGE_LOSS",    "DESTRUCTION",
    "LIQUIDATION",     "CONFISCATION", "OWN_USE_EXCISE"};

QString newId()
{
    return QUuid::createUuid().toString(QUuid::WithoutBraces);
}
} // namespace

StationReports::StationReports(PracticeServer &server, const SignInService &signIn,
                               OperatorBooks &books)
    : m_signIn(signIn)
    , m_books(books)
{
    // The handlers keep this, so the object has to live as long as the server may call them.
    server.handle("POST", "/api/v3/utilisation", [this](const PracticeRequest &request) {
        return take(Kind::Utilisation, request);
    });
    server.handle("POST", "/api/v3/dropout",
                  [this](const PracticeRequest &request) { return take(Kind::Dropout, request); });
    server.handle("GET", "/api/v3/report/info", [this](const PracticeRequest &request) {
        return tell(request, "reportId",
                    [&](Report &report) { return state(request.parameter("reportId"), report); });
    });
    // resultDocId carries the id that take returned as reportId: all three questions search the
    // same hash.
    server.handle("GET", "/api/v3/receipts/receipt", [this](const PracticeRequest &request) {
        return tell(request, "resultDocId", [](Report &report) { return receipt(report); });
    });
    server.handle("GET", "/api/v3/receipts/document", [this](const PracticeRequest &request) {
        return tell(request, "resultDocId",
                    [&](Report &report) { return document(request, report); });
    });
}

void StationReports::acceptUnsigned()
{
    const QMutexLocker lock(&m_mutex);
    m_unsignedPasses = true;
}

void StationReports::setStatesBeforeLast(const QStringList &states)
{
    const QMutexLocker lock(&m_mutex);
    m_statesBeforeLast = states;
}

PracticeReply StationReports::take(Kind kind, const PracticeRequest &request)
{
    const QMutexLocker lock(&m_mutex);
    PracticeReply refusal;
    const QString inn = admitToStation(
        m_signIn, request, m_unsignedPasses ? SignatureRule::IfAny : SignatureRule::Must, refusal);
    if (inn.isEmpty())
        return refusal;

    // A body that doesn't parse becomes a null Json and gets no refusal of its own; it is left to
    // the field checks below.
    const Json body = parseJson(request.body).value_or(Json());
    const Json &codes = memberOf(body, "sntins");
    if (textOf(body, "productGroup").isEmpty())
        return stationFieldRefusal("productGroup", "Не указана товарная группа");
    if (!codes.is_array() || codes.empty() || codes.size() > mostCodes ||
        !std::all_of(codes.begin(), codes.end(), [](const Json &code) { return code.is_string(); }))
        return stationFieldRefusal("sntins", "В отчете должно быть от 1 до 30000 кодов");
    // Only utilisation needs the date. A text in another format or an impossible day, such as
    // 2025-02-30, gives an invalid QDate and is refused.
    const QString produced = textOf(memberOf(body, "attributes"), "productionDate");
    if (kind == Kind::Utilisation && !QDate::fromString(produced, "yyyy-MM-dd").isValid())
        return stationFieldRefusal("productionDate", "Не указана дата производства");
    const QString reason = textOf(body, "dropoutReason");
    if (kind == Kind::Dropout && !dropoutReasons.contains(reason))
        return stationFieldRefusal("dropoutReason", "Неизвестная причина отбраковки");

    // The document id is made before the codes are processed, since process writes it into the
    // books with each change. The states are copied, so a later setStatesBeforeLast doesn't touch
    // this report.
    Report report{inn, newId(), m_statesBeforeLast, {}};
    qsizetype faults = 0;
    for (const Json &code : codes) {
        report.results << process(kind, textOf(code), inn, report.documentId, reason);
        faults += report.results.constLast().code != 0;
    }
    // The last state sums up the results: of 3 codes, 0 faults give SUCCESS, 3 give FAILED, 1 or 2
    // give PARTIALLY. Adding it here means that statesLeft is not empty, which state relies on.
    if (faults == 0)
        report.statesLeft << "SUCCESS";
    else if (faults == report.results.size())
        report.statesLeft << "FAILED";
    else
        report.statesLeft << "PARTIALLY";
    const QString id = newId();
    m_reports.insert(id, report);
    return {200, toBytes({{"omsId", stationId(inn)}, {"reportId", id}})};
}

// Checks one code and, if it passes, changes the books right away; the first test that fails
// decides the result. A fault doesn't undo what was done for other codes of the report. The unit
// is looked up anew for each entry, so a code listed twice passes once and then fails with 1.
StationReports::Result StationReports::process(Kind kind, const QString &code, const QString &inn,
                                               const QString &documentId, const QString &reason)
{
    const std::optional<MarkedUnit> unit = m_books.unit(code);
    // There is no unit to take the cis from, so the beginning of the sent text is reported in its
    // place.
    if (!unit)
        return {code.left(31), 2, "Not exists KM"};
    if (unit->ownerInn != inn)
        return {unit->cis, 9, "Participant is not the owner"};
    if (kind == Kind::Utilisation) {
        // Utilisation wants the text to equal the whole code. A dropout has no such test and takes
        // whatever text the books find the unit by.
        if (code != unit->wholeCode())
            return {unit->cis, 103, "Crypto check failed"};
        if (unit->status != "EMITTED")
            return {unit->cis, 1, "Code has already been utilised"};
        m_books.setStatus(code, "APPLIED", documentId, "UTILISATION");
        // Code 0 and "OK" come from the defaults of Result; take counts any other code as a fault.
        return {unit->cis};
    }
    // Any other status may be written off, so a unit can be dropped both before and after its
    // utilisation.
    if (unit->status == "WRITTEN_OFF")
        return {unit->cis, 1, "CIS has already been dropped_out"};
    m_books.setStatus(code, "WRITTEN_OFF", documentId, "DROPOUT");
    m_books.change(code, [&](MarkedUnit &changed) { changed.withdrawReason = reason; });
    return {unit->cis};
}

// Common frame of the three questions. The mutex stays locked while answer runs, because answer
// gets a reference into m_reports and may change the report, as state does.
PracticeReply StationReports::tell(const PracticeRequest &request, const QString &idName,
                                   const std::function<PracticeReply(Report &)> &answer)
{
    const QMutexLocker lock(&m_mutex);
    PracticeReply refusal;
    const QString inn = admitToStation(m_signIn, request, SignatureRule::None, refusal);
    if (inn.isEmpty())
        return refusal;
    const auto report = m_reports.find(request.parameter(idName));
    // Another participant's report gets the same refusal as an unknown id.
    if (report == m_reports.end() || report->inn != inn)
        return stationRefusal(400, "Отчет не найден");
    return answer(*report);
}

// Each question uses up one state until a single one is left. From PENDING, IN_PROGRESS, SUCCESS
// the first three answers are just these, and every further one is SUCCESS.
PracticeReply StationReports::state(const QString &id, Report &report)
{
    const QString state = report.statesLeft.size() > 1 ? report.statesLeft.takeFirst()
                                                       : report.statesLeft.constFirst();
    return {200,
            toBytes({{"omsId", stationId(report.inn)}, {"reportId", id}, {"reportStatus", state}})};
}

PracticeReply StationReports::receipt(const Report &report)
{
    // Readiness depends on the questions asked, not on time: the receipt is refused until state
    // has used up the earlier states. Without earlier states it is there at once.
    if (report.statesLeft.size() > 1)
        return stationRefusal(400, "Квитанция еще не сформирована");
    // The second docId is the one that document wants to see. The first is made up for each
    // receipt and stored nowhere.
    const Json operations =
        Json::array({Json{{"operationType", "SUZ_ACCEPTED"}, {"docId", newId()}},
                     Json{{"operationType", "RNMS_GIS_PROCESSED"}, {"docId", report.documentId}}});
    // One result for each different outcome.
    Json results = Json::array();
    QStringList told;
    // Outcomes are told apart by description: "OK", "Not exists KM", "OK" give two entries, in the
    // order of first appearance.
    for (const Result &result : report.results) {
        if (told.contains(result.description))
            continue;
        told << result.description;
        results.push_back({{"code", QString::number(result.code)},
                           {"description", result.description},
                           {"operations", operations}});
    }
    return {200, toBytes(Json{{"results", results}})};
}

PracticeReply StationReports::document(const PracticeRequest &request, const Report &report)
{
    // The report is already found by resultDocId; the client must also name the document id that
    // the receipt gave it.
    if (request.parameter("docId") != report.documentId)
        return stationRefusal(400, "Документ не найден");
    Json codes = Json::array();
    for (const Result &result : report.results)
        codes.push_back({{"cis", result.cis}, {"description", result.description}});
    // A document inside the document, as a text.
    const QByteArray content = toBytes(Json{{"cisList", codes}});
    return {200, toBytes({{"docId", report.documentId}, {"content", content.toStdString()}})};
}
