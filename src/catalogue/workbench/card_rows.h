#pragma once

#include "workbench_group.h"

// Cards as rows of the table, and back, by the group's columns. The pieces of a set stand in rows
// of their own; the first one stands beside the set itself.

/// A piece of a set: only rows have these.
namespace CardFields
{
inline constexpr CardField PieceGtin{"pieceGtin"};
inline constexpr CardField PieceQuantity{"pieceQuantity"};
} // namespace CardFields

/// What the cards of a table have that not all cards do: it brings columns of its own.
struct TableContents {
    /// A client's order: its rows begin with quantities, though one may lack its own.
    bool quantities = false;
    bool pieces = false;   ///< of sets
    bool onlySets = false; ///< which have the columns of the set template, whatever the group
    bool words = false;    ///< sets are described in words

    bool operator==(const TableContents &) const = default;
};
TableContents contentsOf(const QVector<CatalogueCard> &cards);

/// Of the table that has nothing but sets.
const QVector<TableColumn> &setColumns();

/// Columns for values that few cards have are only shown while one of the cards has it.
bool isColumnNeeded(const TableColumn &column, const QVector<CatalogueCard> &cards);

/// Adds the card of a row, or only a piece to its set: users sort and fill down the lines of sets.
CatalogueCard &addCardOfRow(QVector<CatalogueCard> &cards, const QStringList &row,
                  const QVector<TableColumn> &columns);

/// The rows of one table. Cards of different headings may stand in it, linen between clothing: each
/// has its own values in the columns of the first one, and none is left out.
class TableLayout
{
public:
    TableLayout(const WorkbenchGroup &group, const CatalogueCard &first, TableContents contents);

    const QVector<TableColumn> &columns() const { return m_columns; }
    /// The same columns as cards of that heading fill them.
    const QVector<TableColumn> &columnsFor(const QString &heading);
    QList<QStringList> rows(const CatalogueCard &card);

private:
    QVector<TableColumn> columnsOf(const CatalogueCard &card) const;

    const WorkbenchGroup &m_group;
    TableContents m_contents;
    QVector<TableColumn> m_columns;
    QHash<QString, QVector<TableColumn>> m_byHeading;
};

int rowsOf(const CatalogueCard &card);

/// Where the columns have a value; -1 when they haven't.
int columnOf(CardField field, const QVector<TableColumn> &columns);
