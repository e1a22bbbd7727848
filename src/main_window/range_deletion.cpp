#include "range_deletion.h"

#include "dialogs.h"
#include "program_state.h"
#include "range_dialog.h"
#include "text.h"
#include "unsaved_codes.h"

bool deleteRange(QWidget *asking, ProgramState &state, int firstRow)
{
    CodeTable &table = state.codeTable;
    // Labels may be numbered from 10 on, and the table with them.
    const int lowest = toInteger(table.text(0, CodeTable::Number)).value_or(1);
    TDiapazon_frm range(lowest, lowest + firstRow, lowest + table.rows() - 1, asking);
    if (range.exec() != QDialog::Accepted)
        return false;

    const int first = range.RangeFirst();
    const int last = range.RangeLast();
    if (!confirmed(asking, QString("Удалить из таблицы коды с номера %1 по номер %2?\n"
                                   "Всего будет удалено кодов: %3")
                               .arg(first)
                               .arg(last)
                               .arg(last - first + 1)))
        return false;
    QSet<int> rows;
    for (int number = first; number <= last; ++number)
        rows << number - lowest;
    if (!mayLoseCodes(asking, state, rows))
        return false;
    table.deleteRows(first - lowest, last - lowest);
    return true;
}
