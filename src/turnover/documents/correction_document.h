#pragma once

#include "document_summary.h"

#include <QDate>
#include <QString>
#include <QStringList>

#include <optional>

/// The same changes to what the operator knows of each of the codes. What has no value stays.
struct Correction {
    struct Permit {
        QString kind; ///< "Сертификат соответствия"
        QString number;
        QString date; ///< "04.03.2025"
    };

    QString participantInn;
    QStringList codes;
    std::optional<QString> customsCode = {};
    std::optional<QDate> productionDate = {};
    std::optional<QDate> expirationDate = {};
    QString vsd = {};
    std::optional<int> emissionType = {}; ///< 1 produced in Russia, 2 imported
    QList<Permit> permits = {};
    bool replacesPermits = false; ///< those of the codes; otherwise they are added

    bool changesSomething() const;
};

TurnoverDocument turnoverDocument(const Correction &correction);
DocumentSummary summary(const Correction &correction);
