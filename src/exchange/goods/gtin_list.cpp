#include "gtin_list.h"

#include "file_name.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"

namespace
{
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
    return rows;
}

bool writeGtinList(const QString &fileName, const QStringList &titles,
                   const std::vector<GridModel::Row> &rows)
{
    QString text = lineOf(titles);
    int number = 0;
    for (GridModel::Row row : rows) {
        row[0] = QString::number(++number);
        text += lineOf(row);
    }
    return writeWholeFile(fileName, toWindows1251(text));
}
