#pragma once

#include "code_layout.h"
#include "invoice_shipment.h"

struct MarketplaceSheet;

/// The goods that a marketplace has accepted, as the code table shows them (TableContent::Act). An
/// invoice for them follows.
struct AcceptedGoods {
    AcceptanceAct act; ///< its date is invalid when it can't be read
    std::vector<GridModel::Row> rows;
    int unmarked = 0; ///< goods without marking, which are left out
    /// The numbers of lines with goods, but neither a code nor a box.
    QList<int> withoutCode = {};
};

AcceptedGoods acceptedGoods(const MarketplaceSheet &sheet, const QList<QStringList> &rows);
