#pragma once

#include "grid_model.h"

struct ProductGroup;

/// Where the list of the participant's described goods lies that the catalogue gave last:
/// "Gtin_tires_7701234567.txt".
QString gtinListFile(const ProductGroup &group, const QString &inn);

/// Its rows, the titles first; none when there is no such file.
std::vector<GridModel::Row> readGtinList(const QString &fileName);
