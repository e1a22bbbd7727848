#pragma once

#include "code_layout.h"

#include <QString>

class OperatorExchange;

/// The codes that the participant's own cash registers have withdrawn.
struct SoldCodes {
    std::vector<GridModel::Row> rows; ///< as the table has them; the newest receipt first
    QString message;                  ///< why there is no answer, for the user; "" when there is
    QString remark = {};              ///< which codes are missing, if any
};
SoldCodes askSoldCodes(OperatorExchange &exchange);
