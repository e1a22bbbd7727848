#pragma once

#include "card_reading.h"

struct ProductGroup;

// A client's order of codes becomes cards that the catalogue takes.

struct OrderCheck {
    struct Finding {
        QString message;
        QString fileName = {}; ///< beside the program; "" when nothing is to be listed there
        QStringList values = {};
    };
    QVector<Finding> findings;
    bool isReady = false; ///< the cards are complete, and those of one name are one
};

/// Puts the values right, names the cards, tells what the catalogue doesn't know, and adds up the
/// codes of cards with the same name. Unless all quantities are numbers, none is added up.
OrderCheck checkOrder(QVector<CatalogueCard> &cards, const WorkbenchGroup &group,
                      const ProductGroup &productGroup, const Naming &naming);

/// Cards that the catalogue has under the same name get their GTINs and ids. Returns how many.
int matchWithCatalogue(QVector<CatalogueCard> &cards, const QVector<ListedCard> &listed);
