#pragma once

#include "code_table.h"

#include <vector>

// Checks of the code table. What is wrong is also written into the row itself, where its colour
// comes from. Lists of rows name the numbers that the user sees, each followed by ", ".

/// Whether a GS1 symbol can hold the identifier. A Cyrillic letter that looks like a Latin one is
/// the usual reason why not.
bool fitsSymbol(QStringView identifier);

/// Marks identifiers that no GS1 symbol can hold.
QString CheckKodSymbols(CodeTable &table);

/// Marks check parts that are missing or have lost their separators.
QString CheckCryptoTail(CodeTable &table);

/// Marks codes of these rows that would give a label no scanner accepts. Returns what to tell the
/// user, or an empty text when all may be printed.
QString checkForPrint(CodeTable &table, CodeTable::RowRange range);
inline QString checkForPrint(CodeTable &table)
{
    return checkForPrint(table, {0, table.rows() - 1});
}

/// Whether the check part is that of a whole code: 54 or 98 characters with both separators.
bool isWholeCheckPart(QStringView checkPart);

struct RepeatedRow {
    int row;   ///< repeats
    int first; ///< the topmost row with the same text
};

/// The rows whose text in the column stands in a row above too, from top to bottom.
std::vector<RepeatedRow> repeatedRows(const GridModel &table, int column);

/// Whether the table tells prices, in a report's own column or in one of the user's.
bool hasPrices(const CodeTable &table);

/// What is wrong with the codes, for the status bar; empty when nothing is.
QString faultSummary(const GridModel &table);

/// The first row from this one on with the text in one of its cells, the number left out; -1 when
/// there is none.
int findRow(const GridModel &table, const QString &text, int fromRow);

/// The first row of a code or package that was scanned whole, however its separators and brackets
/// are written; -1 when the text is none or it isn't there.
int findScannedCode(const GridModel &table, const QString &scanned);
