#pragma once

#include "catalogue_card.h"

namespace FluidFields
{
inline constexpr CardField Amount{"amount"}; ///< volume or weight
inline constexpr CardField AmountUnit{"amountUnit"};
inline constexpr CardField ProductKind{"productKind"};
inline constexpr CardField ProductBrand{"productBrand"}; ///< "М-6з/10-В" of an oil, "G12"
inline constexpr CardField Purpose{"purpose"};
inline constexpr CardField Composition{"composition"};
inline constexpr CardField Classification{"classification"}; ///< ОКПД2
inline constexpr CardField Excise{"excise"};                 ///< its code, or that there is none
} // namespace FluidFields
