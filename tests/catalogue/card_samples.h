/*
 * Sample cards for the tests of the catalogue: a complete tyre, and a helper that derives variants
 * from a card by setting a few of its fields.
 */
#pragma once

#include "catalogue_card.h"
#include "tyre_fields.h"

using CardValues = QList<std::pair<CardField, QString>>;

/// The card with other values.
inline CatalogueCard with(CatalogueCard card, const CardValues &values)
{
    // The card was taken by value, so the caller's own stays as it was. Values are set in the
    // order of the list.
    for (const auto &[field, value] : values)
        card.set(field, value);
    return card;
}

/// A tyre that the catalogue takes.
inline CatalogueCard sampleTyre(const QString &model, const QString &gtin)
{
    using namespace CardFields;
    using namespace TyreFields;
    CatalogueCard card;
    // The model goes into the name as well as the article, so tyres of different models differ in
    // both.
    const std::pair<CardField, QString> values[] = {
        {Heading, "4011"},
        {Name, "АВТОШИНА 195/65R15 " + model + " 95T"},
        {Brand, "Nordman"},
        {ArticleType, "Модель"},
        {Article, model},
        {WidthUnit, "мм"},
        {Width, "195"},
        {Ratio, "65"},
        {Construction, "РАДИАЛЬНЫЙ (R)"},
        {Rim, "15"},
        {LoadIndex, "95"},
        {Speed, "T"},
        {Season, "ЛЕТНИЕ ШИНЫ"},
        {Sealing, "БЕСКАМЕРНЫЕ"},
        {TariffCode, "4011100003"},
        {Gtin, gtin},
        {Kind, "Единица товара"},
    };
    for (const auto &[field, value] : values)
        card.set(field, value);
    return card;
}
