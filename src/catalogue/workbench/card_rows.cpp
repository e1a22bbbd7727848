#include "card_rows.h"

#include <algorithm>

using namespace CardFields;

namespace
{
const QVector<TableColumn> &pieceColumns()
{
    static const QVector<TableColumn> columns{{PieceGtin, "ГТИН в составе набора"},
                                              {PieceQuantity, "Количество в наборе"}};
    return columns;
}
} // namespace

const QVector<TableColumn> &setColumns()
{
    static const QVector<TableColumn> columns = QVector<TableColumn>{{Gtin, "ГТИН набора"},
                                                                     {Name, "Название набора"},
                                                                     {Brand, "Товарный знак"},
                                                                     {TariffCode, "ТН ВЭД"},
                                                                     {SetContents, "Состав набора"}}
                                                << pieceColumns()
                                                << TableColumn{GoodId, "Id в каталоге", true}
                                                << TableColumn{Status, "", true};
    return columns;
}

TableContents contentsOf(const QVector<CatalogueCard> &cards)
{
    const auto any = [&](auto has) { return std::any_of(cards.begin(), cards.end(), has); };
    const auto isSet = [](const CatalogueCard &card) { return card.kind() == CardKind::Set; };
    return {.quantities = any([](const CatalogueCard &card) { return !card[Quantity].isEmpty(); }),
            .pieces = any([](const CatalogueCard &card) { return !card.components.isEmpty(); }),
            .onlySets = !cards.isEmpty() && std::all_of(cards.begin(), cards.end(), isSet)};
}

bool isColumnNeeded(const TableColumn &column, const QVector<CatalogueCard> &cards)
{
    return !column.onlyWhenFilled ||
           std::any_of(cards.begin(), cards.end(),
                       [&](const CatalogueCard &card) { return !card[column.field].isEmpty(); });
}

void addCardOfRow(QVector<CatalogueCard> &cards, const QStringList &row,
                  const QVector<TableColumn> &columns)
{
    CatalogueCard card;
    for (qsizetype i = 0; i < columns.size(); ++i) {
        if (!columns.at(i).field.isEmpty())
            card.set(columns.at(i).field, row.value(i).trimmed());
    }
    const SetComponent piece{card.values.take(PieceGtin), card.values.take(PieceQuantity), {}};
    const bool hasPiece = !piece.gtin.isEmpty() || !piece.quantity.isEmpty();
    const bool goesOn = hasPiece && card[Name].isEmpty() && card[Gtin].isEmpty() &&
                        !cards.isEmpty() && !cards.last().components.isEmpty();
    if (!goesOn)
        cards << card;
    if (hasPiece)
        cards.last().components << piece;
}

int columnOf(CardField field, const QVector<TableColumn> &columns)
{
    const auto found = std::find_if(columns.begin(), columns.end(), [&](const TableColumn &column) {
        return column.field == field;
    });
    return found == columns.end() ? -1 : int(found - columns.begin());
}

int rowsOf(const CatalogueCard &card)
{
    return std::max(1, int(card.components.size()));
}

TableLayout::TableLayout(const WorkbenchGroup &group, const CatalogueCard &first,
                         TableContents contents)
    : m_group(group)
    , m_contents(contents)
    , m_columns(columnsOf(first))
{
}

QVector<TableColumn> TableLayout::columnsOf(const CatalogueCard &card) const
{
    if (m_contents.onlySets)
        return setColumns();
    QVector<TableColumn> columns = m_group.columns(card);
    if (m_contents.quantities)
        columns.prepend({Quantity, "Количество"});
    if (m_contents.pieces)
        columns << pieceColumns();
    return columns;
}

const QVector<TableColumn> &TableLayout::columnsFor(const QString &heading)
{
    auto columns = m_byHeading.find(heading);
    if (columns == m_byHeading.end()) {
        CatalogueCard card;
        card.set(Heading, heading);
        columns = m_byHeading.insert(heading, columnsOf(card));
    }
    return *columns;
}

QList<QStringList> TableLayout::rows(const CatalogueCard &card)
{
    const QVector<TableColumn> &columns = columnsFor(card[Heading]);
    QList<QStringList> rows;
    for (int i = 0; i < rowsOf(card); ++i) {
        const SetComponent piece = card.components.value(i);
        QStringList row;
        for (const TableColumn &column : columns) {
            if (column.field == PieceGtin)
                row << piece.gtin;
            else if (column.field == PieceQuantity)
                row << piece.quantity;
            else
                row << (i == 0 ? card[column.field] : QString());
        }
        rows << row;
    }
    return rows;
}
