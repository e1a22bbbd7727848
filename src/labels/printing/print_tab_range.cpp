/*
 * Decides which rows of the table get labels and keeps the two range fields in step with the
 * table. Signals of the table refill the fields until the user types a range, which then stays
 * until another table is loaded. Flags remember whether the range was typed, whether labels went
 * out and whether rows have been renumbered since, so that chosenRows() can ask before old numbers
 * are applied to other codes.
 */
#include "print_tab.h"
#include "ui_print_tab.h"

#include "dialogs.h"
#include "program_state.h"
#include "text.h"

// Which codes get labels. Numbers are those that the table shows.

void PrintTab::connectRange()
{
    CodeTable *table = &m_state.codeTable;
    connect(table, &CodeTable::sourceChanged, this, &PrintTab::tableLoaded);
    connect(table, &CodeTable::contentChanged, this, &PrintTab::offerRange);
    connect(table, &CodeTable::firstNumberChanged, this, [this](int first) {
        ui->edFirstNMB->setText(QString::number(first));
        offerRange();
    });
    // New numbers matter only if the user could be relying on the old ones, from a typed range or
    // from labels already printed.
    connect(table, &CodeTable::renumbered, this,
            [this] { m_isRenumbered = m_wasPrinted || m_isRangeTyped; });
    for (const QLineEdit *end : {ui->edN, ui->edK}) {
        // textChanged also fires for setText(), so m_isOffering tells the program's own filling
        // from typing. Once set, the mark stays until tableLoaded() clears it.
        connect(end, &QLineEdit::textChanged, this,
                [this] { m_isRangeTyped = m_isRangeTyped || !m_isOffering; });
    }
}

void PrintTab::edFirstNMBExit()
{
    if (ui->edFirstNMB->text().isEmpty())
        ui->edFirstNMB->setText("1");
    // Text that is not a number counts as 1. The table is touched only when the number differs.
    const int first = toInteger(ui->edFirstNMB->text()).value_or(1);
    if (first != m_state.codeTable.firstNumber())
        m_state.codeTable.setFirstNumber(first);
}

void PrintTab::tableLoaded()
{
    ui->edFirstNMB->setText(QString::number(m_state.codeTable.firstNumber()));
    // Must precede offerRange(), which would otherwise keep the range typed for the previous
    // table.
    m_isRangeTyped = m_wasPrinted = m_isRenumbered = false;
    offerRange();
}

/// Offers all codes of the table, unless the user has named others.
void PrintTab::offerRange()
{
    const CodeTable &table = m_state.codeTable;
    if (m_isRangeTyped || table.isEmpty())
        return;
    m_isOffering = true;
    ui->edN->setText(QString::number(table.firstNumber()));
    // The last number is included: 20 rows from 101 give 101 to 120.
    ui->edK->setText(QString::number(table.firstNumber() + table.rows() - 1));
    m_isOffering = false;
}

QString PrintTab::numbersOf(CodeTable::RowRange rows) const
{
    const int first = m_state.codeTable.firstNumber();
    // Rows 0 to 19 of a table that starts at 101 become "101-120".
    return QString("%1-%2").arg(first + rows.first).arg(first + rows.last);
}

std::optional<CodeTable::RowRange> PrintTab::chosenRows()
{
    const CodeTable &table = m_state.codeTable;
    // For an empty table this is 0 to -1, and it is returned as it is, without a message.
    const CodeTable::RowRange all{0, table.rows() - 1};
    if (ui->cbView->isChecked() || table.isEmpty()) // then the range is hidden
        return all;
    const int lowest = table.firstNumber();
    // An end that can't be read falls back to that end of the table, so clearing both fields means
    // all codes.
    const int first = toInteger(ui->edN->text()).value_or(lowest);
    const int last = toInteger(ui->edK->text()).value_or(lowest + all.last);
    const CodeTable::RowRange rows = table.rowsWithNumbers(first, last);
    if (rows.isEmpty()) {
        showError(this, QString("В таблице нет кодов с номерами от %1 до %2.\r\nУкажите номера от "
                                "%3 до %4")
                            .arg(first)
                            .arg(last)
                            .arg(lowest)
                            .arg(lowest + all.last));
        ui->edN->setFocus();
        ui->edN->selectAll();
        return std::nullopt;
    }
    // Asked only for a typed range, since an offered one is refilled from the table itself.
    if (m_isRangeTyped && m_isRenumbered &&
        !confirmed(this, "После сортировки или удаления строк коды в таблице получили другие "
                         "номера. Проверьте, те ли это коды, чтобы не напечатать их дважды.\r\n"
                         "\r\nРаспечатать этикетки с номерами " +
                             numbersOf(rows) + "?"))
        return std::nullopt;
    return rows;
}

/// From now on the user knows these numbers.
void PrintTab::rowsPrinted()
{
    // Lets the next renumbering count as a risk even if no range was typed.
    m_wasPrinted = true;
    m_isRenumbered = false;
}
