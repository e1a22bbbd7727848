#pragma once

#include "receipt_withdrawal.h"

#include <QMap>
#include <QSet>

class NotedReturns;
class ReportedSales;

/// Pieces that have left circulation with a sale before the buyer brought them back. As long as
/// nobody returns them to circulation, their next sale can't be reported.
struct ReturnedGoods {
    QSet<QString> codes = {};
    /// The codes by what there is to tell of them; some have a remark behind them.
    QMap<QString, QStringList> told = {};
    QString failure = {}; ///< why nobody knows, for the user
};

/// Of a checked report whose statuses are known.
ReturnedGoods findReturned(OperatorExchange &exchange, const CodeTable &table,
                           const ReportedSales &sales, const NotedReturns &returns,
                           const WithdrawalProgress &goesOn);
