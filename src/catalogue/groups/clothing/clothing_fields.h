#pragma once

#include "catalogue_card.h"

namespace ClothingFields
{
inline constexpr CardField ItemKind{"itemKind"}; ///< "ПЛАТЬЕ"
inline constexpr CardField Colour{"colour"};
inline constexpr CardField Gender{"gender"};
inline constexpr CardField SizeType{"sizeType"};
inline constexpr CardField Size{"size"};
inline constexpr CardField Composition{"composition"};
inline constexpr CardField Standard{"standard"};
inline constexpr CardField Growth{"growth"};
inline constexpr CardField ConsumerAge{"consumerAge"};
inline constexpr CardField Textile{"textile"};
inline constexpr CardField LinenType{"linenType"}; ///< only chooses what the editor offers
} // namespace ClothingFields

/// Whether the card describes household linen, which has other attributes than clothing.
bool isLinen(const CatalogueCard &card);
