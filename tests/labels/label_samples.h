#pragma once

#include "grid_model.h"

/// Whole codes as the operator issues them, each with a number of its own.
inline GridModel::Row labelRow(int number)
{
    const QString serial = QString::number(number).rightJustified(5, u'0');
    return {QString::number(number), "0104601234567893215Ab/%=&?" + serial,
            "\x1D"
            "91EE10\x1D"
            "92" +
                QString("Zk4+/8=").repeated(7).first(44)};
}

inline std::vector<GridModel::Row> labelRows(int count)
{
    std::vector<GridModel::Row> rows;
    for (int number = 1; number <= count; ++number)
        rows.push_back(labelRow(number));
    return rows;
}
