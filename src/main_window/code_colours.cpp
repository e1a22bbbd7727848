#include "code_colours.h"

#include "code_checks.h"
#include "code_table.h"

#include <QFont>

std::optional<StringGrid::RowColours> codeRowColours(const GridModel::Row &row)
{
    struct Rule {
        CodeTable::Column column;
        QStringList texts;
        QColor background;
    };
    static const QColor wrong(255, 0, 0);
    // The first one that matches counts.
    static const QList<Rule> rules = {
        {CodeTable::Status, {"ВЫБЫЛ"}, {255, 221, 221}},
        {CodeTable::ExtendedStatus, {"Ожидает приемку"}, {237, 239, 254}},
        {CodeTable::Status, {"ERROR", "НЕ НАЙДЕН", "ОШИБКА ДЛИНЫ КОДА", "ОШИБКА GS"}, wrong},
        {CodeTable::Status, {"В ОБОРОТЕ", "НАЙДЕН"}, {204, 255, 204}},
        {CodeTable::Status, {"СПИСАН"}, {255, 170, 170}},
        {CodeTable::Status, {"НАНЕСЕН", "ЛИШНИЙ"}, {255, 255, 170}},
        {CodeTable::ExtendedStatus, {"КИТУ"}, {236, 226, 254}},
    };
    for (const Rule &rule : rules) {
        if (rule.texts.contains(row.value(rule.column)))
            return StringGrid::RowColours{rule.background};
    }
    if (!fitsSymbol(row.value(CodeTable::Identifier)))
        return StringGrid::RowColours{wrong};
    return {};
}

void dressCodeTable(StringGrid &grid)
{
    // All characters of a code have one width, so that a wrong one catches the eye.
    QFont font("Courier New");
    font.setStyleHint(QFont::Monospace);
    font.setPixelSize(13);
    font.setBold(true);
    grid.setFont(font);
    grid.setColourRule([&grid](int row) { return codeRowColours(grid.grid().row(row)); });
    grid.setCurrentRowColours(StringGrid::RowColours{Qt::yellow, Qt::red});
}
