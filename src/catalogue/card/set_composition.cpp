#include "set_composition.h"

#include <QHeaderView>

SetComposition::SetComposition(QWidget *parent)
    : QTableWidget(0, ColumnCount, parent)
{
    const QString quantity = "Кол-во";
    setHorizontalHeaderLabels({"ГТИН", quantity, "Название"});
    horizontalHeader()->setStretchLastSection(true);
    setColumnWidth(Gtin, fontMetrics().horizontalAdvance(QString(16, u'0')));
    setColumnWidth(Quantity, fontMetrics().horizontalAdvance(quantity) * 3 / 2);
    verticalHeader()->hide();
    setWordWrap(false);
}

QString SetComposition::cell(int row, Column column) const
{
    const QTableWidgetItem *cell = item(row, column);
    return cell ? cell->text().trimmed() : QString();
}

QVector<SetComponent> SetComposition::components() const
{
    QVector<SetComponent> components;
    for (int row = 0; row < rowCount(); ++row) {
        if (!cell(row, Gtin).isEmpty())
            components << SetComponent{cell(row, Gtin), cell(row, Quantity), cell(row, Name)};
    }
    return components;
}

void SetComposition::setComponents(const QVector<SetComponent> &components)
{
    setRowCount(0);
    for (const SetComponent &component : components)
        add(component);
}

void SetComposition::add(const SetComponent &component)
{
    const int row = rowCount();
    insertRow(row);
    setItem(row, Gtin, new QTableWidgetItem(component.gtin));
    setItem(row, Quantity, new QTableWidgetItem(component.quantity));
    setItem(row, Name, new QTableWidgetItem(component.name));
    setCurrentCell(row, Gtin);
}

void SetComposition::replaceCurrent(const SetComponent &component)
{
    if (currentRow() < 0)
        add({});
    const int row = currentRow();
    item(row, Gtin)->setText(component.gtin);
    if (cell(row, Quantity).isEmpty())
        item(row, Quantity)->setText("1");
    item(row, Name)->setText(component.name);
}
