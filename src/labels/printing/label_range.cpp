#include "label_range.h"

#include "dialogs.h"
#include "typed_number.h"

#include <QLineEdit>

LabelRange::LabelRange(CodeTable &table, const Fields &fields, QWidget *parent)
    : QObject(parent)
    , m_table(table)
    , m_fields(fields)
    , m_widget(parent)
{
    connect(m_fields.tableStart, &QLineEdit::editingFinished, this, &LabelRange::numberTable);
    connect(&table, &CodeTable::sourceChanged, this, &LabelRange::tableLoaded);
    connect(&table, &CodeTable::contentChanged, this, &LabelRange::offerAll);
    connect(&table, &CodeTable::firstNumberChanged, this, [this](int first) {
        m_fields.tableStart->setText(QString::number(first));
        offerAll();
    });
    connect(&table, &CodeTable::renumbered, this,
            [this] { m_isRenumbered = m_wasPrinted || m_isTyped; });
    for (const QLineEdit *end : {m_fields.first, m_fields.last}) {
        connect(end, &QLineEdit::textChanged, this,
                [this] { m_isTyped = m_isTyped || !m_isOffering; });
    }
}

void LabelRange::numberTable()
{
    if (m_fields.tableStart->text().isEmpty())
        m_fields.tableStart->setText("1");
    const std::optional<int> first = toCount(m_fields.tableStart->text());
    if (first && *first != m_table.firstNumber())
        m_table.setFirstNumber(*first);
}

void LabelRange::tableLoaded()
{
    m_fields.tableStart->setText(QString::number(m_table.firstNumber()));
    m_isTyped = m_wasPrinted = m_isRenumbered = false;
    offerAll();
}

/// Offers all codes of the table, unless the user has named others.
void LabelRange::offerAll()
{
    if (m_isTyped || m_table.isEmpty())
        return;
    m_isOffering = true;
    m_fields.first->setText(QString::number(m_table.firstNumber()));
    m_fields.last->setText(QString::number(m_table.firstNumber() + m_table.rows() - 1));
    m_isOffering = false;
}

QString LabelRange::numbersOf(CodeTable::RowRange rows) const
{
    const int first = m_table.firstNumber();
    return QString("%1-%2").arg(first + rows.first).arg(first + rows.last);
}

std::optional<CodeTable::RowRange> LabelRange::chosen()
{
    if (m_table.isEmpty())
        return all();
    for (QLineEdit *end : {m_fields.first, m_fields.last}) {
        if (end->text().isEmpty() || toCount(end->text()))
            continue;
        showError(m_widget, "Номер этикетки должен быть целым числом, а не " + end->text());
        end->setFocus();
        return std::nullopt;
    }
    const int lowest = m_table.firstNumber();
    const int highest = lowest + m_table.rows() - 1;
    const int first = toCount(m_fields.first->text()).value_or(lowest);
    const int last = toCount(m_fields.last->text()).value_or(highest);
    const CodeTable::RowRange rows = m_table.rowsWithNumbers(first, last);
    if (rows.isEmpty()) {
        showError(m_widget, QString("В таблице нет кодов с номерами от %1 до %2.\r\nУкажите номера "
                                    "от %3 до %4")
                                .arg(first)
                                .arg(last)
                                .arg(lowest)
                                .arg(highest));
        m_fields.first->setFocus();
        m_fields.first->selectAll();
        return std::nullopt;
    }
    if (m_isTyped && m_isRenumbered &&
        !confirmed(m_widget, "После сортировки или удаления строк коды в таблице получили другие "
                             "номера. Проверьте, те ли это коды, чтобы не напечатать их дважды.\r\n"
                             "\r\nРаспечатать этикетки с номерами " +
                                 numbersOf(rows) + "?"))
        return std::nullopt;
    return rows;
}

void LabelRange::printed()
{
    m_wasPrinted = true;
    m_isRenumbered = false;
}
