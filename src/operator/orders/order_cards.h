#pragma once

#include "grid_model.h"

#include <QHash>

struct CardList;
struct OrderGroup;
struct OrderLine;
struct ProductGroup;

/// The participant's described goods, from which orders take names. The journal lists them only at
/// times, so they are kept here.
class OrderCards
{
public:
    static constexpr int Gtin = 1; ///< column of the journal

    /// The rows of the journal while it lists the group's goods.
    void take(const GridModel &list, const ProductGroup &group);

    bool isEmpty() const { return m_gtins.isEmpty(); }
    const QStringList &gtins() const { return m_gtins; }

    /// Fills in what the line does not tell yet of the goods.
    void describe(OrderLine &line, const OrderGroup &group) const;

    /// What the card says that is marked with a code; empty without a card.
    QString codeType(const QString &gtin) const;

private:
    QStringList m_gtins;
    QHash<QString, GridModel::Row> m_cards;
    const CardList *m_columns = nullptr; ///< what the cards' cells mean
};

/// Puts a mark on the listed goods that are in the order, by which the journal colours them.
void markOrdered(GridModel &list, const GridModel &orders);
