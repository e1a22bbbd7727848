#pragma once

#include "package.h"

#include <functional>

class OperatorExchange;
class SendingNotes;

/// What the operator has of packages that are about to be reported.
struct ReportedPackages {
    QStringList formed = {}; ///< with the same contents
    QStringList others = {}; ///< with other contents: their codes have been used before
    QString failure = {};    ///< why nobody knows, for the user
};
ReportedPackages findReported(OperatorExchange &exchange, const QList<Package> &packages);

/// The packages of these that may be in documents that were sent earlier, by what was noted then.
/// Each document is asked about by itself: `goesOn` is told how many have been, and ends the
/// questions with false.
struct SentPackages {
    QStringList underway = {}; ///< the operator has still to decide on them
    QStringList inDoubt = {};  ///< the answer was lost, and their document may still turn up
    QStringList accepted = {}; ///< formed by now, unless they have been broken up since
    QStringList refused = {};
    QStringList unclear = {}; ///< nobody can say
    QStringList reasons = {}; ///< why not, for the user
};
SentPackages findSent(OperatorExchange &exchange, const SendingNotes &notes,
                      const QStringList &packages, const std::function<bool(int asked)> &goesOn);
