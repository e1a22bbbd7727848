#include "card_rows.h"

#include <algorithm>

QVector<TableColumn> tableColumns(const WorkbenchGroup &group, const CatalogueCard &first)
{
    QVector<TableColumn> columns = group.columns(first);
    if (!first[CardFields::Quantity].isEmpty())
        columns.prepend({CardFields::Quantity, "Количество"});
    return columns;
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

TableLayout::TableLayout(const WorkbenchGroup &group, const CatalogueCard &first)
    : m_group(group)
    , m_quantity(first[CardFields::Quantity])
    , m_columns(tableColumns(group, first))
{
}

const QVector<TableColumn> &TableLayout::columnsFor(const QString &heading)
{
    auto columns = m_byHeading.find(heading);
    if (columns == m_byHeading.end()) {
        CatalogueCard card;
        card.set(CardFields::Heading, heading);
        card.set(CardFields::Quantity, m_quantity);
        columns = m_byHeading.insert(heading, tableColumns(m_group, card));
    }
    return *columns;
}

QStringList TableLayout::row(const CatalogueCard &card)
{
    return cardRow(card, columnsFor(card[CardFields::Heading]));
}
