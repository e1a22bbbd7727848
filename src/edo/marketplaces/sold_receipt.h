#pragma once

#include "turnover_document.h"

#include <QDate>
#include <QString>
#include <QVector>

class CodeTable;

/// The codes of one cash receipt of a marketplace, which leave circulation with one document.
struct SoldReceipt {
    struct Sale {
        int row; ///< of the code table
        QString code;
        qint64 price; ///< in kopecks
    };

    QString number;
    QDate date;
    QString cashRegister;
    QVector<Sale> sales;
};

/// The receipts in the order in which they first appear. One with goods of several product groups
/// counts as several.
QVector<SoldReceipt> receiptsOf(const CodeTable &table);

/// The withdrawal after a remote sale.
TurnoverDocument turnoverDocument(const SoldReceipt &receipt, const QString &inn);
