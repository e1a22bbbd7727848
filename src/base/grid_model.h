#pragma once

#include <QAbstractTableModel>
#include <QString>
#include <QStringList>

#include <functional>
#include <vector>

/// A table of texts, made for 150 000 rows.
///
/// An empty table has no rows, but at least one column. Reading outside gives "", writing there
/// does nothing, shrinking discards.
/// Titles are the header's, not a row.
class GridModel : public QAbstractTableModel
{
    Q_OBJECT

public:
    using Row = QStringList; ///< may be shorter than the table is wide

    explicit GridModel(QObject *parent = nullptr);

    QString text(int row, int column) const;
    void setText(int row, int column, const QString &value);
    const Row &row(int row) const;
    /// Writes into a row that is being edited or made, which grows as far as it has to.
    static void put(Row &row, int column, const QString &text);

    int rows() const { return int(m_rows.size()); }
    int columns() const { return m_columns; }
    bool isEmpty() const { return m_rows.empty(); }
    void setRows(int count);
    void setColumns(int count);

    /// Replaces everything but the titles, with one repaint.
    void replaceRows(std::vector<Row> rows, int columns);
    /// Hands all rows over to be edited in place, with one repaint. Views keep the current row.
    void editRows(const std::function<void(std::vector<Row> &rows)> &edit);

    void addRow(const Row &row);
    void deleteRow(int row) { deleteRows(row, row); }
    virtual void deleteRows(int first, int last); ///< the last one included
    void moveRow(int from, int to);
    /// The row that stood at order[i] comes to stand at i.
    void reorderRows(const std::vector<int> &order);
    /// Writes the rows' numbers into column 0.
    void numberRows(int first = 1);

    QString title(int column) const;
    void setTitle(int column, const QString &text);
    void setTitles(const QStringList &titles);

    /// Whether cells can be typed into; none by default.
    void setEditableColumns(const QList<int> &columns);
    const QList<int> &editableColumns() const { return m_editableColumns; }

    /// Makes several changes one: contentChanged() comes when this object goes.
    class OneChange
    {
    public:
        explicit OneChange(GridModel &model);
        ~OneChange();
        OneChange(const OneChange &) = delete;
        OneChange &operator=(const OneChange &) = delete;

    private:
        GridModel &m_model;
    };

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    QVariant headerData(int section, Qt::Orientation orientation,
                        int role = Qt::DisplayRole) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

signals:
    /// Anything in the table changed: cells, rows, order. Once for a bulk change.
    void contentChanged();

private:
    void tellChange();
    void cutRowsToWidth();

    std::vector<Row> m_rows;
    int m_columns = 1;
    QStringList m_titles;
    QList<int> m_editableColumns;
    int m_openChanges = 0;
    bool m_changeToTell = false;
};
