#pragma once

#include <QString>

class CodeTable;
class OperatorExchange;
class QWidget;
class StringGrid;

/// Asks the service about all codes of the table, which the grid shows, and fills the columns from
/// the status on. Messages tell what goes wrong.
///
/// True when the service has answered for every code. Otherwise nobody may conclude anything from
/// a missing status.
bool checkCodeStatus(QWidget *window, StringGrid &sgKod, OperatorExchange &exchange);

/// The outcome of one request about a range of rows.
struct RangeStatus {
    static constexpr int EmptyAnswer = 998;
    static constexpr int NoResults = 999;

    bool isFilled = false; ///< the statuses are in the table
    int code = 0;          ///< of the answer, or one of the above; 0 when nothing came back
    QString message;       ///< the service's own words about a refusal; may be empty
};

/// Asks about the rows from the first to the last, 1000 at most, and writes what is learned into
/// them.
RangeStatus InfoRangeCISTrueApi(OperatorExchange &exchange, CodeTable &table, int firstRow,
                                int lastRow);
