#include "print_check.h"

#include "busy.h"
#include "code_checks.h"
#include "code_file_split.h"
#include "dialogs.h"
#include "program_state.h"
#include "range_deletion.h"
#include "split_dialog.h"

namespace
{
constexpr int mostCodes = 6000; // that are printed without a question
constexpr int advisedCodes = 5000;

QMessageBox::StandardButton askAboutLargeTable(QWidget *window, const QString &text)
{
    Dialogs::Message question;
    question.icon = QMessageBox::Information;
    question.title = "Предупреждение о большом файле";
    question.text = text;
    question.buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel;
    return Dialogs::instance().message(window, question);
}

void splitFile(QWidget *window, const QString &fileName)
{
    TfrmDrop split(fileName, window);
    split.exec();
    if (split.SplitPartCount() >= 2)
        showMessage(window, "Файл успешно разделен на " + QString::number(split.SplitPartCount()) +
                                " частей");
}

/// Whether the table is to be printed as large as it is.
bool printsLargeTable(QWidget *window, ProgramState &state)
{
    const CodeTable &table = state.codeTable;
    const QString count = QString::number(table.rows());
    const bool fromFile = canBeSplit(table.fileName());
    const QMessageBox::StandardButton answer = askAboutLargeTable(
        window, fromFile ? "ВНИМАНИЕ!!!\r\nВы выбрали файл с " + count +
                               " кодами маркировки\r\nРекомендуется распечатывать не более 5000 "
                               "кодов.\r\nРазделить исходный файл на насколько частей?"
                         : "ВНИМАНИЕ! Количество кодов в таблице " + count +
                               "\r\nРекомендуется распечатывать не более 5000\r\n\r\n"
                               "     Уменьшить количество кодов?");
    if (answer == QMessageBox::Yes) {
        if (fromFile)
            splitFile(window, table.fileName());
        else
            deleteRange(window, state, advisedCodes);
    }
    return answer == QMessageBox::No;
}
} // namespace

bool CheckKodsForPrint(QWidget *window, ProgramState &state, CodeTable::RowRange rows)
{
    if (rows.count() > mostCodes && !printsLargeTable(window, state))
        return false;
    QString faults;
    {
        const Busy busy(window);
        faults = checkForPrint(state.codeTable, rows);
    }
    if (faults.isEmpty())
        return true;
    MessageDlgPosition(faults, QMessageBox::Critical, QMessageBox::Ok, window);
    return false;
}
