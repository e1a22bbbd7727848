#pragma once

#include <QStyledItemDelegate>

class UpdLineModel;

/// Edits the cells of an invoice: amounts take digits only, rates are chosen, and everything that
/// depends on a cell follows while it is typed.
class LineEditors : public QStyledItemDelegate
{
    Q_OBJECT

public:
    LineEditors(UpdLineModel &lines, QObject *parent);

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;
    void destroyEditor(QWidget *editor, const QModelIndex &index) const override;

private:
    UpdLineModel &m_lines;
};
