#include "code_rows.h"

#include "xlsx.h"

#include <algorithm>

namespace
{
constexpr int mostColumns = 100;
constexpr qsizetype longestNoCode = 12;

QString withGs(QString text)
{
    return text.replace("_x001D_", QString(GS), Qt::CaseInsensitive);
}

/// Also a list of bare identifiers: its first row is a code, not a title.
bool isCodeCell(const QString &text)
{
    return text.contains("_x001D_", Qt::CaseInsensitive) ||
           (text.startsWith("01") && text.size() >= 24 && text.sliced(16).startsWith("21"));
}

QString titledCheckPart(const QString &cell)
{
    if (cell.size() <= 8)
        return cell;
    const QString checkPart = withGs(cell);
    if (!checkPart.startsWith("91"))
        return checkPart;
    // The separator after the key may have survived where the first one was lost.
    const QString key = checkPart.first(6);
    const QString rest = checkPart.sliced(6);
    return GS + key + (rest.startsWith(GS) ? rest : GS + rest);
}

void importTitled(CodeImport &import, QList<QStringList> rows)
{
    qsizetype columns = 3;
    for (const QStringList &row : rows)
        columns = qMax(columns, row.size());
    columns = qMin<qsizetype>(columns, mostColumns);

    import.titles = rows.takeFirst();
    import.titles.resize(columns);
    const auto isEmpty = [](const QStringList &row) {
        return std::all_of(row.begin(), row.end(),
                           [](const QString &cell) { return cell.isEmpty(); });
    };
    while (!rows.isEmpty() && isEmpty(rows.last()))
        rows.removeLast();
    import.rows.reserve(rows.size());
    for (QStringList &row : rows) {
        row.resize(columns);
        row[2] = titledCheckPart(row[2]);
        import.rows.push_back(std::move(row));
    }
}
} // namespace

CodeImport readCodeWorkbook(const QString &fileName)
{
    CodeImport import;
    import.titles = codeTitles();
    std::optional<QList<Xlsx::Sheet>> sheets = Xlsx::read(fileName);
    if (!sheets || sheets->isEmpty()) {
        import.error = "Ошибка! Не удалось открыть файл с данными Excel";
        return import;
    }

    QList<QStringList> &rows = sheets->first().rows;
    if (!rows.isEmpty() && isCodeCell(rows.first().value(0))) {
        appendRows(import, rows, {}, [](const QStringList &row) {
            const QString code = withGs(row.value(0));
            return code.size() > longestNoCode ? rowOf(splitAfterIdentifier(code)) : QStringList();
        });
    } else if (!rows.isEmpty()) {
        importTitled(import, std::move(rows));
    }
    finishImport(import, {fileName});
    return import;
}
