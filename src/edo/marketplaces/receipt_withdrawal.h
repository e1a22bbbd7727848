#pragma once

#include <QStringList>

#include <functional>

class CodeTable;
class OperatorExchange;

/// Withdraws the sales in the code table from circulation, receipt by receipt.
struct ReceiptWithdrawal {
    QStringList protocol = {};
    /// Why the run ended before the last receipt, for the user.
    QString stopped = {};
    /// Nobody knows whether the last document has arrived: the codes have to be checked before
    /// anything more is sent.
    bool isUncertain = false;
};

/// What became of each receipt also goes into the table. `reported` is the file of earlier runs,
/// `goesOn` is told how many receipts are done of how many and ends the run with false.
ReceiptWithdrawal withdrawReceipts(OperatorExchange &exchange, CodeTable &table,
                                   const QString &reported,
                                   const std::function<bool(int done, int total)> &goesOn);
