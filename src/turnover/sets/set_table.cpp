/*
 * Keeps sets as rows of text: fixed columns first, then one column for each of the goods. sets()
 * reads back what replaceSets() wrote, so the cells are the only store.
 */
#include "set_table.h"

#include <algorithm>

SetTable::SetTable(QObject *parent)
    : GridModel(parent)
{
    setColumns(FirstGoods);
}

QList<GoodsSet> SetTable::sets() const
{
    QList<GoodsSet> sets;
    for (int row = 0; row < rows(); ++row) {
        QStringList goods = this->row(row).mid(FirstGoods);
        // Empty cells are no goods: a set may have fewer than the table has columns for.
        goods.removeAll(QString());
        sets << GoodsSet{.code = {text(row, Identifier), text(row, CheckPart)},
                         .state = text(row, State),
                         .name = text(row, Name),
                         .goods = goods};
    }
    return sets;
}

void SetTable::replaceSets(const QList<GoodsSet> &sets)
{
    std::vector<Row> rows;
    qsizetype mostGoods = 0;
    for (const GoodsSet &set : sets) {
        mostGoods = std::max(mostGoods, set.goods.size());
        rows.push_back(Row{QString::number(rows.size() + 1), set.code.identifier,
                           set.code.checkPart, set.state, set.name} +
                       set.goods);
    }
    // Sets with 2 and 4 goods give 5 + 4 = 9 columns. Without goods the 5 fixed ones remain.
    replaceRows(std::move(rows), FirstGoods + int(mostGoods));
}

QVariant SetTable::data(const QModelIndex &index, int role) const
{
    if (role == Qt::TextAlignmentRole && index.column() == Number)
        return int(Qt::AlignRight | Qt::AlignVCenter);
    return GridModel::data(index, role);
}
