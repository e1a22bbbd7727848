/*
 * Builds a product's display name from its card: the kind of item comes first, then the parts that
 * the naming options switch on, in a fixed order from gender to country. clothingName takes the
 * kind from the card and clothingNameOf does the joining for whatever kind it is given. genderWord
 * supplies the Russian adjective, which linen goes without.
 */
#include "clothing_name.h"

#include "clothing_fields.h"
#include "common_card_parts.h"

namespace Clothing
{
using namespace CardFields;
using namespace ClothingFields;

/// The adjective agrees with the kind's first word: "Платье-рубашка женское".
QString genderWord(const QString &gender, const QString &itemKind)
{
    // By their endings these words would pass for feminine: "ремень" ends in "ь" but needs
    // "мужской".
    static const QStringList masculine{"бра", "китель", "ремень", "стихарь", "шазюбль"};
    static const QStringList neuter{"бандини",  "бикини", "боди",     "буркини",
                                    "джерси",   "кепи",   "кигуруми", "монокини",
                                    "скиртини", "ханьфу", "хаори",    "худи"};
    if (gender == "УНИВЕРСАЛЬНЫЙ (УНИСЕКС)")
        return " унисекс";
    const bool women = gender == "ЖЕНСКИЙ";
    if (!women && gender != "МУЖСКОЙ")
        return {};
    QString word = itemKind.toLower().section(u' ', 0, 0);
    // "ЭКО-ШУБА" has to become "шуба" here. Otherwise the cut at the hyphen below would leave
    // "эко", whose "о" gives a neuter ending.
    if (word.startsWith("эко-"))
        word.remove(0, 4);
    word = word.section(u'-', 0, 0);
    const auto endsWithOneOf = [&](QStringView letters) {
        return !word.isEmpty() && letters.contains(word.back());
    };
    const QString stem = women ? " женск" : " мужск";
    // Goes before the endings, since "худи" would otherwise count as a plural because of its "и".
    if (neuter.contains(word))
        return stem + "ое";
    // Plurals in "ые" and "кие" must be caught before the test for a single "е", which would make
    // them neuter.
    if (endsWithOneOf(u"иы") || word.endsWith("ые") || word.endsWith("кие"))
        return stem + "ие";
    if (endsWithOneOf(u"оеё"))
        return stem + "ое";
    if (endsWithOneOf(u"аяь") && !masculine.contains(word))
        return stem + "ая";
    return stem + (women ? "ий" : "ой");
}

QString clothingName(const CatalogueCard &card, const Naming &naming)
{
    return clothingNameOf(card, naming, card[ItemKind].trimmed());
}

QString clothingNameOf(const CatalogueCard &card, const Naming &naming, const QString &itemKind)
{
    const QString item = firstUpper(itemKind);
    if (item.isEmpty())
        return {};
    QString name = item;
    if (naming["PolNK"] && !isLinen(card))
        name += genderWord(card[Gender], itemKind);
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
