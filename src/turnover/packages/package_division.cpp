#include "package_division.h"

#include "code_table.h"

#include <algorithm>

PackageDivision divisionOf(int contents, int packages, int perPackage)
{
    const int filled = std::min(packages, contents / perPackage);
    return {filled, filled * perPackage};
}

void putIntoPackages(CodeTable &table, const std::vector<MarkingCode> &packages, int perPackage,
                     const QString &packageTitle)
{
    CodeLayout layout = codeLayout(TableContent::Packages);
    layout[columnOf(layout, &CodeFacts::identifier)].title = "Вложения";
    const int packageColumn = columnOf(layout, &CodeFacts::package);
    layout[packageColumn].title = packageTitle;

    const CodeLayout present = table.layout();
    // What is known of the codes is told before they are sent, so it stays, and where it stood.
    if (columnOf(present, &CodeFacts::status) >= 0)
        layout = layout.first(packageColumn + 1) + codeLayout(TableContent::Statuses).sliced(3, 3) +
                 layout.sliced(packageColumn + 1);
    const qint64 places = qint64(packages.size()) * perPackage;
    std::vector<GridModel::Row> rows(std::size_t(std::min<qint64>(table.rows(), places)));
    for (int row = 0; row < int(rows.size()); ++row) {
        CodeFacts facts = factsOf(present, table.row(row));
        const MarkingCode &package = packages[std::size_t(row / perPackage)];
        facts.package = package.identifier;
        facts.packageCheckPart = package.checkPart;
        setFacts(rows[std::size_t(row)], layout, facts);
    }
    table.load(std::move(rows), layout, TableSource::Agregat, table.description(),
               table.fileName());
    table.markPacked();
}

QStringList wholeCodesFrom(const CodeTable &table, int firstRow)
{
    const int checkPart = table.column(&CodeFacts::checkPart);
    QStringList codes;
    for (int row = firstRow; row < table.rows(); ++row)
        codes << table.text(row, CodeTable::Identifier) + table.text(row, checkPart);
    return codes;
}
