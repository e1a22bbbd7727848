#pragma once

#include "workbench_group.h"

/// Why the card can't be sent as it stands in a table.
std::optional<CardFault> cardFault(const CatalogueCard &card, const WorkbenchGroup &group);

/// The same for all cards of a table, a text for each; "" for those that can be sent.
QStringList rowFaults(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group);
