#pragma once

#include "catalogue_card.h"

namespace ToyFields
{
inline constexpr CardField ProductKind{"productKind"};
inline constexpr CardField Material{"material"};
inline constexpr CardField Age{"age"};     ///< of the youngest child: "ОТ 1 ГОДА"
inline constexpr CardField Drive{"drive"}; ///< what moves the toy
inline constexpr CardField Okpd2{"okpd2"}; ///< "32.40.31.110"
} // namespace ToyFields
