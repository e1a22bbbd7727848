#include "order_cards.h"

#include "group_description.h"
#include "journal.h"
#include "order_table.h"

#include <QSet>

void OrderCards::take(const GridModel &list, const ProductGroup &group)
{
    m_columns = &descriptionOf(group).cards;
    m_gtins.clear();
    m_cards.clear();
    for (int row = 0; row < list.rows(); ++row) {
        const QString gtin = list.text(row, Gtin);
        if (gtin.isEmpty() || m_cards.contains(gtin))
            continue;
        m_gtins << gtin;
        m_cards.insert(gtin, list.row(row));
    }
}

void OrderCards::describe(OrderLine &line, const OrderGroup &group) const
{
    const GridModel::Row card = m_cards.value(line.gtin);
    const auto told = [&](CardRole role) {
        return m_columns ? card.value(m_columns->columnOf(role)) : QString();
    };
    if (line.name.isEmpty())
        line.name = told(CardRole::Name);
    line.details.resize(group.details.size());
    for (qsizetype i = 0; i < group.details.size(); ++i) {
        if (line.details.at(i).isEmpty())
            line.details[i] = told(group.details.at(i).role);
    }
}

QString OrderCards::codeType(const QString &gtin) const
{
    const auto card = m_cards.constFind(gtin);
    if (card == m_cards.constEnd())
        return {};
    if (card->value(m_columns->columnOf(CardRole::PackageType)) == "inner-pack")
        return CodeType::GroupPack;
    return card->value(m_columns->columnOf(CardRole::IsSet)) == "true" ? CodeType::Set
                                                                       : CodeType::Unit;
}

void markOrdered(GridModel &list, const GridModel &orders)
{
    QSet<QString> ordered;
    for (int row = 0; row < orders.rows(); ++row)
        ordered << orders.text(row, OrderTable::Gtin);
    ordered.remove({});
    const GridModel::OneChange change(list);
    for (int row = 0; row < list.rows(); ++row)
        list.setText(row, Journal::Ordered,
                     ordered.contains(list.text(row, OrderCards::Gtin)) ? QString("1") : QString());
}
