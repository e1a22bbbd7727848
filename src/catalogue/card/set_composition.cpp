#include "set_composition.h"

#include "marking_code.h"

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
        if (!cell(row, Gtin).isEmpty() || !cell(row, Quantity).isEmpty())
            components << SetComponent{cell(row, Gtin), cell(row, Quantity), cell(row, Name)};
    }
    return components;
}

void SetComposition::endTyping()
{
    if (QWidget *cell = indexWidget(currentIndex())) {
        commitData(cell);
        closeEditor(cell, QAbstractItemDelegate::NoHint);
    }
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

void SetComposition::addOneOf(const SetComponent &component)
{
    endTyping();
    int row = 0;
    while (row < rowCount() && gtinOf(cell(row, Gtin)) != gtinOf(component.gtin))
        ++row;
    if (row < rowCount()) {
        item(row, Quantity)->setText(QString::number(cell(row, Quantity).toInt() + 1));
        setCurrentCell(row, Gtin);
        return;
    }
    for (row = 0; row < rowCount() && !cell(row, Gtin).isEmpty();)
        ++row;
    if (row == rowCount())
        add({});
    item(row, Quantity)->setText("1");
    item(row, Name)->setText(component.name);
    item(row, Gtin)->setText(component.gtin);
}
