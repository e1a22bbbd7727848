#pragma once

#include "workbench_group.h"

/// Why the card can't be sent as it stands in a table.
std::optional<CardFault> cardFault(const CatalogueCard &card, const WorkbenchGroup &group);

/// A new card may have a code that its group's lists never show, or lack what is sent even without
/// a value: the catalogue would take it that the goods have none. Workbooks may lack the columns,
/// and are opened all the same.
std::optional<CardFault> newCardFault(const CatalogueCard &card, const WorkbenchGroup &group);

/// Both for all cards of a table, a text for each; "" for those that can be
/// sent.
QStringList rowFaults(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group);
