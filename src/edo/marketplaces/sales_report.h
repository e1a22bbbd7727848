#pragma once

#include "code_layout.h"

/// The sales in a sheet of a marketplace's report, as the code table shows them
/// (TableContent::Sales). What the columns hold is told by how many there are and by what stands in
/// them, since the marketplaces title them differently every few months.
std::vector<GridModel::Row> salesOf(TableSource marketplace, const QList<QStringList> &sheet);
