#pragma once

#include "catalogue_card.h"

namespace Clothing
{
/// Fills what a heading's goods usually are, so that a new card needs few changes.
void fillSample(CatalogueCard &card);

/// "Постельное", "Столовое", "Туалетное и кухонное".
const QStringList &linenTypes();
} // namespace Clothing
