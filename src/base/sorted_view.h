#pragma once

#include "grid_model.h"

#include <QSortFilterProxyModel>

/// A list as the user sees it: sorted by a column, and only the rows that pass a filter. Whoever
/// works with the list itself keeps his rows, whatever is clicked meanwhile.
///
/// A StringGrid that shows it sorts by clicks on the titles. Column 0 numbers the rows that pass.
class SortedView : public QSortFilterProxyModel
{
    Q_OBJECT

public:
    explicit SortedView(GridModel &list, QObject *parent = nullptr);

    /// Shows only the rows that pass, in the list's own order; nothing shows all, as does a new
    /// list. Rows that change later stay shown or hidden until the next filter.
    void setFilter(std::function<bool(const GridModel::Row &row)> passes);

    /// Up, down and back to the list's own order in turn.
    void sortByTitle(int column);

    void sort(int column, Qt::SortOrder order = Qt::AscendingOrder) override;

    // Rows of the list and of the view; -1 for none.
    int listRow(int viewRow) const;
    int viewRow(int listRow) const;
    /// Rows of the list from top to bottom as they are shown.
    std::vector<int> listRows() const;

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;

protected:
    bool filterAcceptsRow(int listRow, const QModelIndex &parent) const override;
    bool lessThan(const QModelIndex &left, const QModelIndex &right) const override;

private:
    void renumber();

    const GridModel &m_list;
    std::function<bool(const GridModel::Row &row)> m_passes;
    std::vector<QByteArray> m_keys;     ///< what is compared, while it is being sorted
    mutable std::vector<int> m_numbers; ///< of the list's rows; made when first asked for
};
