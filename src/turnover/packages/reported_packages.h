#pragma once

#include "package.h"

class OperatorExchange;
class SendingNotes;

/// What the operator has of packages that are about to be reported.
struct ReportedPackages {
    QStringList formed = {}; ///< with the same contents
    QStringList others = {}; ///< with other contents: their codes have been used before
    QString failure = {};    ///< why nobody knows, for the user
};
ReportedPackages findReported(OperatorExchange &exchange, const QList<Package> &packages);

/// The packages of these that the operator has still to decide on, by what was noted when they were
/// sent. So it is, too, while he doesn't answer.
struct UndecidedPackages {
    QStringList underway = {};
    QStringList inDoubt = {}; ///< the answer was lost, and their document may still turn up
};
UndecidedPackages findUndecided(OperatorExchange &exchange, const SendingNotes &notes,
                                const QStringList &packages);
