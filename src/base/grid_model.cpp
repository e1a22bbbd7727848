/*
 * Keeps a table of texts in rows that may be shorter than the table is wide, and announces changes
 * to Qt's views in the form they need: begin and end calls around a new row or column count,
 * dataChanged() for cells, layoutChanged() for a new order. Changes of content end in
 * tellChange(), which emits contentChanged() or, while a OneChange lives, only notes that it is
 * due. Setting titles goes past it and reports to the header alone.
 */
#include "grid_model.h"

#include <algorithm>

GridModel::GridModel(QObject *parent)
    : QAbstractTableModel(parent)
{
}

QString GridModel::text(int row, int column) const
{
    if (row < 0 || row >= rows() || column < 0 || column >= m_columns)
        return {};
    return m_rows[row].value(column);
}

void GridModel::setText(int row, int column, const QString &value)
{
    // An unchanged text returns here, so it causes no signal, and writing "" past the end of a
    // short row doesn't lengthen it.
    if (row < 0 || row >= rows() || column < 0 || column >= m_columns || text(row, column) == value)
        return;
    Row &cells = m_rows[row];
    if (column >= cells.size())
        cells.resize(column + 1);
    cells[column] = value;
    emit dataChanged(index(row, column), index(row, column));
    tellChange();
}

void GridModel::put(Row &row, int column, const QString &text)
{
    // An empty text past the row's end is not stored, because reading there gives "" anyway. The
    // table's width is unknown here; editRows() and replaceRows() cut what sticks out.
    if (column < 0 || (column >= row.size() && text.isEmpty()))
        return;
    if (column >= row.size())
        row.resize(column + 1);
    row[column] = text;
}

const GridModel::Row &GridModel::row(int row) const
{
    // A reference is returned, so the empty row has to outlive the call. A reference to a real row
    // holds only until the rows change.
    static const Row none;
    return row >= 0 && row < rows() ? m_rows[row] : none;
}

void GridModel::setRows(int count)
{
    const int before = rows();
    count = std::max(count, 0);
    if (count > before) {
        beginInsertRows({}, before, count - 1);
        m_rows.resize(count);
        endInsertRows();
        tellChange();
    } else {
        // The qualified name goes past an override in a derived class. An unchanged count ends
        // here too: with 5 rows this is deleteRows(5, 4), which does nothing.
        GridModel::deleteRows(count, before - 1);
    }
}

void GridModel::setColumns(int count)
{
    const int before = m_columns;
    count = std::max(count, 1);
    if (count == before)
        return;
    if (count > before) {
        beginInsertColumns({}, before, count - 1);
        m_columns = count;
        endInsertColumns();
    } else {
        beginRemoveColumns({}, count, before - 1);
        m_columns = count;
        // The cells are really discarded, so that widening the table again shows empty columns and
        // not the old texts.
        cutRowsToWidth();
        m_titles = m_titles.mid(0, count);
        endRemoveColumns();
    }
    tellChange();
}

void GridModel::replaceRows(std::vector<Row> rows, int columns)
{
    beginResetModel();
    m_rows = std::move(rows);
    m_columns = std::max(columns, 1);
    cutRowsToWidth();
    endResetModel();
    tellChange();
}

void GridModel::numberRows(int first)
{
    editRows([first](std::vector<Row> &rows) {
        int number = first;
        for (Row &row : rows) {
            // A row may have no cells at all, and front() needs one.
            if (row.isEmpty())
                row.resize(1);
            row.front() = QString::number(number++);
        }
    });
}

void GridModel::editRows(const std::function<void(std::vector<Row> &rows)> &edit)
{
    const int before = rows();
    edit(m_rows);
    const int after = rows();

    // Views have to hear of a new row count before they meet it.
    if (after < before) {
        // The rows are gone already, but beginRemoveRows() has to be called while the model still
        // has its old count. After a cut from 10 to 7 rows the vector is padded to 10, rows 7 to 9
        // are announced, and then it is cut again.
        m_rows.resize(before);
        beginRemoveRows({}, after, before - 1);
        m_rows.resize(after);
        endRemoveRows();
    } else if (after > before) {
        // The new rows are set aside, so that the model has its old count again when
        // beginInsertRows() is called.
        std::vector<Row> added(std::make_move_iterator(m_rows.begin() + before),
                               std::make_move_iterator(m_rows.end()));
        m_rows.resize(before);
        beginInsertRows({}, before, after - 1);
        std::move(added.begin(), added.end(), std::back_inserter(m_rows));
        endInsertRows();
    }
    cutRowsToWidth();
    // Nobody knows which rows the edit touched, so all of them are reported as changed.
    if (after > 0)
        emit dataChanged(index(0, 0), index(after - 1, m_columns - 1));
    tellChange();
}

void GridModel::addRow(const Row &row)
{
    beginInsertRows({}, rows(), rows());
    m_rows.push_back(row.mid(0, m_columns));
    endInsertRows();
    tellChange();
}

void GridModel::deleteRows(int first, int last)
{
    first = std::max(first, 0);
    last = std::min(last, rows() - 1);
    if (first > last)
        return;
    beginRemoveRows({}, first, last);
    m_rows.erase(m_rows.begin() + first, m_rows.begin() + last + 1);
    endRemoveRows();
    tellChange();
}

void GridModel::moveRow(int from, int to)
{
    if (from == to || from < 0 || to < 0 || from >= rows() || to >= rows())
        return;
    // Qt wants the row before which the moved one lands, counted before the move: from 2 to 5 it
    // is told 6, from 5 to 2 it is told 2.
    beginMoveRows({}, from, from, {}, to > from ? to + 1 : to);
    const auto begin = m_rows.begin();
    if (to > from)
        std::rotate(begin + from, begin + from + 1, begin + to + 1);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
    endMoveRows();
    tellChange();
}

void GridModel::reorderRows(const std::vector<int> &order)
{
    // The order has to name each row exactly once. Rows are moved out of the old table, so a
    // repeated number would find an emptied one.
    Q_ASSERT(int(order.size()) == rows());
    emit layoutAboutToBeChanged({}, VerticalSortHint);

    std::vector<Row> sorted;
    sorted.reserve(order.size());
    std::vector<int> newPlace(order.size());
    for (const int from : order) {
        // The inverse of the order, needed to move the indexes: order {2, 0, 1} gives newPlace {1,
        // 2, 0}.
        newPlace[from] = int(sorted.size());
        sorted.push_back(std::move(m_rows[from]));
    }
    m_rows = std::move(sorted);

    // Selections and the current cell hang on persistent indexes, which would otherwise stay at
    // their old row numbers and point to other rows.
    const QModelIndexList before = persistentIndexList();
    QModelIndexList after;
    after.reserve(before.size());
    for (const QModelIndex &old : before)
        after.append(index(newPlace[old.row()], old.column()));
    changePersistentIndexList(before, after);

    emit layoutChanged({}, VerticalSortHint);
    tellChange();
}

QString GridModel::title(int column) const
{
    return m_titles.value(column);
}

void GridModel::setTitle(int column, const QString &text)
{
    if (column < 0 || column >= m_columns)
        return;
    if (column >= m_titles.size())
        m_titles.resize(column + 1);
    m_titles[column] = text;
    emit headerDataChanged(Qt::Horizontal, column, column);
}

void GridModel::setTitles(const QStringList &titles)
{
    m_titles = titles;
    emit headerDataChanged(Qt::Horizontal, 0, m_columns - 1);
}

void GridModel::setEditableColumns(const QList<int> &columns)
{
    m_editableColumns = columns;
}

int GridModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : rows();
}

int GridModel::columnCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : m_columns;
}

QVariant GridModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid() || (role != Qt::DisplayRole && role != Qt::EditRole))
        return {};
    return text(index.row(), index.column());
}

bool GridModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    if (role != Qt::EditRole || !(flags(index) & Qt::ItemIsEditable))
        return false;
    setText(index.row(), index.column(), value.toString());
    // True also when the text was the same and nothing was emitted.
    return true;
}

QVariant GridModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (role != Qt::DisplayRole)
        return {};
    return orientation == Qt::Horizontal ? title(section) : QString::number(section + 1);
}

Qt::ItemFlags GridModel::flags(const QModelIndex &index) const
{
    Qt::ItemFlags flags = QAbstractTableModel::flags(index);
    if (index.isValid() && m_editableColumns.contains(index.column()))
        flags |= Qt::ItemIsEditable;
    return flags;
}

void GridModel::tellChange()
{
    // With a OneChange open this only sets the flag; otherwise it clears the flag and emits.
    m_changeToTell = m_openChanges > 0;
    if (!m_changeToTell)
        emit contentChanged();
}

void GridModel::cutRowsToWidth()
{
    for (Row &cells : m_rows) {
        if (cells.size() > m_columns)
            cells.resize(m_columns);
    }
}

GridModel::OneChange::OneChange(GridModel &model)
    : m_model(model)
{
    ++m_model.m_openChanges;
}

GridModel::OneChange::~OneChange()
{
    // The count goes down first, so that tellChange() emits now. Of nested objects only the
    // outermost gets this far, and without a change in between nothing is emitted.
    if (--m_model.m_openChanges == 0 && m_model.m_changeToTell)
        m_model.tellChange();
}
