#pragma once

#include "workbench_group.h"

// Cards as rows of the table, and back, by the group's columns.

QStringList cardRow(const CatalogueCard &card, const QVector<TableColumn> &columns);
CatalogueCard cardOfRow(const QStringList &row, const QVector<TableColumn> &columns);

/// Where the columns have a value; -1 when they haven't.
int columnOf(CardField field, const QVector<TableColumn> &columns);
