#include "reported_packages.h"

#include "code_information.h"
#include "document_submission.h"
#include "known_codes.h"
#include "lost_documents.h"
#include "operator_exchange.h"
#include "sending_notes.h"
#include "service_failure.h"
#include "sscc.h"

#include <QSet>

#include <algorithm>

namespace
{
constexpr qsizetype mostAsked = 1000;

QSet<QString> contentsOf(const QStringList &codes)
{
    QSet<QString> contents;
    for (const QString &code : codes)
        contents << withoutSsccPrefix(code);
    return contents;
}

bool isUndecided(const QString &status)
{
    return status.isEmpty() || status == "IN_PROGRESS" || status.startsWith("WAIT_");
}

bool isUndecided(OperatorExchange &exchange, const QString &documentId)
{
    const HttpReply reply =
        GetDocForIdTrueApi(exchange, documentId, DocumentSort::Document, WithContent::No);
    const Json answer = readAnswer(reply);
    return reply.code != 200 || isUndecided(textOf(firstObject(answer), "status"));
}

/// Whether the operator has got a document then whose number nobody here knows, and is at it. What
/// is in it he tells only later.
bool hasUndecidedUnknown(OperatorExchange &exchange, const SendingNotes &notes,
                         const QDateTime &sent)
{
    for (const TurnoverDocument::Type type :
         {TurnoverDocument::AGGREGATION_DOCUMENT, TurnoverDocument::SETS_AGGREGATION}) {
        const UnknownDocuments unknown = unknownDocuments(exchange, notes, typeCode(type), sent);
        if (!unknown.failure.isEmpty() ||
            std::any_of(
                unknown.documents.begin(), unknown.documents.end(),
                [](const Json &document) { return isUndecided(textOf(document, "status")); }))
            return true;
    }
    return false;
}
} // namespace

ReportedPackages findReported(OperatorExchange &exchange, const QList<Package> &packages)
{
    QStringList codes;
    for (const Package &package : packages)
        codes << withoutSsccPrefix(package.code);
    const AskedCodes asked(codes);

    ReportedPackages reported;
    for (qsizetype first = 0; first < packages.size(); first += mostAsked) {
        QStringList batch;
        for (const Package &package : packages.mid(first, mostAsked))
            batch << package.code;
        const HttpReply reply = GetInfoCIS(exchange, batch);
        constexpr int noneFound = 404;
        if (reply.code != 200 && reply.code != noneFound)
            return {.failure = failureText(Service::Monitoring, reply)};
        for (KnownCode &known : readKnownCodes(readAnswer(reply))) {
            if (known.contents.isEmpty())
                continue; // never formed, or broken up since
            known.identifier = withoutSsccPrefix(known.identifier);
            known.requested = withoutSsccPrefix(known.requested);
            const std::optional<int> place = asked.find(known);
            if (!place)
                continue;
            const Package &package = packages.at(*place);
            const bool isSame = contentsOf(known.contents) == contentsOf(package.contents);
            (isSame ? reported.formed : reported.others) << package.code;
        }
    }
    return reported;
}

UndecidedPackages findUndecided(OperatorExchange &exchange, const SendingNotes &notes,
                                const QStringList &packages)
{
    UndecidedPackages undecided;
    QHash<QString, bool> documents; // a document may tell of many packages
    std::optional<bool> hasUnknown;
    for (const QString &package : packages) {
        const std::optional<SendingNotes::Note> note = notes.find(withoutSsccPrefix(package));
        if (!note || note->refused)
            continue;
        if (note->document.isEmpty()) {
            if (!mayStillArrive(note->time) && !hasUnknown)
                hasUnknown = hasUndecidedUnknown(exchange, notes, note->time);
            if (mayStillArrive(note->time) || *hasUnknown)
                undecided.inDoubt << package;
            continue;
        }
        auto known = documents.constFind(note->document);
        if (known == documents.constEnd())
            known = documents.insert(note->document, isUndecided(exchange, note->document));
        if (*known)
            undecided.underway << package;
    }
    return undecided;
}
