#include "scanned_code.h"

#include "code_table.h"
#include "marking_code.h"

namespace
{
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
    std::vector<GridModel::Row> rows;
    for (int row = 0; row < table.rows(); ++row)
        rows.push_back(table.row(row));
    table.load(std::move(rows), table.layout(), TableSource::CZ, table.description(),
               table.fileName());
}

bool hasPackages(const CodeTable &table)
{
    return table.SourceKind() == TableSource::Agregat && !table.isEmpty();
}

/// The last row of a package; -1 when no code lies in it.
int lastRowOf(const CodeTable &table, const QString &package)
{
    const QString sscc = package.size() == 18 ? "00" + package : package;
    const int packages = table.column(&CodeFacts::package);
    int row = table.rows() - 1;
    for (; row >= 0; --row) {
        const QString &listed = table.row(row).value(packages);
        if (listed == package || listed == sscc)
            break;
    }
    return row;
}

/// Behind the others in the package of the current row, since a package's codes stand together.
int packCode(CodeTable &table, const MarkingCode &code, int currentRow)
{
    const bool hasCurrent = currentRow >= 0 && currentRow < table.rows();
    const CodeFacts packed = factsOf(table, hasCurrent ? currentRow : table.rows() - 1);
    CodeFacts facts;
    facts.identifier = code.identifier;
    facts.checkPart = code.checkPart;
    facts.package = packed.package;
    facts.packageCheckPart = packed.packageCheckPart;
    const GridModel::OneChange change(table);
    if (!code.checkPart.isEmpty())
        table.needColumn(&CodeFacts::checkPart);
    GridModel::Row row;
    setFacts(row, table.layout(), facts);
    const int place = lastRowOf(table, facts.package) + 1;
    table.addRow(row);
    table.moveRow(table.rows() - 1, place);
    table.numberRows();
    table.markPacked(code.identifier);
    return place;
}

int addCode(CodeTable &table, const MarkingCode &code, int currentRow)
{
    if (hasPackages(table)) {
        table.markScanned(code.identifier);
        return packCode(table, code, currentRow);
    }
    if (table.SourceKind() != TableSource::CZ)
        becomeCodes(table);
    const GridModel::OneChange change(table);
    table.markScanned(code.identifier);
    if (!code.checkPart.isEmpty())
        table.needColumn(&CodeFacts::checkPart);
    CodeFacts facts;
    facts.number = QString::number(table.rows() + 1);
    facts.identifier = code.identifier;
    facts.checkPart = code.checkPart;
    GridModel::Row row;
    setFacts(row, table.layout(), facts);
    table.addRow(row);
    return table.rows() - 1;
}
} // namespace

ScanOutcome takeScannedCode(CodeTable &table, const QString &scanned, const ScanRules &rules,
                            int currentRow)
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
    if ((length == 13 || length == 8) && !rules.taskActive) {
        tell(Warning, "Вы отсканировали EAN, вместо DataMatrix");
        if (!rules.eanAllowed)
            return outcome;
    }
    if (text.contains("_ACS_CFG_")) {
        tell(Information, "К программе подключен Android сканер");
        return outcome;
    }
    const bool isPackage = isPackageCode(text);
    const bool isShort =
        !isPackage && length < IdentifierLength && !(rules.serialScanner && length == 29);
    if (isShort && !rules.eanAllowed) {
        if (!rules.taskActive)
            tell(Warning, "Длина кода меньше минимальной (31). Попробуйте отсканировать снова",
                 false);
        return outcome;
    }

    const MarkingCode code = splitScannedCode(text);
    if (rules.mode == ScanMode::Information) {
        outcome.wanted = code;
        return outcome;
    }
    const int row = rowOf(table, code.identifier);
    switch (rules.mode) {
    case ScanMode::Add:
        if (hasPackages(table) && lastRowOf(table, code.identifier) >= 0)
            outcome.row = lastRowOf(table, code.identifier); // the next scans go into this one
        else if (row >= 0 && (isPackage || hasPackages(table) || !rules.taskActive))
            tell(Warning, "Код уже присутствует в таблице, по этому не добавлен");
        else
            outcome.row = addCode(table, code, currentRow);
        break;
    case ScanMode::Delete:
        if (row < 0) {
            tell(Warning, "Отсканированный код не найден в таблице");
        } else {
            table.deleteRow(row);
            outcome.row = std::min(row, table.rows() - 1);
        }
        break;
    case ScanMode::Verify:
        if (row < 0) {
            tell(MessageBox,
                 "Считанный код не найден в таблице. Попробуйте отсканировать его снова");
            break;
        }
        table.setText(row, table.needColumn(&CodeFacts::mark), "НАЙДЕН");
        outcome.row = row;
        break;
    case ScanMode::Information:
        break;
    }
    return outcome;
}

void prepareVerification(CodeTable &table)
{
    const GridModel::OneChange change(table);
    const int marks = table.needColumn(&CodeFacts::mark);
    table.editRows([marks](std::vector<GridModel::Row> &rows) {
        for (GridModel::Row &row : rows)
            GridModel::put(row, marks, {});
    });
}
