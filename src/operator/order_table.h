#pragma once

#include "grid_model.h"

/// The order that is being prepared (`sgNew`): one row for each GTIN, filled by hand or from a
/// file. No rows, and the table is not shown.
class OrderTable : public GridModel
{
    Q_OBJECT

public:
    explicit OrderTable(QObject *parent = nullptr);

    /// 0 for the empty table, which as a grid still has one empty row.
    int orderedRows() const;
};
