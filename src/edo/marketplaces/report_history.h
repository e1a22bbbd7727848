#pragma once

#include <QStringList>

class CodeTable;
class NotedReturns;
class ReportedSales;

/// Leaves one row for each piece in a report of sales: what happened to it last. Returns are noted,
/// so that an older report can't sell the piece once more. Returns why the check has to stop, for
/// the user; the table is as it was then.
QString checkHistory(CodeTable &table, const ReportedSales &sales, NotedReturns &returns,
                     QStringList &protocol);
