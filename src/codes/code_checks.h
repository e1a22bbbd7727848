#pragma once

#include "grid_model.h"

#include <vector>

// Checks of the code table. What is wrong is also written into the row itself, where its colour
// comes from. Lists of rows name the numbers that the user sees, each followed by ", ".

/// Marks identifiers with a character that no GS1 symbol can hold, a Cyrillic letter for instance.
QString CheckKodSymbols(GridModel &table);

/// Marks check parts that are missing or have lost their separators.
QString CheckCryptoTail(GridModel &table);

/// Marks codes that would give a label no scanner accepts. Returns what to tell the user, or an
/// empty text when all may be printed.
QString checkForPrint(GridModel &table);

/// Whether the check part is that of a whole code: 54 or 98 characters with both separators.
bool isWholeCheckPart(QStringView checkPart);

struct RepeatedRow {
    int row;   ///< repeats
    int first; ///< the topmost row with the same text
};

/// The rows whose text in the column stands in a row above too, from top to bottom.
std::vector<RepeatedRow> repeatedRows(const GridModel &table, int column);
