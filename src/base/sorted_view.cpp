/*
 * Sorts and filters a GridModel through Qt's proxy while the list itself keeps its order. With
 * dynamic sorting off, a changed text moves or hides no row until sort() or setFilter() is called.
 * The numbers in column 0 come from a cache that resets, layout changes, insertions and removals
 * empty, and that data() fills again.
 */
#include "sorted_view.h"

#include "ordering.h"

SortedView::SortedView(GridModel &list, QObject *parent)
    : QSortFilterProxyModel(parent)
    , m_list(list)
{
    setDynamicSortFilter(false); // rows don't jump or vanish while they are worked on
    // Connected before setSourceModel(), so that it runs ahead of the base class's own slot for
    // this signal.
    connect(&list, &GridModel::modelAboutToBeReset, this, [this] {
        m_passes = nullptr;
        sort(-1);
    });
    setSourceModel(&list);

    connect(this, &SortedView::modelReset, this, [this] { m_numbers.clear(); });
    connect(this, &SortedView::layoutChanged, this, [this] { m_numbers.clear(); });
    connect(this, &SortedView::rowsInserted, this, &SortedView::renumber);
    connect(this, &SortedView::rowsRemoved, this, &SortedView::renumber);
}

void SortedView::setFilter(std::function<bool(const GridModel::Row &row)> passes)
{
    m_passes = std::move(passes);
    sort(-1);
    invalidate(); // one change for the views, where invalidateFilter() makes one of each row
}

void SortedView::sortByTitle(int column)
{
    if (sortColumn() < 0)
        sort(column, Qt::AscendingOrder);
    else if (sortOrder() == Qt::AscendingOrder)
        sort(column, Qt::DescendingOrder);
    else
        sort(-1);
}

void SortedView::sort(int column, Qt::SortOrder order)
{
    // One key for each list row, made once here, as lessThan() compares the same row many times.
    // Column 0 needs none.
    if (column > 0) {
        for (int row = 0; row < m_list.rows(); ++row)
            m_keys.push_back(sortKey(m_list.text(row, column)));
    }
    QSortFilterProxyModel::sort(column, order);
    m_keys.clear();
}

// A row out of range makes an invalid index, which maps to another invalid one, whose row() is -1.
int SortedView::listRow(int viewRow) const
{
    return mapToSource(index(viewRow, 0)).row();
}

int SortedView::viewRow(int listRow) const
{
    return mapFromSource(m_list.index(listRow, 0)).row();
}

std::vector<int> SortedView::listRows() const
{
    std::vector<int> rows(rowCount());
    for (int row = 0; row < int(rows.size()); ++row)
        rows[row] = listRow(row);
    return rows;
}

QVariant SortedView::data(const QModelIndex &index, int role) const
{
    if (index.column() != 0 || role != Qt::DisplayRole)
        return QSortFilterProxyModel::data(index, role);
    // Counted in the list's order, so sorting leaves each row its number. With the second of four
    // rows hidden they are 1, 0, 2, 3.
    if (m_numbers.empty()) {
        m_numbers.resize(m_list.rows());
        int number = 0;
        for (int row = 0; row < m_list.rows(); ++row)
            m_numbers[row] = viewRow(row) < 0 ? 0 : ++number;
    }
    return QString::number(m_numbers[listRow(index.row())]);
}

bool SortedView::filterAcceptsRow(int listRow, const QModelIndex &) const
{
    return !m_passes || m_passes(m_list.row(listRow));
}

bool SortedView::lessThan(const QModelIndex &left, const QModelIndex &right) const
{
    if (left.column() == 0)
        return left.row() < right.row();
    // Both indexes belong to the list, as do the positions in m_keys. Outside sort() the keys are
    // gone and are made for each comparison.
    if (!m_keys.empty())
        return m_keys[left.row()] < m_keys[right.row()];
    return sortKey(m_list.text(left.row(), left.column())) <
           sortKey(m_list.text(right.row(), right.column()));
}

void SortedView::renumber()
{
    // A row that comes or goes shifts the numbers behind it, so the views must read the whole
    // column again.
    m_numbers.clear();
    if (rowCount() > 0)
        emit dataChanged(index(0, 0), index(rowCount() - 1, 0));
}
