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

/// The only package has just lost its last code, and waits for the substitute.
bool isPackageEmptied(const CodeTable &table, const FilledPackage &package)
{
    return table.SourceKind() == TableSource::Agregat && table.isEmpty() &&
           !package.code.identifier.isEmpty();
}

bool fillsPackages(const CodeTable &table, const ScanRules &rules)
{
    return rules.mode == ScanMode::Add &&
           (hasPackages(table) || isPackageEmptied(table, rules.package));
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

/// Behind the others in its package, since a package's codes stand together.
int packCode(CodeTable &table, const MarkingCode &code, const MarkingCode &package)
{
    CodeFacts facts;
    facts.identifier = code.identifier;
    facts.checkPart = code.checkPart;
    facts.package = package.identifier;
    facts.packageCheckPart = package.checkPart;
    const GridModel::OneChange change(table);
    GridModel::Row row;
    int place = 0;
    if (table.isEmpty()) {
        const CodeLayout &layout = codeLayout(TableContent::Packages);
        setFacts(row, layout, facts);
        table.load({row}, layout, TableSource::Agregat);
    } else {
        if (!code.checkPart.isEmpty())
            table.needColumn(&CodeFacts::checkPart);
        setFacts(row, table.layout(), facts);
        const int last = lastRowOf(table, facts.package);
        place = last < 0 ? table.rows() : last + 1;
        table.addRow(row);
        table.moveRow(table.rows() - 1, place);
    }
    table.numberRows();
    table.markScanned(code.identifier);
    table.markPacked(code.identifier);
    return place;
}

int addCode(CodeTable &table, const MarkingCode &code)
{
    if (table.SourceKind() != TableSource::CZ)
        becomeCodes(table);
    const GridModel::OneChange change(table);
    table.markScanned(code.identifier);
    if (!code.checkPart.isEmpty())
        table.needColumn(&CodeFacts::checkPart);
    CodeFacts facts;
    facts.number = QString::number(table.firstNumber() + table.rows());
    facts.identifier = code.identifier;
    facts.checkPart = code.checkPart;
    GridModel::Row row;
    setFacts(row, table.layout(), facts);
    table.addRow(row);
    return table.rows() - 1;
}

bool hasPackagesInPackages(const CodeTable &table)
{
    for (int row = 0; row < table.rows(); ++row) {
        if (isPackageCode(table.row(row).value(CodeTable::Identifier)))
            return true;
    }
    return false;
}

void tellRepeated(ScanOutcome &outcome)
{
    outcome.tell(ScanNotice::Kind::Warning, "Код уже присутствует в таблице, по этому не добавлен");
}

void takeIntoCodes(CodeTable &table, const MarkingCode &code, const ScanRules &rules,
                   ScanOutcome &outcome)
{
    const int row = rowOf(table, code.identifier);
    const bool isReport = isMarketplace(table.SourceKind()) && !table.isEmpty();
    if (isReport && row >= 0)
        outcome.row = row;
    else if (isReport)
        outcome.tell(ScanNotice::Kind::Warning,
                     "Кода нет в отчете маркетплейса, поэтому он не добавлен. Чтобы "
                     "сканировать другие коды, сначала очистите таблицу");
    else if (row >= 0 && (isPackageCode(code.identifier) || !rules.taskActive))
        tellRepeated(outcome);
    else
        outcome.row = addCode(table, code);
}

void takeIntoPackages(CodeTable &table, const MarkingCode &code, const ScanRules &rules,
                      ScanOutcome &outcome)
{
    const int row = rowOf(table, code.identifier);
    if (const int last = lastRowOf(table, code.identifier); last >= 0) {
        outcome.row = last;
        outcome.package = {packageOf(table, last), true};
        return;
    }
    if (row >= 0) {
        tellRepeated(outcome);
        return;
    }
    using enum ScanRules::NewPackage;
    const bool isPackage = isPackageCode(code.identifier);
    if (isPackage && rules.newPackage == AsTableTells && hasPackagesInPackages(table)) {
        outcome.isNewPackageUnclear = true;
        return;
    }
    if (isPackage && rules.newPackage != IsContent) {
        outcome.package = {{"00" + code.identifier, {}}, true};
        outcome.tell(ScanNotice::Kind::Information,
                     "Новая упаковка " + outcome.package.code.identifier +
                         ". Следующие отсканированные коды попадут в неё",
                     false);
        return;
    }
    outcome.row = packCode(table, code, outcome.package.code);
}

void takeOut(CodeTable &table, const MarkingCode &code, ScanOutcome &outcome)
{
    const int row = rowOf(table, code.identifier);
    if (row < 0) {
        outcome.tell(ScanNotice::Kind::Warning, "Отсканированный код не найден в таблице");
        return;
    }
    const MarkingCode package = packageOf(table, row);
    table.deleteRow(row);
    outcome.row = std::min(row, table.rows() - 1);
    QString told = "Код " + code.identifier + " удален из таблицы";
    if (!package.identifier.isEmpty() && hasPackages(table)) {
        if (!outcome.package.isChosen)
            outcome.package.code = package;
        told += ". Следующие отсканированные коды попадут в упаковку " +
                outcome.package.code.identifier;
        if (const int last = lastRowOf(table, package.identifier); last >= 0)
            outcome.row = std::min(outcome.row, last); // not in the next package
    }
    outcome.tell(ScanNotice::Kind::Information, told, false);
}

void markFound(CodeTable &table, const MarkingCode &code, ScanOutcome &outcome)
{
    const int row = rowOf(table, code.identifier);
    if (row < 0) {
        outcome.tell(ScanNotice::Kind::MessageBox,
                     "Считанный код не найден в таблице. Попробуйте отсканировать его снова");
        return;
    }
    table.setText(row, table.needColumn(&CodeFacts::mark), "НАЙДЕН");
    outcome.row = row;
}
} // namespace

bool isPackedByRow(const CodeTable &table, const ScanRules &rules)
{
    return fillsPackages(table, rules) && !hasPackagesInPackages(table);
}

MarkingCode packageOf(const CodeTable &table, int row)
{
    if (!hasPackages(table) || row < 0 || row >= table.rows())
        return {};
    const CodeFacts facts = factsOf(table, row);
    return {facts.package, facts.packageCheckPart};
}

ScanOutcome takeScannedCode(CodeTable &table, const QString &scanned, const ScanRules &rules,
                            int currentRow)
{
    ScanOutcome outcome;
    outcome.package = rules.package;
    if (outcome.package.code.identifier.isEmpty()) {
        const bool hasCurrent = currentRow >= 0 && currentRow < table.rows();
        outcome.package.code = packageOf(table, hasCurrent ? currentRow : table.rows() - 1);
    }
    const QString text = withoutMarker(scanned).toString();
    const qsizetype length = text.size();
    if (length == 0)
        return outcome;
    if ((length == 13 || length == 8) && !rules.taskActive) {
        outcome.tell(ScanNotice::Kind::Warning, "Вы отсканировали EAN, вместо DataMatrix");
        if (!rules.eanAllowed)
            return outcome;
    }
    if (text.contains("_ACS_CFG_")) {
        outcome.tell(ScanNotice::Kind::Information, "К программе подключен Android сканер");
        return outcome;
    }
    const bool isShort =
        !isPackageCode(text) && length < IdentifierLength && !(rules.serialScanner && length == 29);
    if (isShort && !rules.eanAllowed) {
        if (!rules.taskActive)
            outcome.tell(ScanNotice::Kind::Warning,
                         "Длина кода меньше минимальной (31). Попробуйте отсканировать снова",
                         false);
        return outcome;
    }

    const MarkingCode code = splitScannedCode(text);
    switch (rules.mode) {
    case ScanMode::Add:
        if (fillsPackages(table, rules))
            takeIntoPackages(table, code, rules, outcome);
        else
            takeIntoCodes(table, code, rules, outcome);
        break;
    case ScanMode::Delete:
        takeOut(table, code, outcome);
        break;
    case ScanMode::Verify:
        markFound(table, code, outcome);
        break;
    case ScanMode::Information:
        outcome.wanted = code;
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
