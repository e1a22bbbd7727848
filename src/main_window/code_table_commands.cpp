#include "code_table_commands.h"

#include "busy.h"
#include "code_questions.h"
#include "dialogs.h"
#include "keyboard_layout.h"
#include "program_state.h"
#include "range_deletion.h"
#include "string_grid.h"
#include "unsaved_codes.h"

CodeTableCommands::CodeTableCommands(ProgramState &state, StringGrid &grid)
    : QObject(&grid)
    , m_state(state)
    , m_grid(grid)
{
}

QWidget *CodeTableCommands::window() const
{
    return m_grid.window();
}

void CodeTableCommands::clear()
{
    if (mayLoseCodes(window(), m_state))
        m_state.codeTable.clearCodes();
}

void CodeTableCommands::deleteSelected()
{
    QSet<int> rows;
    for (const QModelIndex &index : m_grid.selectionModel()->selectedRows())
        rows << index.row();
    if (rows.isEmpty() || !mayLoseCodes(window(), m_state, rows))
        return;
    const int first = *std::min_element(rows.begin(), rows.end());
    m_state.codeTable.deleteRows(rows);
    m_grid.setCurrentRow(first);
}

void CodeTableCommands::deleteChosenRange()
{
    if (deleteRange(window(), m_state, 0) && !m_state.codeTable.isEmpty())
        m_grid.setFocus();
}

void CodeTableCommands::removeRepeats()
{
    if (SortKode(window(), m_state.codeTable, true) == 0)
        showMessage(window(), "Повторов не обнаружено");
}

void CodeTableCommands::replaceRussianLetters()
{
    int changed = 0;
    {
        const Busy busy(window());
        const int checkParts = m_state.codeTable.column(&CodeFacts::checkPart);
        m_state.codeTable.editRows([&](std::vector<GridModel::Row> &rows) {
            for (GridModel::Row &row : rows) {
                QString identifier = row.value(CodeTable::Identifier);
                QString checkPart = row.value(checkParts);
                const bool isChanged = RusLayoutToLatin(identifier, row.value(checkParts));
                if (RusLayoutToLatin(checkPart, row.value(CodeTable::Identifier)))
                    row[checkParts] = checkPart;
                else if (!isChanged)
                    continue;
                if (isChanged)
                    row[CodeTable::Identifier] = identifier;
                ++changed;
            }
        });
    }
    showMessage(window(), changed > 0 ? "Исправлено кодов: " + QString::number(changed)
                                      : u"В кодах нет русских букв"_qs);
}
