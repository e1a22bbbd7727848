#pragma once

#include "xlsx.h"

namespace Xlsx
{
struct Cell {
    qsizetype sheet;
    qsizetype row;
    qsizetype column;
};

/// The same as read(). It also notes the cells with numbers of more than the 15 digits that
/// spreadsheets keep: what follows these may be anything.
std::optional<QList<Sheet>> read(const QString &fileName, QList<Cell> &longNumbers);
} // namespace Xlsx
