/*
 * Turns cards into table rows and rows back into cards. contentsOf() sums up what the cards have,
 * and TableLayout derives the columns from that, the group and a card. rows() then writes one row
 * for each piece of a set, and addCardOfRow() goes the other way, gathering such rows into one
 * card again with the help of setOf(). Both directions go by the order of the columns, so a row
 * must be read with the columns that it was written by.
 */
#include "card_rows.h"

#include "marking_code.h"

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

const TableColumn WordsColumn{SetContents, "Состав набора"};
const TableColumn TotalColumn{SetQuantity, "Всего в наборе", true};

/// The set that has the line's piece; none when the line begins another one.
CatalogueCard *setOf(QVector<CatalogueCard> &cards, const CatalogueCard &line)
{
    // An empty value on either side contradicts nothing, so a line that was only partly filled in
    // still finds its set.
    const auto agrees = [&](const CatalogueCard &set, CardField field) {
        return line[field].isEmpty() || set[field].isEmpty() || line[field] == set[field];
    };
    // A line with a GTIN may find its set anywhere among the cards, so sorted lines needn't be
    // neighbours. The name has to agree as well: the same GTIN under another name begins a new
    // card.
    if (const QString gtin = gtinOf(line[Gtin]); !gtin.isEmpty()) {
        const auto set = std::find_if(cards.begin(), cards.end(), [&](const CatalogueCard &card) {
            return !card.components.isEmpty() && gtinOf(card[Gtin]) == gtin && agrees(card, Name);
        });
        return set == cards.end() ? nullptr : &*set;
    }
    // Without a GTIN only the last card can be the set. A GTIN that is filled in but that gtinOf()
    // can't read begins a card of its own.
    if (!line[Gtin].isEmpty() || cards.isEmpty() || cards.last().components.isEmpty())
        return nullptr;
    CatalogueCard &above = cards.last();
    // Sets that have no GTIN yet are told apart by the rest.
    const bool isSame =
        line[Name].isEmpty() || (above[Gtin].isEmpty() && line[Name] == above[Name] &&
                                 agrees(above, Brand) && agrees(above, TariffCode));
    return isSame ? &above : nullptr;
}
} // namespace

const QVector<TableColumn> &setColumns()
{
    static const QVector<TableColumn> columns = QVector<TableColumn>{{Gtin, "ГТИН набора"},
                                                                     {Name, "Название набора"},
                                                                     {Brand, "Товарный знак"},
                                                                     {TariffCode, "ТН ВЭД"},
                                                                     WordsColumn}
                                                << pieceColumns() << TotalColumn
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
            .onlySets = !cards.isEmpty() && std::all_of(cards.begin(), cards.end(), isSet),
            .words = any([&](const CatalogueCard &card) {
                return isSet(card) && !(card[SetContents] + card[SetQuantity]).isEmpty();
            })};
}

bool isColumnNeeded(const TableColumn &column, const QVector<CatalogueCard> &cards)
{
    return !column.onlyWhenFilled ||
           std::any_of(cards.begin(), cards.end(),
                       [&](const CatalogueCard &card) { return !card[column.field].isEmpty(); });
}

CatalogueCard &addCardOfRow(QVector<CatalogueCard> &cards, const QStringList &row,
                            const QVector<TableColumn> &columns)
{
    CatalogueCard card;
    for (qsizetype i = 0; i < columns.size(); ++i) {
        // Columns without a field are passed over, and value() lets a row be shorter than the
        // columns.
        if (!columns.at(i).field.isEmpty())
            card.set(columns.at(i).field, row.value(i).trimmed());
    }
    // take() removes both values from the card, so they end up in its components and not among its
    // own fields.
    const SetComponent piece{card.values.take(PieceGtin), card.values.take(PieceQuantity), {}};
    const bool hasPiece = !piece.gtin.isEmpty() || !piece.quantity.isEmpty();
    // A row without a piece becomes a card of its own, even if it repeats an earlier one.
    CatalogueCard *set = hasPiece ? setOf(cards, card) : nullptr;
    if (!set) {
        cards << card;
        set = &cards.last();
    }
    // After sorting, the line that tells all of the set may come last.
    for (auto value = card.values.begin(); value != card.values.end(); ++value) {
        // The first filled value wins: a later line adds a missing brand but doesn't replace one
        // that is there.
        if ((*set)[value.key()].isEmpty())
            set->set(value.key(), *value);
    }
    if (hasPiece)
        set->components << piece;
    // The reference points into the vector and may dangle once another card is appended.
    return *set;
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
    // A card without pieces still takes one row; a set of three pieces takes three.
    return std::max(1, int(card.components.size()));
}

// columnsOf() reads the group and the contents, so m_columns has to stay declared after both of
// them.
TableLayout::TableLayout(const WorkbenchGroup &group, const CatalogueCard &first,
                         TableContents contents)
    : m_group(group)
    , m_contents(contents)
    , m_columns(columnsOf(first))
{
}

QVector<TableColumn> TableLayout::columnsOf(const CatalogueCard &card) const
{
    // These columns already include the pieces and the words, so nothing is added to them.
    if (m_contents.onlySets)
        return setColumns();
    QVector<TableColumn> columns = m_group.columns(card);
    if (m_contents.quantities)
        columns.prepend({Quantity, "Количество"});
    if (m_contents.pieces)
        columns << pieceColumns();
    if (m_contents.words)
        columns << WordsColumn << TotalColumn;
    return columns;
}

const QVector<TableColumn> &TableLayout::columnsFor(const QString &heading)
{
    auto columns = m_byHeading.find(heading);
    if (columns == m_byHeading.end()) {
        CatalogueCard card;
        card.set(Heading, heading);
        // Columns are worked out once for each heading, from a card that has nothing but the
        // heading. An insertion may move the stored values, so the returned reference shouldn't be
        // kept over a call with a new heading.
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
            // GTIN and name are repeated in each row of a set, which lets setOf() find the set
            // again after sorting. A set with pieces P and Q gives one row with all its values and
            // P, then one with only GTIN, name and Q.
            const bool isKey = column.field == Gtin || column.field == Name;
            if (column.field == PieceGtin)
                row << piece.gtin;
            else if (column.field == PieceQuantity)
                row << piece.quantity;
            else
                row << (i == 0 || isKey ? card[column.field] : QString());
        }
        rows << row;
    }
    return rows;
}
