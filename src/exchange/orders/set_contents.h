#pragma once

#include "order_table.h"

struct HttpReply;

/// What is in a set, as its card in the national catalogue tells.
struct SetContents {
    QList<OrderLine> lines = {}; ///< GTIN and quantity for the sets ordered
    QString error = {};
    bool isWrongCard = false; ///< the catalogue has answered, but the GTIN is no such set's
};

SetContents readSetContents(const HttpReply &reply, int sets);
