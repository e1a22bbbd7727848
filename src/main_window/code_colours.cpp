#include "code_colours.h"

#include "code_checks.h"
#include "code_statuses.h"

#include <QFont>

std::optional<StringGrid::RowColours> codeRowColours(const CodeTable &table, int row)
{
    struct Rule {
        Fact fact;
        QStringList texts;
        QColor background;
    };
    static const QColor wrong(255, 0, 0);
    static const QColor good(204, 255, 204);
    // The first one that matches counts.
    static const QList<Rule> rules = {
        {&CodeFacts::mark, {"НАЙДЕН"}, good},
        {&CodeFacts::mark, {"НЕ НАЙДЕН"}, wrong},
        {&CodeFacts::mark, {"ЛИШНИЙ"}, {255, 255, 170}},
        {&CodeFacts::status, {CodeStatus::Retired}, {255, 221, 221}},
        {&CodeFacts::extendedStatus, {CodeStatus::WaitShipment}, {237, 239, 254}},
        {&CodeFacts::status,
         {CodeStatus::Error, CodeStatus::NotFound, CodeStatus::WrongLength,
          CodeStatus::WrongSeparator},
         wrong},
        {&CodeFacts::status, {CodeStatus::Introduced}, good},
        {&CodeFacts::status, {CodeStatus::WrittenOff}, {255, 170, 170}},
        {&CodeFacts::status, {CodeStatus::Applied}, {255, 255, 170}},
        {&CodeFacts::extendedStatus, {"КИТУ"}, {236, 226, 254}},
    };
    // While goods are compared with the table, green are those that have been found.
    const bool isCompared = table.column(&CodeFacts::mark) >= 0;
    for (const Rule &rule : rules) {
        if (!rule.texts.contains(table.text(row, table.column(rule.fact))))
            continue;
        if (isCompared && rule.fact == &CodeFacts::status && rule.background == good)
            return {};
        return StringGrid::RowColours{rule.background};
    }
    if (!fitsSymbol(table.text(row, CodeTable::Identifier)))
        return StringGrid::RowColours{wrong};
    return {};
}

void dressCodeTable(StringGrid &grid, const CodeTable &table)
{
    // All characters of a code have one width, so that a wrong one catches the eye.
    QFont font("Courier New");
    font.setStyleHint(QFont::Monospace);
    font.setPixelSize(13);
    font.setBold(true);
    grid.setFont(font);
    grid.setColourRule([&table](int row) { return codeRowColours(table, row); });
    grid.setCurrentRowColours(StringGrid::RowColours{Qt::yellow, Qt::red});
}
