#include "range_deletion.h"

#include "dialogs.h"
#include "program_state.h"
#include "range_dialog.h"
#include "unsaved_codes.h"

bool deleteRange(QWidget *asking, ProgramState &state, int firstRow)
{
    CodeTable &table = state.codeTable;
    const int lowest = table.firstNumber();
    TDiapazon_frm range(lowest, lowest + firstRow, lowest + table.rows() - 1, asking);
    if (range.exec() != QDialog::Accepted)
        return false;

    const int first = range.RangeFirst();
    const int last = range.RangeLast();
    const CodeTable::RowRange chosen = table.rowsWithNumbers(first, last);
    if (!confirmed(asking, QString("Удалить из таблицы коды с номера %1 по номер %2?\n"
                                   "Всего будет удалено кодов: %3")
                               .arg(first)
                               .arg(last)
                               .arg(chosen.count())))
        return false;
    QSet<int> rows;
    for (int row = chosen.first; row <= chosen.last; ++row)
        rows << row;
    if (!mayLoseCodes(asking, state, rows))
        return false;
    table.deleteRows(chosen.first, chosen.last);
    return true;
}
