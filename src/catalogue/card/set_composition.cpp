/*
 * Keeps a set's components in a table of text cells that users edit and other code fills or reads.
 * Each cell is edited through CellInput, which restricts typing and tidies quantities as they are
 * stored. While an editor is open, its text is not yet in the table's items, so endTyping() has to
 * come before components(); addOneOf() calls it itself.
 */
#include "set_composition.h"

#include "fields.h"
#include "marking_code.h"
#include "typed_number.h"

#include <QHeaderView>
#include <QLineEdit>
#include <QStyledItemDelegate>

/// Numbers come into the cells as into fields.
class SetComposition::CellInput : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override
    {
        QWidget *editor = QStyledItemDelegate::createEditor(parent, option, index);
        auto *field = qobject_cast<QLineEdit *>(editor);
        if (field && index.column() == Gtin)
            keepDigits(field, 14);
        else if (field && index.column() == Quantity)
            keepCount(field, 3);
        return editor;
    }

    /// Tab and commands take a cell before its editor has been left.
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override
    {
        QStyledItemDelegate::setModelData(editor, model, index);
        // The base class has stored the typed text by now, so the index already gives it. A text
        // that toCount() can't read stays in the cell as it was typed.
        const std::optional<int> count = toCount(index.data().toString());
        if (index.column() == Quantity && count)
            model->setData(index, QString::number(*count));
    }
};

SetComposition::SetComposition(QWidget *parent)
    : QTableWidget(0, ColumnCount, parent)
{
    const QString quantity = "Кол-во";
    setHorizontalHeaderLabels({"ГТИН", quantity, "Название"});
    horizontalHeader()->setStretchLastSection(true);
    setColumnWidth(Gtin, fontMetrics().horizontalAdvance(QString(16, u'0')));
    setColumnWidth(Quantity, fontMetrics().horizontalAdvance(quantity) * 3 / 2);
    verticalHeader()->hide();
    setItemDelegate(new CellInput(this));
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
        // A quantity without a GTIN is enough to keep a row; a row with only a name is left out.
        if (!cell(row, Gtin).isEmpty() || !cell(row, Quantity).isEmpty())
            components << SetComponent{cell(row, Gtin), cell(row, Quantity), cell(row, Name)};
    }
    return components;
}

void SetComposition::endTyping()
{
    // While a cell is being edited, indexWidget() gives its editor, otherwise null. The commit has
    // to come first, because closing with NoHint alone would drop the typed text.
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
    // Empty values get items too: addOneOf() uses item() on its rows without a test for null.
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
        // An empty or unreadable quantity counts as 0 and becomes "1"; "2" becomes "3".
        item(row, Quantity)->setText(QString::number(cell(row, Quantity).toInt() + 1));
        setCurrentCell(row, Gtin);
        return;
    }
    // The GTIN alone decides whether a line is free; a quantity or name left in it is overwritten
    // below.
    for (row = 0; row < rowCount() && !cell(row, Gtin).isEmpty();)
        ++row;
    if (row == rowCount())
        add({});
    item(row, Quantity)->setText("1");
    item(row, Name)->setText(component.name);
    item(row, Gtin)->setText(component.gtin);
}
