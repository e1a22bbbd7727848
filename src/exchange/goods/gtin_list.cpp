#include "gtin_list.h"

#include "file_name.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"

#include <QFile>

namespace
{
/// Stands before a remark, which is the last of the titles: older versions take it for a column
/// without data, while a line of its own would be goods to them.
const QString remarkSign = "!";

bool isBlank(QChar character)
{
    return character <= ' ';
}

/// Nothing for an empty line.
GridModel::Row cellsOf(QStringView line)
{
    if (trimmedView(line).isEmpty())
        return {};
    GridModel::Row cells = separatedFields(line);
    // The cards' own texts were written with this in the place of their quotes.
    cells.replaceInStrings("&quot;", "\"");
    return cells;
}

/// The reverse. A line break in a card's text would end the line.
QString lineOf(const GridModel::Row &cells)
{
    QStringList written;
    for (QString cell : cells) {
        cell.replace('"', "&quot;");
        for (QChar &character : cell) {
            if (isBlank(character))
                character = ' ';
        }
        written << (cell.contains(' ') || cell.contains(';') ? '"' + cell + '"' : cell);
    }
    return written.join(';') + "\r\n";
}

QString takeRemark(GridModel::Row &titles)
{
    if (titles.isEmpty() || !titles.last().startsWith(remarkSign))
        return {};
    return titles.takeLast().sliced(remarkSign.size());
}
} // namespace

QString gtinListFile(const ProgramState &state)
{
    return state.folder.file(checkedFileName("Gtin_" + state.group.group().key + "_" +
                                             state.participant.inn() + ".txt"));
}

std::vector<GridModel::Row> readGtinList(const QString &fileName)
{
    std::vector<GridModel::Row> rows;
    const QString text = fromWindows1251(readWholeFile(fileName).value_or(QByteArray()));
    for (QStringView line : QStringView(text).split('\n')) {
        if (line.endsWith('\r'))
            line.chop(1);
        if (const GridModel::Row cells = cellsOf(line); !cells.isEmpty())
            rows.push_back(cells);
    }
    if (!rows.empty())
        takeRemark(rows.front());
    return rows;
}

QString gtinListRemark(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QString line = fromWindows1251(file.readLine());
    GridModel::Row titles = cellsOf(trimmedView(line));
    return takeRemark(titles);
}

bool writeGtinList(const QString &fileName, const QStringList &titles,
                   const std::vector<GridModel::Row> &rows, const std::optional<QString> &remark)
{
    const QString lack = remark ? trimmedText(*remark) : gtinListRemark(fileName);
    QString text = lineOf(lack.isEmpty() ? titles : titles + QStringList{remarkSign + lack});
    int number = 0;
    for (GridModel::Row row : rows) {
        row[0] = QString::number(++number);
        text += lineOf(row);
    }
    return writeWholeFile(fileName, toWindows1251(text));
}
