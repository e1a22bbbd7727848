#pragma once

#include "grid_model.h"

#include <vector>

// Files that list codes with the package of each. The rows are those of a code table with packages;
// there are none when the file can't be read or lists nothing of the kind.

/// A workbook: codes in the first column, packages in the second.
std::vector<GridModel::Row> packagesOfWorkbook(const QString &fileName);

/// What a data terminal has scanned: each SSCC with the codes of its package after it.
std::vector<GridModel::Row> packagesOfTerminal(const QString &fileName);
