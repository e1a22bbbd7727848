/*
 * Renumbers a whole table within one edit.
 */
#pragma once

#include "grid_model.h"

/// Numbers the rows in column 0, from 1.
inline void numberRows(GridModel &table)
{
    table.editRows([](std::vector<GridModel::Row> &rows) {
        int number = 0;
        for (GridModel::Row &row : rows) {
            // A row without cells has no front() to write to.
            if (row.isEmpty())
                row.resize(1);
            row.front() = QString::number(++number);
        }
    });
}
