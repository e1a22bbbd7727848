#pragma once

#include "document_summary.h"
#include "package.h"

/// Goods that have been put into new packages.
struct Aggregation {
    QString participantInn;
    bool isOfSets = false;
    QList<Package> packages;
};
TurnoverDocument turnoverDocument(const Aggregation &aggregation);
DocumentSummary summary(const Aggregation &aggregation);
/// The same for upload by hand; so with the others.
QByteArray uploadFile(const Aggregation &aggregation);

/// Codes that came into a package, or were taken out of it.
struct Reaggregation {
    enum class Operation { Adding, Removing };

    QString participantInn;
    Operation operation = Operation::Adding;
    QString package;
    QStringList codes;
};
TurnoverDocument turnoverDocument(const Reaggregation &change);
DocumentSummary summary(const Reaggregation &change);
QByteArray uploadFile(const Reaggregation &change);

/// Packages that have been broken up.
struct Disaggregation {
    QString participantInn;
    QStringList packages;
};
TurnoverDocument turnoverDocument(const Disaggregation &disaggregation);
DocumentSummary summary(const Disaggregation &disaggregation);
QByteArray uploadFile(const Disaggregation &disaggregation);
