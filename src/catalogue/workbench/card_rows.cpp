#include "card_rows.h"

#include <algorithm>

bool hasQuantities(const QVector<CatalogueCard> &cards)
{
    return std::any_of(cards.begin(), cards.end(), [](const CatalogueCard &card) {
        return !card[CardFields::Quantity].isEmpty();
    });
}

bool isColumnNeeded(const TableColumn &column, const QVector<CatalogueCard> &cards)
{
    return !column.onlyWhenFilled ||
           std::any_of(cards.begin(), cards.end(),
                       [&](const CatalogueCard &card) { return !card[column.field].isEmpty(); });
}

QStringList cardRow(const CatalogueCard &card, const QVector<TableColumn> &columns)
{
    QStringList row;
    for (const TableColumn &column : columns)
        row << card[column.field];
    return row;
}

CatalogueCard cardOfRow(const QStringList &row, const QVector<TableColumn> &columns)
{
    CatalogueCard card;
    for (qsizetype i = 0; i < columns.size(); ++i) {
        if (!columns.at(i).field.isEmpty())
            card.set(columns.at(i).field, row.value(i).trimmed());
    }
    return card;
}

int columnOf(CardField field, const QVector<TableColumn> &columns)
{
    const auto found = std::find_if(columns.begin(), columns.end(), [&](const TableColumn &column) {
        return column.field == field;
    });
    return found == columns.end() ? -1 : int(found - columns.begin());
}

TableLayout::TableLayout(const WorkbenchGroup &group, const CatalogueCard &first,
                         bool hasQuantities)
    : m_group(group)
    , m_hasQuantities(hasQuantities)
    , m_columns(columnsOf(first))
{
}

QVector<TableColumn> TableLayout::columnsOf(const CatalogueCard &card) const
{
    QVector<TableColumn> columns = m_group.columns(card);
    if (m_hasQuantities)
        columns.prepend({CardFields::Quantity, "Количество"});
    return columns;
}

const QVector<TableColumn> &TableLayout::columnsFor(const QString &heading)
{
    auto columns = m_byHeading.find(heading);
    if (columns == m_byHeading.end()) {
        CatalogueCard card;
        card.set(CardFields::Heading, heading);
        columns = m_byHeading.insert(heading, columnsOf(card));
    }
    return *columns;
}

QStringList TableLayout::row(const CatalogueCard &card)
{
    return cardRow(card, columnsFor(card[CardFields::Heading]));
}
