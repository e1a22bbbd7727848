#pragma once

#include "goods_set.h"
#include "grid_model.h"

/// The sets that are to be formed (`sgNabor`), as wide as the one with most goods.
class SetTable : public GridModel
{
    Q_OBJECT

public:
    enum Column { Number, Identifier, CheckPart, State, Name, FirstGoods };

    explicit SetTable(QObject *parent = nullptr);

    QList<GoodsSet> sets() const;
    void replaceSets(const QList<GoodsSet> &sets);
    void clearSets() { replaceSets({}); }

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
};
