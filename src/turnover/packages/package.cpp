#include "package.h"

#include "code_table.h"
#include "document_checks.h"
#include "text.h"

#include <QHash>

QList<Package> packagesOf(const CodeTable &table)
{
    QList<Package> packages;
    QHash<QString, qsizetype> indexes;
    const int column = table.column(&CodeFacts::package);
    for (int row = 0; row < table.rows(); ++row) {
        const QString code = trimmedText(table.text(row, column));
        const auto known = indexes.constFind(code);
        const qsizetype index = known == indexes.constEnd() ? packages.size() : *known;
        if (index == packages.size()) {
            indexes.insert(code, index);
            packages << Package{code, {}};
        }
        packages[index].contents << trimmedText(table.text(row, CodeTable::Identifier));
    }
    return packages;
}

QStringList packageCodes(const CodeTable &table)
{
    if (table.SourceKind() != TableSource::Agregat)
        return identifiers(table);
    QStringList codes;
    for (const Package &package : packagesOf(table)) {
        if (!package.code.isEmpty()) // of codes that lie in none yet
            codes << package.code;
    }
    return codes;
}

const PackageRule &packageRule(int kind)
{
    constexpr auto isGroup = [](qsizetype length) {
        return length == 24 || length == 25 || length == 31;
    };
    static const QString wrongGroup =
        "Код групповой упаковки должен состоять из 31, 24 или 25 символов";
    static const QString wrongGroupRow = wrongGroup + "\r\nПервая строка с неверной длинной ";
    static const PackageRule rules[] = {
        {isGroup, wrongGroup, wrongGroupRow, "Групповая упаковка (КИГУ)"},
        {[](qsizetype length) { return length == 18 || length == 20; },
         "SSCC-код для агрегации транспортной упаковки должен содержать 18 или 20 (00 в начале) "
         "цифр",
         "Код SSCC транспортной упаковки должен состоять из 18 или 20 (00 в начале) цифр\r\n"
         "Первая строка с неверной длиной  ",
         "Транспортная упаковка"},
        {[](qsizetype length) { return length >= 18 && length <= 74; },
         "Длина кода транспортной упаковки должна быть от 18 до 74 символов",
         "Длина кода транспортной упаковки должна быть от 18 до 74 символов\r\n"
         "Первая строка с неверной длиной ",
         "Транспортная упаковка (КИТУ)"},
        {isGroup, wrongGroup, wrongGroupRow, "Упаковка набора (КИН)"},
    };
    return rules[kind];
}
