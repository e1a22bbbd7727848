#include "report_codes.h"

#include "code_checks.h"
#include "code_table.h"
#include "marking_code.h"
#include "utilisation_reports.h"

#include <QHash>

#include <algorithm>

namespace
{
constexpr int checkPartLength = 54;

const QString Emitted = "ЭМИТИРОВАН";

bool isReportable(const GridModel::Row &row, bool wholeCodes)
{
    const QString identifier = row.value(CodeTable::Identifier);
    if (identifier.size() != IdentifierLength || !identifier.startsWith("01") ||
        identifier.mid(16, 2) != "21")
        return false;
    const QString checkPart = row.value(CodeTable::CheckPart);
    return !wholeCodes || (checkPart.size() == checkPartLength && isWholeCheckPart(checkPart) &&
                           checkPart.mid(1, 2) == "91");
}

void widen(GridModel &table, int lastColumn)
{
    table.setColumns(std::max(table.columns(), lastColumn + 1));
}
} // namespace

int markUnreportable(GridModel &table, bool wholeCodes)
{
    const GridModel::OneChange change(table);
    widen(table, CodeTable::Status);
    int marked = 0;
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (GridModel::Row &row : rows) {
            if (isReportable(row, wholeCodes))
                continue;
            row.resize(std::max<qsizetype>(row.size(), CodeTable::Status + 1));
            row[CodeTable::Status] = "ERROR";
            ++marked;
        }
    });
    if (marked > 0)
        table.setTitle(CodeTable::Status, "Статус");
    return marked;
}

QStringList wholeCodes(const GridModel &table)
{
    QStringList codes;
    codes.reserve(table.rows());
    for (int row = 0; row < table.rows(); ++row)
        codes << table.cell(CodeTable::Identifier, row) + table.cell(CodeTable::CheckPart, row);
    return codes;
}

Reportable reportable(const GridModel &table)
{
    QHash<QString, int> rowsWith;
    for (int row = 0; row < table.rows(); ++row)
        ++rowsWith[table.cell(CodeTable::Status, row)];
    if (rowsWith.value(Emitted) == table.rows())
        return Reportable::All;
    if (rowsWith.value("НАНЕСЕН") == table.rows())
        return Reportable::AllApplied;
    if (rowsWith.value("В ОБОРОТЕ") == table.rows())
        return Reportable::AllIntroduced;
    return rowsWith.contains(Emitted) ? Reportable::Some : Reportable::None;
}

int unreportableRows(const GridModel &table)
{
    int count = 0;
    for (int row = 0; row < table.rows(); ++row)
        count += table.cell(CodeTable::Status, row) != Emitted;
    return count;
}

void removeUnreportable(GridModel &table)
{
    const GridModel::OneChange change(table);
    table.editRows([](std::vector<GridModel::Row> &rows) {
        std::erase_if(rows, [](const GridModel::Row &row) {
            return row.value(CodeTable::Status) != Emitted;
        });
    });
    table.numberRows();
}

void showResults(GridModel &table, const std::vector<CodeResult> &results)
{
    const GridModel::OneChange change(table);
    widen(table, CodeTable::ExtendedStatus);
    table.setTitle(CodeTable::ExtendedStatus, "Статус обработки");
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        QHash<QString, GridModel::Row *> rowOf;
        for (GridModel::Row &row : rows) {
            GridModel::Row *&first = rowOf[row.value(CodeTable::Identifier)];
            if (!first)
                first = &row;
        }
        for (const CodeResult &result : results) {
            GridModel::Row *row = rowOf.value(result.identifier);
            if (!row)
                continue;
            row->resize(std::max<qsizetype>(row->size(), CodeTable::ExtendedStatus + 1));
            (*row)[CodeTable::ExtendedStatus] = result.description;
        }
    });
}
