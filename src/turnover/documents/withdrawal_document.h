#pragma once

#include "document_summary.h"
#include "primary_document.h"

#include <QList>

/// Goods that leave circulation. The reason decides which of the values its documents tell.
struct Withdrawal {
    struct Product {
        QString code;
        qint64 price = 0; ///< in kopecks
    };

    QString inn;    ///< of the participant
    QString reason; ///< as withdrawal_reasons.h names it
    QDate date;
    PrimaryDocument document = {};
    QString buyerInn = {};
    QString countryCode = {}; ///< where the goods go
    QString importerId = {};  ///< the buyer's tax number there
    QString explanation = {}; ///< the id of a state contract, or the reason in free words
    QList<Product> products = {};
};

TurnoverDocument turnoverDocument(const Withdrawal &withdrawal);
DocumentSummary summary(const Withdrawal &withdrawal);
/// The file for the operator's upload page; some reasons have none (WithdrawalReason::hasFile).
QByteArray uploadFile(const Withdrawal &withdrawal);

/// Takes a withdrawal by GTIN back.
TurnoverDocument gtinWithdrawalCancellation(const QString &inn, const QString &documentId);
