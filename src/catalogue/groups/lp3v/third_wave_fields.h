#pragma once

#include "clothing_fields.h"

namespace ThirdWaveFields
{
inline constexpr CardField OwnKind{"ownKind"}; ///< in words, where no list has the kind of item
} // namespace ThirdWaveFields
