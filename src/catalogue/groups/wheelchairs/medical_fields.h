#pragma once

#include "clothing_fields.h"

namespace MedicalFields
{
// Names are built of these as those of clothing are.
using ClothingFields::Composition;
using ClothingFields::ConsumerAge;
using ClothingFields::Growth;
using ClothingFields::ItemKind;
using ClothingFields::Size;

inline constexpr CardField SingleUse{"singleUse"};                  ///< "ДА" or "НЕТ"
inline constexpr CardField DeviceCertificate{"medicalCertificate"}; ///< its number ":::" the model

// Only the table has these: the catalogue knows no attribute for them.
inline constexpr CardField Sterile{"sterile"}; ///< "ДА" or "НЕТ"
inline constexpr CardField Volume{"volume"};   ///< or net weight
inline constexpr CardField VolumeUnit{"volumeUnit"};
inline constexpr CardField PurchaseCode{"purchaseCode"}; ///< KTRU, the state's code of goods
inline constexpr CardField Purpose{"purpose"};
inline constexpr CardField Method{"method"}; ///< of wearing it
} // namespace MedicalFields
