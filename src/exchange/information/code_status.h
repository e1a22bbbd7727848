#pragma once

#include <QString>

class CodeTable;
class OperatorExchange;

/// The outcome of a question about the codes of some rows.
struct RangeStatus {
    static constexpr int EmptyAnswer = 998;
    static constexpr int NoResults = 999;

    bool isFilled = false; ///< what the service knows is in the table
    int code = 0;          ///< of the answer, or one of the above; 0 when nothing came back
    QString message;       ///< the service's own words about a refusal; may be empty
};

/// Asks everything about the codes from the first row to the last, 1000 at most, and writes it into
/// the columns from the status on.
RangeStatus InfoRangeCISTrueApi(OperatorExchange &exchange, CodeTable &table, int firstRow,
                                int lastRow);
