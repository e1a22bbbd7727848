#include "print_check.h"

#include "busy.h"
#include "code_checks.h"
#include "code_file_split.h"
#include "code_table.h"
#include "dialogs.h"
#include "range_dialog.h"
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

void deleteSurplus(QWidget *window, CodeTable &table)
{
    TDiapazon_frm range(advisedCodes + 1, table.rows(), window);
    if (range.exec() == QDialog::Accepted)
        table.deleteRows(range.RangeFirst() - 1, range.RangeLast() - 1);
}

/// Whether the table is to be printed as large as it is.
bool printsLargeTable(QWidget *window, CodeTable &table)
{
    const QString count = QString::number(table.codeCount());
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
            deleteSurplus(window, table);
    }
    return answer == QMessageBox::No;
}
} // namespace

bool CheckKodsForPrint(QWidget *window, CodeTable &table)
{
    if (table.codeCount() > mostCodes && !printsLargeTable(window, table))
        return false;
    QString faults;
    {
        const Busy busy(window);
        faults = checkForPrint(table);
    }
    if (faults.isEmpty())
        return true;
    if (table.title(CodeTable::Status).isEmpty())
        table.setTitle(CodeTable::Status, "Статус");
    MessageDlgPosition(faults, QMessageBox::Critical, QMessageBox::Ok, window);
    return false;
}
