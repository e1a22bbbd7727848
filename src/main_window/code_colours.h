#pragma once

#include "string_grid.h"

/// The colours of a row of the code table, by its status and extended status.
std::optional<StringGrid::RowColours> codeRowColours(const GridModel::Row &row);

/// Gives a grid that shows the code table its font and colours.
void dressCodeTable(StringGrid &grid);
