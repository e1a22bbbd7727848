#include "order_table.h"

OrderTable::OrderTable(QObject *parent)
    : GridModel(parent)
{
}

int OrderTable::orderedRows() const
{
    return isEmpty() ? 0 : rows();
}
