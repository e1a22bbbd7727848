#pragma once

#include "sold_receipt.h"

#include <QList>
#include <QStringList>

#include <functional>

class CodeTable;
class OperatorExchange;

/// What becomes of the sales in the code table, receipt by receipt.
struct ReceiptWithdrawal {
    struct Sent {
        QString document; ///< its id
        QString receipt;
        int row; ///< of the receipt's first code
    };

    QVector<SoldReceipt> toSend = {}; ///< what the operator has no document with yet
    /// Sales in documents whose status nobody here knows: the user decides whether they go again.
    QVector<SoldReceipt> unclear = {};
    QStringList protocol = {};
    /// Why the run ended before the last receipt, for the user.
    QString stopped = {};
    /// Nobody knows whether the last document has arrived: the codes have to be checked before
    /// anything more is sent.
    bool isUncertain = false;

    QList<Sent> sent = {}; ///< documents that the operator has created, and may still refuse
    int processed = 0;     ///< of those
    int refused = 0;       ///< of those
    int notCreated = 0;    ///< refused at once
    int earlier = 0;       ///< receipts that an earlier document tells
    int left = 0;          ///< receipts that were not sent and need another look

    /// "Отправлено документов: 3. Обработано: 2. Отклонено: 1."
    QString summary() const;
};

/// Told how many are done of how many; ends the run with false.
using WithdrawalProgress = std::function<bool(int done, int total)>;

/// Finds out what has still to be withdrawn. `reported` is the file of earlier runs: no sale goes
/// out again while the operator has a document with it. What there is to tell of the others also
/// goes into the table.
ReceiptWithdrawal planWithdrawal(OperatorExchange &exchange, CodeTable &table,
                                 const QString &reported, const WithdrawalProgress &goesOn);

/// Withdraws what was planned; what became of it goes into the table too.
void withdrawReceipts(OperatorExchange &exchange, CodeTable &table, const QString &reported,
                      ReceiptWithdrawal &run, const WithdrawalProgress &goesOn);

/// Waits for what the operator makes of the documents that were sent. Those that he hasn't
/// processed after a minute, or when the progress ends it, count as neither processed nor refused.
void awaitProcessing(OperatorExchange &exchange, CodeTable &table, ReceiptWithdrawal &run,
                     const WithdrawalProgress &goesOn);
