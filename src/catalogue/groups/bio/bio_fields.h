#pragma once

#include "catalogue_card.h"

namespace BioFields
{
inline constexpr CardField Amount{"amount"}; ///< volume or net mass of one unit of use
inline constexpr CardField AmountUnit{"amountUnit"};
inline constexpr CardField Form{"form"};
inline constexpr CardField ProductKind{"productKind"};
inline constexpr CardField IsSupplement{"isSupplement"}; ///< "ДА" or "НЕТ"
inline constexpr CardField UseArea{"useArea"};
inline constexpr CardField Recommendations{"recommendations"};
inline constexpr CardField Composition{"composition"};
inline constexpr CardField ShelfLife{"shelfLife"};
inline constexpr CardField ShelfLifeUnit{"shelfLifeUnit"};
inline constexpr CardField Storage{"storage"};
inline constexpr CardField StandardKind{"standardKind"}; ///< "ГОСТ", "ТУ"
inline constexpr CardField Standard{"standard"};         ///< its number

// Of goods under veterinary control.
inline constexpr CardField IsVeterinary{"isVeterinary"}; ///< "ДА" or "НЕТ"
inline constexpr CardField TotalMass{"totalMass"};
inline constexpr CardField TotalMassUnit{"totalMassUnit"};
inline constexpr CardField Share{"share"}; ///< of the controlled component, "15%"
inline constexpr CardField Component{"component"};
inline constexpr CardField ProducerId{"producerId"};
inline constexpr CardField EnterpriseId{"enterpriseId"};
} // namespace BioFields
