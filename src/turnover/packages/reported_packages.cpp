#include "reported_packages.h"

#include "code_information.h"
#include "document_submission.h"
#include "known_codes.h"
#include "operator_exchange.h"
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

bool isUndecided(OperatorExchange &exchange, const QString &documentId)
{
    const HttpReply reply =
        GetDocForIdTrueApi(exchange, documentId, DocumentSort::Document, WithContent::No);
    const Json answer = readAnswer(reply);
    const QString status = textOf(firstObject(answer), "status");
    return reply.code != 200 || status.isEmpty() || status == "IN_PROGRESS" ||
           status.startsWith("WAIT_");
}
