/*
 * Decides which rows of a code table can go into a report, and writes the outcome back into it.
 * Two separate tests are used: markUnreportable() looks at how a code is built, while
 * reportable(), unreportableRows() and removeUnreportable() go by the status column alone. That
 * column has to be filled before those three are asked.
 */
#include "report_codes.h"

#include "code_checks.h"
#include "code_statuses.h"
#include "code_table.h"
#include "marking_code.h"
#include "utilisation_reports.h"

#include <QHash>

#include <algorithm>

namespace
{
constexpr int checkPartLength = 54;

// An identifier is "01", 14 characters of GTIN at positions 2 to 15, then "21" at 16 and the
// serial number. The check part matters only when whole codes are wanted; its "91" is looked for
// from position 1, after one leading character.
bool isReportable(const QString &identifier, const QString &checkPart, bool wholeCodes)
{
    if (identifier.size() != IdentifierLength || !identifier.startsWith("01") ||
        identifier.mid(16, 2) != "21")
        return false;
    return !wholeCodes || (checkPart.size() == checkPartLength && isWholeCheckPart(checkPart) &&
                           checkPart.mid(1, 2) == "91");
}
} // namespace

int markUnreportable(CodeTable &table, bool wholeCodes)
{
    // Rows are gathered first, so a table without faulty codes is left untouched and gets no
    // status column.
    QList<int> unreportable;
    const int checkParts = table.column(&CodeFacts::checkPart);
    for (int row = 0; row < table.rows(); ++row) {
        if (!isReportable(table.text(row, CodeTable::Identifier), table.text(row, checkParts),
                          wholeCodes))
            unreportable << row;
    }
    if (unreportable.isEmpty())
        return 0;
    const GridModel::OneChange change(table);
    const int status = table.needColumn(&CodeFacts::status);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (const int row : std::as_const(unreportable))
            GridModel::put(rows[std::size_t(row)], status, CodeStatus::Error);
    });
    return int(unreportable.size());
}

QStringList wholeCodes(const CodeTable &table)
{
    QStringList codes;
    codes.reserve(table.rows());
    const int checkParts = table.column(&CodeFacts::checkPart);
    // One entry for each row in the table's order, so an index in the list is also the row's
    // number.
    for (int row = 0; row < table.rows(); ++row)
        codes << table.text(row, CodeTable::Identifier) + table.text(row, checkParts);
    return codes;
}

// Counts the rows by status and compares the counts with the size of the table. Of 10 rows, 7
// Emitted and 3 Applied give Some; 7 Applied and 3 Introduced give None, as neither fills the
// table. An empty table gives All, because 0 equals 0 in the first comparison.
Reportable reportable(const CodeTable &table)
{
    QHash<QString, int> rowsWith;
    const int status = table.column(&CodeFacts::status);
    for (int row = 0; row < table.rows(); ++row)
        ++rowsWith[table.text(row, status)];
    if (rowsWith.value(CodeStatus::Emitted) == table.rows())
        return Reportable::All;
    if (rowsWith.value(CodeStatus::Applied) == table.rows())
        return Reportable::AllApplied;
    if (rowsWith.value(CodeStatus::Introduced) == table.rows())
        return Reportable::AllIntroduced;
    return rowsWith.contains(CodeStatus::Emitted) ? Reportable::Some : Reportable::None;
}

// Counts just the rows that removeUnreportable() would take out, so the user can be told
// beforehand.
int unreportableRows(const CodeTable &table)
{
    const int status = table.column(&CodeFacts::status);
    int count = 0;
    for (int row = 0; row < table.rows(); ++row)
        count += table.text(row, status) != CodeStatus::Emitted;
    return count;
}

void removeUnreportable(CodeTable &table)
{
    const GridModel::OneChange change(table);
    const int status = table.column(&CodeFacts::status);
    table.editRows([status](std::vector<GridModel::Row> &rows) {
        std::erase_if(rows, [status](const GridModel::Row &row) {
            return row.value(status) != CodeStatus::Emitted;
        });
    });
    // The rows that stay still carry their old numbers, with gaps where others were removed.
    table.numberRows();
}

void showResults(CodeTable &table, const std::vector<CodeResult> &results)
{
    const GridModel::OneChange change(table);
    const int outcome = table.needColumn(&CodeFacts::extendedStatus);
    table.setTitle(outcome, ProcessingTitle);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        // An index by identifier spares a search through all rows for each result. The pointers
        // hold because no row is added or removed while they are in use.
        QHash<QString, GridModel::Row *> rowOf;
        for (GridModel::Row &row : rows) {
            // A new entry starts as null, so the first row with an identifier is kept and a later
            // duplicate gets no result.
            GridModel::Row *&first = rowOf[row.value(CodeTable::Identifier)];
            if (!first)
                first = &row;
        }
        for (const CodeResult &result : results) {
            GridModel::Row *row = rowOf.value(result.identifier);
            if (!row)
                continue;
            // If an identifier has several results, the last one stays.
            GridModel::put(*row, outcome, result.description);
        }
    });
}
