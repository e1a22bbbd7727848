#pragma once

#include "order_table.h"

class OperatorExchange;
struct HttpReply;

/// What is in a set, as its card in the national catalogue tells.
struct SetContents {
    QList<OrderLine> lines = {}; ///< GTIN and quantity for the sets ordered
    QString error = {};
    bool isWrongCard = false; ///< the catalogue has answered, but the GTIN is no such set's
};

SetContents readSetContents(const HttpReply &reply, int sets);

/// Asks the catalogue for the set's card.
HttpReply GetProductNK(OperatorExchange &exchange, const QString &gtin);
