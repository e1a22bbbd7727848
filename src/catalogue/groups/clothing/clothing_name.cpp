#include "clothing_name.h"

#include "clothing_fields.h"
#include "common_card_parts.h"

namespace Clothing
{
using namespace CardFields;
using namespace ClothingFields;

/// The adjective agrees with the noun, which is told by its last letter.
QString genderWord(const QString &gender, const QString &noun)
{
    if (gender == "УНИВЕРСАЛЬНЫЙ (УНИСЕКС)")
        return " унисекс";
    const bool women = gender == "ЖЕНСКИЙ";
    if (!women && gender != "МУЖСКОЙ")
        return {};
    const QChar last = noun.isEmpty() ? QChar() : noun.back();
    const QString stem = women ? " женск" : " мужск";
    if (QStringView(u"аяьх").contains(last))
        return stem + "ая";
    if (QStringView(u"оеё").contains(last))
        return stem + "ое";
    if (QStringView(u"иы").contains(last))
        return stem + "ие";
    return stem + "ий";
}

QString clothingName(const CatalogueCard &card, const Naming &naming)
{
    const QString itemKind = card[ItemKind].trimmed();
    return clothingNameOf(card, naming, itemKind, itemKind);
}

QString clothingNameOf(const CatalogueCard &card, const Naming &naming, const QString &itemKind,
                       const QString &noun)
{
    const QString item = firstUpper(itemKind);
    if (item.isEmpty())
        return {};
    QString name = item;
    if (naming["PolNK"] && !isLinen(card))
        name += genderWord(card[Gender], noun.toLower());
    const QString brand = card[Brand].trimmed();
    if (naming["BrandNK"] && isBrandName(brand))
        name += ' ' + brand;
    if (naming["ColorNK"])
        name += ", цвет " + card[Colour].toLower();
    if (naming["SizeNK"])
        name += ", размер " + card[Size];
    if (naming["RostNK"] && !card[Growth].trimmed().isEmpty())
        name += ", рост " + card[Growth];
    if (naming["MaterialNK"])
        name += ", состав: " + card[Composition].toLower();
    if (naming["ArtikulNK"])
        name += ", " + card[ArticleType].toLower() + ' ' + card[Article];
    if (naming["CountryNK"] && !card[Country].isEmpty())
        name += ", " + countryInNames(card[Country]);
    return name;
}
} // namespace Clothing
