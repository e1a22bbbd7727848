#pragma once

#include "grid_model.h"

#include <vector>

/// A file that lists codes with the package of each.
struct PackageImport {
    /// Those of a code table with packages. None when the file can't be read or lists nothing of
    /// the kind.
    std::vector<GridModel::Row> rows = {};
    QString fault = {}; ///< why its codes can't be right, for the user
    QString doubt = {}; ///< why they may be wrong
};

/// A workbook: codes in the first column, packages in the second.
PackageImport packagesOfWorkbook(const QString &fileName);

/// What a data terminal has scanned: each SSCC with the codes of its package after it.
PackageImport packagesOfTerminal(const QString &fileName);
