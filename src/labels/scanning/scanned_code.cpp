/*
 * Applies one scan to the code table. The text is stripped of its marker, sifted by length, split
 * into identifier and check part, and then added, deleted or marked as found, depending on the
 * mode. Nothing is shown from here: messages and the affected row go back in the outcome. A table
 * of another kind is converted to marking codes before its first addition.
 */
#include "scanned_code.h"

#include "code_files.h"
#include "code_table.h"

namespace
{
// Gives the first matching row, or -1. An identifier of 18 characters is also sought with "00" in
// front.
int rowOf(const CodeTable &table, const QString &identifier)
{
    // Files of terminals and packages list an SSCC with its leading "00".
    const QString sscc = identifier.size() == 18 ? "00" + identifier : identifier;
    for (int row = 0; row < table.rows(); ++row) {
        const QString &listed = table.row(row).value(CodeTable::Identifier);
        if (listed == identifier || listed == sscc)
            return row;
    }
    return -1;
}

/// The same rows, from now on taken for marking codes.
void becomeCodes(CodeTable &table)
{
    // Package rows are cut down to three cells: an empty number, the identifier, and column 3 as
    // the check part. Other rows keep their cells and titles. All of it is copied out first,
    // because load() replaces the contents.
    const bool hasPackages = table.SourceKind() == TableSource::Agregat;
    std::vector<GridModel::Row> rows;
    for (int row = 0; row < table.rows(); ++row) {
        rows.push_back(table.row(row));
        if (hasPackages) // a label must not show the package as the code's check part
            rows.back() = {{}, table.cell(CodeTable::Identifier, row), table.cell(3, row)};
    }
    QStringList titles;
    for (int column = 0; column < table.columns(); ++column)
        titles << table.title(column);
    if (hasPackages)
        titles = codeTitles();
    table.load(std::move(rows), titles, TableSource::CZ, table.description(), table.fileName());
}

int addCode(CodeTable &table, const MarkingCode &code)
{
    // Loading as CZ changes the kind, so later additions skip the conversion.
    if (table.SourceKind() != TableSource::CZ)
        becomeCodes(table);
    const GridModel::OneChange change(table);
    // Widens a narrow table to hold the check part; a wider one keeps its columns.
    table.setColumns(std::max(table.columns(), CodeTable::CheckPart + 1));
    // A lone row without an identifier is a blank, so the first code takes its place as number 1
    // instead of becoming number 2.
    if (table.rows() == 1 && table.cell(CodeTable::Identifier, 0).isEmpty())
        table.replaceRows({{"1", code.identifier, code.checkPart}}, table.columns());
    else
        table.addRow({QString::number(table.rows() + 1), code.identifier, code.checkPart});
    return table.rows() - 1;
}

/// Package tables keep check parts where others have the status.
bool hasStatusColumn(const CodeTable &table)
{
    return table.SourceKind() != TableSource::Agregat;
}
} // namespace

ScanOutcome takeScannedCode(CodeTable &table, const QString &scanned, const ScanRules &rules)
{
    ScanOutcome outcome;
    const auto tell = [&outcome](ScanNotice::Kind kind, const QString &text, bool sound = true) {
        outcome.notices.append({kind, text, sound});
    };
    using enum ScanNotice::Kind;

    const QString text = withoutMarker(scanned).toString();
    const qsizetype length = text.size();
    if (length == 0)
        return outcome;
    // Outside a task an EAN brings a warning even where it is allowed; the setting only decides
    // whether the scan goes on.
    if ((length == 13 || length == 8) && !rules.taskActive) {
        tell(Warning, "Вы отсканировали EAN, вместо DataMatrix");
        if (!rules.eanAllowed)
            return outcome;
    }
    if (text.contains("_ACS_CFG_")) {
        tell(Information, "К программе подключен Android сканер");
        return outcome;
    }
    const bool isPackage = length == 18 || length == 20;
    // Packages are exempt from the minimum, and so are 29 characters from a serial scanner.
    // Allowed EANs pass the check below although they are short.
    const bool isShort =
        !isPackage && length < IdentifierLength && !(rules.serialScanner && length == 29);
    if (isShort && !rules.eanAllowed) {
        // During a task a short scan is dropped without a notice; otherwise the warning comes
        // without sound.
        if (!rules.taskActive)
            tell(Warning, "Длина кода меньше минимальной (31). Попробуйте отсканировать снова",
                 false);
        return outcome;
    }

    const MarkingCode code = splitScannedCode(text);
    // Returns before the search, so asking about a code neither needs nor changes the table.
    if (rules.mode == ScanMode::Information) {
        outcome.wanted = code;
        return outcome;
    }
    const int row = rowOf(table, code.identifier);
    switch (rules.mode) {
    case ScanMode::Add:
        // A package is never added twice. Another code may be repeated while a task is active, and
        // then gets a second row.
        if (row >= 0 && (isPackage || !rules.taskActive))
            tell(Warning, "Код уже присутствует в таблице, по этому не добавлен");
        else
            outcome.row = addCode(table, code);
        break;
    case ScanMode::Delete:
        if (row < 0) {
            tell(Warning, "Отсканированный код не найден в таблице");
        } else {
            table.deleteRow(row);
            // Points to the row that moved up, or to the new last one: deleting row 4 of 5 gives
            // 3. With no rows left it is -1.
            outcome.row = std::min(row, table.rows() - 1);
        }
        break;
    case ScanMode::Verify:
        if (row < 0) {
            tell(MessageBox,
                 "Считанный код не найден в таблице. Попробуйте отсканировать его снова");
            break;
        }
        // In a package table nothing is written, but the row found is still reported.
        if (hasStatusColumn(table)) {
            // The column must exist before the cell is set. Preparing also clears old marks, so it
            // is done only when the column is missing.
            if (table.columns() <= CodeTable::Status)
                prepareVerification(table);
            table.setCell(CodeTable::Status, row, "НАЙДЕН");
        }
        outcome.row = row;
        break;
    case ScanMode::Information:
        break;
    }
    return outcome;
}

// Starts a new check: adds the status column if needed and empties the marks of an earlier one.
// Package tables are left as they are.
void prepareVerification(CodeTable &table)
{
    if (!hasStatusColumn(table))
        return;
    const GridModel::OneChange change(table);
    if (table.columns() <= CodeTable::Status) {
        table.setColumns(CodeTable::Status + 1);
        table.setTitle(CodeTable::Status, "Статус");
    }
    table.editRows([](std::vector<GridModel::Row> &rows) {
        for (GridModel::Row &row : rows) {
            // A row may hold fewer cells than the table has columns, so its own size is tested
            // before the cell is touched.
            if (row.size() > CodeTable::Status)
                row[CodeTable::Status].clear();
        }
    });
}
