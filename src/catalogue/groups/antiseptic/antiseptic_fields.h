#pragma once

#include "catalogue_card.h"

namespace AntisepticFields
{
inline constexpr CardField Amount{"amount"}; ///< volume or weight
inline constexpr CardField AmountUnit{"amountUnit"};
inline constexpr CardField ProductKind{"productKind"};
inline constexpr CardField Purpose{"purpose"};
inline constexpr CardField HasAlcohol{"hasAlcohol"}; ///< "ДА": the active substance is one
inline constexpr CardField Expression{"expression"}; ///< of the concentration, by mass or volume
inline constexpr CardField Alcohol{"alcohol"};
inline constexpr CardField Concentration{"concentration"};
inline constexpr CardField Substance{"substance"}; ///< the active one, when it is no alcohol
inline constexpr CardField Form{"form"};
} // namespace AntisepticFields
