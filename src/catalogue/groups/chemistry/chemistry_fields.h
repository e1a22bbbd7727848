#pragma once

#include "catalogue_card.h"

namespace ChemistryFields
{
inline constexpr CardField ItemKind{"itemKind"};
inline constexpr CardField ForChildren{"forChildren"}; ///< "ДА" or "НЕТ"
inline constexpr CardField Amount{"amount"};           ///< what the label says
inline constexpr CardField AmountUnit{"amountUnit"};
inline constexpr CardField Composition{"composition"};
inline constexpr CardField CompositionType{"compositionType"}; ///< "1" to "10"

// Of razors and blades.
inline constexpr CardField Blades{"blades"};
inline constexpr CardField Completeness{"completeness"}; ///< what comes with the razor
} // namespace ChemistryFields
