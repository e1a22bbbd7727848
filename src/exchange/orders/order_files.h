#pragma once

#include "order_table.h"

/// Order lines from a file: GTIN and quantity, from a workbook also name and details. How they are
/// released and what kind of code they get is the user's choice.
struct OrderFile {
    QList<OrderLine> lines = {};
    QString error = {};
};

/// A workbook: quantity, GTIN and name in its first three columns, titles in the first row.
OrderFile readOrderWorkbook(const QString &fileName, const OrderGroup &group);

/// A text file: GTIN or EAN-13, a semicolon, quantity.
OrderFile readOrderText(const QString &fileName);
