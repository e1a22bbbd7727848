#pragma once

#include "workbench_group.h"

namespace Clothing
{
/// "Платье женское, цвет красный, размер 44, артикул 5011". Empty without a kind of item.
QString clothingName(const CatalogueCard &card, const Naming &naming);
/// The same of another kind than the card's.
QString clothingNameOf(const CatalogueCard &card, const Naming &naming, const QString &itemKind);
} // namespace Clothing
