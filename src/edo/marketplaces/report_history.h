#pragma once

#include <QStringList>

class CodeTable;

/// Leaves one row for each piece in a report of sales: what happened to it last. Returns are noted
/// in `reported`, the file of earlier sales, so that an older report can't sell the piece once
/// more. Returns why the check has to stop, for the user; the table is as it was then.
QString checkHistory(CodeTable &table, const QString &reported, const QString &inn,
                     QStringList &protocol);
