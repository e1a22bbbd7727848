#include "line_editors.h"

#include "fields.h"
#include "money.h"
#include "upd_line_model.h"

#include <QComboBox>
#include <QLineEdit>

namespace
{
const char *const filledProperty = "filled";

bool isAmount(int column)
{
    using Column = UpdLineModel::Column;
    static const QList<int> amounts = {Column::Quantity, Column::Price, Column::Cost, Column::Vat,
                                       Column::Sum};
    return amounts.contains(column);
}
} // namespace

LineEditors::LineEditors(UpdLineModel &lines, QObject *parent)
    : QStyledItemDelegate(parent)
    , m_lines(lines)
{
}

QWidget *LineEditors::createEditor(QWidget *parent, const QStyleOptionViewItem &,
                                   const QModelIndex &index) const
{
    const QPersistentModelIndex cell(index);
    if (index.column() == UpdLineModel::VatRate) {
        auto *rates = new QComboBox(parent);
        rates->addItems(vatRates());
        connect(rates, &QComboBox::activated, this, [this, rates] {
            auto *self = const_cast<LineEditors *>(this);
            emit self->commitData(rates);
            emit self->closeEditor(rates);
        });
        connect(rates, &QComboBox::highlighted, this,
                [this, cell, rates](int rate) { m_lines.preview(cell, rates->itemText(rate)); });
        return rates;
    }
    auto *field = new QLineEdit(parent);
    field->setFrame(false);
    if (isAmount(index.column())) {
        field->setAlignment(Qt::AlignRight);
        if (index.column() == UpdLineModel::Quantity)
            keepDecimal(field, ',');
        else
            keepPrice(field);
        connect(field, &QLineEdit::textEdited, this,
                [this, cell](const QString &text) { m_lines.preview(cell, text); });
    }
    return field;
}

/// Once: the sheet changes with every key, but what is being typed stays.
void LineEditors::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    if (editor->property(filledProperty).toBool())
        return;
    editor->setProperty(filledProperty, true);
    const QString text = index.data(Qt::EditRole).toString();
    if (auto *rates = qobject_cast<QComboBox *>(editor))
        rates->setCurrentIndex(rates->findText(text));
    else if (auto *field = qobject_cast<QLineEdit *>(editor))
        field->setText(text);
}

void LineEditors::setModelData(QWidget *editor, QAbstractItemModel *model,
                               const QModelIndex &index) const
{
    if (const auto *rates = qobject_cast<QComboBox *>(editor)) {
        if (rates->currentIndex() >= 0)
            model->setData(index, rates->currentText());
    } else if (const auto *field = qobject_cast<QLineEdit *>(editor)) {
        model->setData(index, field->text());
    }
}

void LineEditors::destroyEditor(QWidget *editor, const QModelIndex &index) const
{
    m_lines.endPreview();
    QStyledItemDelegate::destroyEditor(editor, index);
}
