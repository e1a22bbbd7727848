#pragma once

#include "code_table.h"
#include "string_grid.h"

/// The colours of a row of the code table, by its mark, status and extended status.
std::optional<StringGrid::RowColours> codeRowColours(const CodeTable &table, int row);

/// Gives the grid that shows the code table its font and colours.
void dressCodeTable(StringGrid &grid, const CodeTable &table);
