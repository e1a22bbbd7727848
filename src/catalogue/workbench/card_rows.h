#pragma once

#include "workbench_group.h"

// Cards as rows of the table, and back, by the group's columns.

/// Whether this is a client's order: its rows begin with quantities, though one may lack its own.
bool hasQuantities(const QVector<CatalogueCard> &cards);

/// Columns for values that few cards have are only shown while one of the cards has it.
bool isColumnNeeded(const TableColumn &column, const QVector<CatalogueCard> &cards);

QStringList cardRow(const CatalogueCard &card, const QVector<TableColumn> &columns);
CatalogueCard cardOfRow(const QStringList &row, const QVector<TableColumn> &columns);

/// The rows of one table. Cards of different headings may stand in it, linen between clothing: each
/// has its own values in the columns of the first one, and none is left out.
class TableLayout
{
public:
    TableLayout(const WorkbenchGroup &group, const CatalogueCard &first, bool hasQuantities);

    const QVector<TableColumn> &columns() const { return m_columns; }
    /// The same columns as cards of that heading fill them.
    const QVector<TableColumn> &columnsFor(const QString &heading);
    QStringList row(const CatalogueCard &card);

private:
    QVector<TableColumn> columnsOf(const CatalogueCard &card) const;

    const WorkbenchGroup &m_group;
    bool m_hasQuantities;
    QVector<TableColumn> m_columns;
    QHash<QString, QVector<TableColumn>> m_byHeading;
};

/// Where the columns have a value; -1 when they haven't.
int columnOf(CardField field, const QVector<TableColumn> &columns);
