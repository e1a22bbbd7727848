#pragma once

#include <QElapsedTimer>
#include <QStyledItemDelegate>

#include <optional>

class QKeyEvent;
class StringGrid;

/// Takes marking codes into the cells of a table: typed, from a scanner, which types them too, or
/// pasted, each line into a row of its own. Of a whole code only the identifier stays, unless the
/// table has a column for the check part. What may not be the code that was scanned is refused with
/// a message.
class ScannedCodeInput : public QStyledItemDelegate
{
    Q_OBJECT

public:
    explicit ScannedCodeInput(StringGrid *grid, std::optional<int> checkPartColumn = {});

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;

signals:
    /// A code was closed with Enter or Tab, an empty cell with Enter, or codes were pasted. The
    /// next one may follow at once.
    void entered();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    std::optional<int> put(const QString &text, const QModelIndex &first) const;
    void take(const QString &text);
    void refuse(const QString &reason) const;
    bool closesAgain(const QKeyEvent &key) const;

    StringGrid &m_grid;
    QElapsedTimer m_sinceCode;
    const std::optional<int> m_checkPartColumn;
};
