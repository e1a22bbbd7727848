#pragma once

#include "package.h"

class OperatorExchange;

/// What the operator has of packages that are about to be reported.
struct ReportedPackages {
    QStringList formed = {}; ///< with the same contents
    QStringList others = {}; ///< with other contents: their codes have been used before
    QString failure = {};    ///< why nobody knows, for the user
};
ReportedPackages findReported(OperatorExchange &exchange, const QList<Package> &packages);

/// Whether the operator has still to decide on a document. So it is, too, while he doesn't answer.
bool isUndecided(OperatorExchange &exchange, const QString &documentId);
