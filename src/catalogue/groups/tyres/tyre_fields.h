/*
 * Declares the keys under which a card keeps its tyre values, so that table, editor, name, checks
 * and attributes all refer to the same ones.
 */
#pragma once

#include "catalogue_card.h"

namespace TyreFields
{
inline constexpr CardField WidthUnit{"widthUnit"}; ///< "мм", "дюйм"
inline constexpr CardField Width{"width"};
inline constexpr CardField Ratio{"ratio"}; ///< of height to width, %
inline constexpr CardField Construction{"construction"};
inline constexpr CardField Rim{"rim"};
inline constexpr CardField LoadIndex{"loadIndex"};
inline constexpr CardField Speed{"speed"};
inline constexpr CardField Season{"season"};
inline constexpr CardField Sealing{"sealing"};
} // namespace TyreFields
