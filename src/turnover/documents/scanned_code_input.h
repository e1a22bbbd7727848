#pragma once

#include <QStyledItemDelegate>

/// Takes marking codes into the cells of a table, typed or from a scanner, which types them too.
/// Of a whole code only the identifier stays.
class ScannedCodeInput : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;

signals:
    /// A code, or an empty cell, was closed with Enter. The next one may follow at once.
    void entered();
    /// Cyrillic letters came: the scanner types with the wrong keyboard layout. The cell is empty.
    void wrongLayout() const;

protected:
    bool eventFilter(QObject *editor, QEvent *event) override;
};
