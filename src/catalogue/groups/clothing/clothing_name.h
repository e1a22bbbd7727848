#pragma once

#include "workbench_group.h"

namespace Clothing
{
/// "Платье женское, цвет красный, размер 44, артикул 5011". Empty without a kind of item.
QString clothingName(const CatalogueCard &card, const Naming &naming);
} // namespace Clothing
