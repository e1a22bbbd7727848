/*
 * Finds out what became of documents whose answer was lost. unknownDocuments asks the operator's
 * list for one type around the day of sending and keeps those whose number the notes don't know.
 * decisionOn turns a status word into what it means for the codes, and mayStillArrive tells
 * whether a document may yet turn up after it was sent.
 */
#include "lost_documents.h"

#include "dates.h"
#include "document_list.h"
#include "operator_exchange.h"
#include "sending_notes.h"
#include "service_failure.h"

#include <QHash>

#include <algorithm>
#include <cstdlib>

Decision decisionOn(const QString &status)
{
    static const QHash<QString, Decision> decisions = {
        {"IN_PROGRESS", Decision::Open},       {"CHECKED_OK", Decision::Accepted},
        {"SUCCESS", Decision::Accepted},       {"ACCEPTED", Decision::Accepted},
        {"CHECKED_NOT_OK", Decision::Refused}, {"PARSE_ERROR", Decision::Refused},
        {"FAILED", Decision::Refused},         {"PROCESSING_ERROR", Decision::Refused},
        {"CANCELLED", Decision::Refused},      {"PARTIALLY", Decision::Refused},
    };
    // This counts only for a word that has no entry in the table, so an entry there wins over the
    // prefix.
    const Decision other = status.startsWith("WAIT_") ? Decision::Open : Decision::Unknown;
    return decisions.value(status, other);
}

bool mayStillArrive(const QDateTime &sent)
{
    // The distance counts in both directions: 299 seconds before or after now still pass, 300
    // don't.
    constexpr int arrivalSeconds = 5 * 60;
    // The clock may have been put back a little since.
    return sent.isValid() && std::abs(sent.secsTo(now())) < arrivalSeconds;
}

UnknownDocuments unknownDocuments(OperatorExchange &exchange, const SendingNotes &notes,
                                  const QString &type, const QDateTime &sent,
                                  const QString &productGroup)
{
    // The service counts its days by another clock, and this one may have been ahead.
    const QDate day = std::min(sent, now()).toUTC().date();
    // One day is added on both sides, so a sending on 10 March UTC is looked for from the 9th to
    // the 11th.
    const HttpReply reply =
        askDocuments(exchange, {.title = {}, .type = type, .productGroup = productGroup},
                     {day.addDays(-1), day.addDays(1)});
    const Json answer = readAnswer(reply);
    const Json &results = memberOf(answer, "results");
    UnknownDocuments unknown{.isWhole = !leavesOutDocuments(answer)};
    // An empty list alone doesn't prove that nothing arrived; the caller has to look at the
    // failure first.
    if (reply.code != 200 || !results.is_array())
        unknown.failure = failureText(Service::Monitoring, reply);
    for (const Json &document : results) {
        if (textOf(document, "type") == type && !notes.knows(textOf(document, "number")))
            unknown.documents << document;
    }
    return unknown;
}
