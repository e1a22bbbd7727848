#include "reported_packages.h"

#include "code_information.h"
#include "document_submission.h"
#include "known_codes.h"
#include "lost_documents.h"
#include "operator_exchange.h"
#include "sending_notes.h"
#include "service_failure.h"
#include "sscc.h"

#include <QHash>
#include <QSet>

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

struct Fate {
    /// Where packages in such a document belong; none when it never arrived.
    QStringList SentPackages::*list = nullptr;
    QString reason = {};
};

Fate fateOf(const Json &document)
{
    const QString status = textOf(document, "status");
    switch (decisionOn(status)) {
    case Decision::Open:
        return {&SentPackages::underway};
    case Decision::Accepted:
        return {&SentPackages::accepted};
    case Decision::Refused:
        return {&SentPackages::refused};
    case Decision::Unknown:
        break;
    }
    return {&SentPackages::unclear, "Неизвестный статус документа: " + status};
}

Fate fateOf(OperatorExchange &exchange, const SendingNotes::Note &note)
{
    const HttpReply reply =
        GetDocForIdTrueApi(exchange, note.document, DocumentSort::Document, WithContent::No);
    constexpr int notFound = 404;
    if (reply.code == notFound)
        return {mayStillArrive(note.time) ? &SentPackages::underway : nullptr};
    const Json answer = readAnswer(reply);
    const Json &document = firstObject(answer);
    if (reply.code != 200 || textOf(document, "status").isEmpty())
        return {&SentPackages::unclear, failureText(Service::Monitoring, reply)};
    return fateOf(document);
}

/// Of a document whose number nobody here knows. What is in one he tells only later, so that any
/// that he is at may be it.
Fate fateOfUnknown(OperatorExchange &exchange, const SendingNotes &notes, const QDateTime &sent)
{
    Fate found;
    for (const TurnoverDocument::Type type :
         {TurnoverDocument::AGGREGATION_DOCUMENT, TurnoverDocument::SETS_AGGREGATION}) {
        const UnknownDocuments unknown = unknownDocuments(exchange, notes, typeCode(type), sent);
        if (!unknown.failure.isEmpty())
            return {&SentPackages::unclear, unknown.failure};
        for (const Json &document : unknown.documents) {
            const Fate fate = fateOf(document);
            if (fate.list == &SentPackages::underway)
                return {&SentPackages::inDoubt};
            if (fate.list == &SentPackages::unclear ||
                (fate.list == &SentPackages::accepted && !found.list))
                found = fate;
        }
    }
    return found;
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

SentPackages findSent(OperatorExchange &exchange, const SendingNotes &notes,
                      const QStringList &packages, const std::function<bool(int asked)> &goesOn)
{
    const Fate unasked{&SentPackages::unclear, "Проверка прервана"};
    SentPackages sent;
    QHash<QString, Fate> documents; // a document may tell of many packages
    QHash<QDate, Fate> unknown;     // and so does a day's list
    for (const QString &package : packages) {
        const std::optional<SendingNotes::Note> note = notes.find(withoutSsccPrefix(package));
        if (!note || note->refused)
            continue;
        Fate fate;
        if (!note->document.isEmpty()) {
            if (!documents.contains(note->document))
                documents.insert(note->document,
                                 goesOn(int(documents.size())) ? fateOf(exchange, *note) : unasked);
            fate = documents.value(note->document);
        } else if (mayStillArrive(note->time)) {
            fate.list = &SentPackages::inDoubt;
        } else {
            const QDate day = note->time.toUTC().date();
            if (!unknown.contains(day))
                unknown.insert(day, goesOn(int(documents.size()))
                                        ? fateOfUnknown(exchange, notes, note->time)
                                        : unasked);
            fate = unknown.value(day);
        }
        if (fate.list)
            sent.*fate.list << package;
        if (!fate.reason.isEmpty() && !sent.reasons.contains(fate.reason))
            sent.reasons << fate.reason;
    }
    return sent;
}
