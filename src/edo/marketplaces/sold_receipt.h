#pragma once

#include "turnover_document.h"

#include <QDate>
#include <QString>
#include <QVector>

#include <optional>

class CodeTable;
struct CodeFacts;

/// The codes of one cash receipt of a marketplace, which leave circulation with one document.
struct SoldReceipt {
    struct Sale {
        int row; ///< of the code table
        QString code;
        std::optional<qint64> price; ///< in kopecks; none when it can't be read
        qsizetype notes = 0;         ///< about the code, when it was decided that it has to go
    };

    QString number;
    QDate date; ///< invalid when it can't be read
    QString cashRegister;
    QVector<Sale> sales;
    QString productGroup = {}; ///< the operator's code; empty when he has told none

    /// Only then may it become a document.
    bool isReadable() const;
};

/// The receipts in the order in which they first appear. One with goods of several product groups
/// counts as several.
QVector<SoldReceipt> receiptsOf(const CodeTable &table);

/// Whether the buyer has brought the goods back, by the operation in the report.
bool isReturn(const CodeFacts &sale);

/// The withdrawal after a remote sale, of a readable receipt.
TurnoverDocument turnoverDocument(const SoldReceipt &receipt, const QString &inn);
