/*
 * Gives a new card typical values, so that the user edits an example instead of blanks. fillSample
 * is the way in: linen goes to fillLinen, which picks the kind by linen type, and clothing is
 * looked up by heading in a constant table. Heading and LinenType must therefore be set on the
 * card before the call. Fields that a branch doesn't mention keep what they had.
 */
#include "clothing_samples.h"

#include "clothing_fields.h"

#include <QHash>

namespace Clothing
{
using namespace CardFields;
using namespace ClothingFields;

// One row of the table. The rows below are filled by position, and the members are nearly all
// strings of one type, so a changed order here would compile and put values into the wrong fields.
struct Sample {
    QString gender;
    QString colour;
    QString itemKind;
    QString size;
    QString sizeType;
    QString composition;
};

const QHash<QString, Sample> &samples()
{
    static const QString women = "ЖЕНСКИЙ";
    static const QString men = "МУЖСКОЙ";
    static const QString russia = "РОССИЯ";
    // Built on the first call and shared afterwards, which is why a reference to it can be
    // returned. The key is the four-digit heading exactly as the card stores it.
    static const QHash<QString, Sample> rows = {
        {"4203", {men, "ЧЕРНЫЙ", "ПЛАЩ", "50", russia, "Натуральная кожа 100%"}},
        {"4304", {women, "СЕРЫЙ", "ШУБА", "XL", "МЕЖДУНАРОДНЫЙ", "Мех искусственный 100%"}},
        {"6101", {men, "ЧЕРНЫЙ", "ПАЛЬТО", "52", russia, "Хлопчатобумажная ткань 100%"}},
        {"6102", {women, "БЕЛЫЙ", "ПОЛУПАЛЬТО", "44", russia, "Кашемир 100%"}},
        {"6103", {men, "КОРИЧНЕВЫЙ", "КОСТЮМ", "54", russia, "Габардин 100%"}},
        {"6104", {women, "КРАСНЫЙ", "КОСТЮМ", "44", russia, "Микрополиэстер 100%"}},
        {"6105", {men, "ЗЕЛЁНЫЙ", "РУБАШКА", "41", russia, "Хлопок 100%"}},
        {"6106", {women, "КОРАЛЛОВЫЙ", "БЛУЗКА", "36", russia, "Хлопок 100%"}},
        {"6110", {women, "РАЗНОЦВЕТНЫЙ", "СВИТЕР", "41", russia, "Шерсть 100%"}},
        {"6112", {women, "ТЕМНО-СИНИЙ", "КОСТЮМ", "54", russia, "Хлопок 100%"}},
        {"6113", {women, "СВЕТЛО-ЗЕЛЕНЫЙ", "ДОЖДЕВИК", "50", russia, "Прорезиненный брезент 100%"}},
        {"6201", {men, "СЕРЫЙ", "ПАЛЬТО", "50", russia, "Шерсть 100%"}},
        {"6202", {women, "КОРАЛЛОВЫЙ", "ПАЛЬТО", "44", russia, "Шерсть 100%"}},
        {"6203", {men, "ФИОЛЕТОВЫЙ", "КОСТЮМ", "50", russia, "Шерсть 100%"}},
        {"6204", {women, "СВЕТЛО-РОЗОВЫЙ", "КОСТЮМ", "46", russia, "Шерсть 100%"}},
        {"6205", {men, "ПЕСОЧНЫЙ", "РУБАШКА", "56", russia, "Хлопок 100%"}},
        {"6206", {women, "БИРЮЗОВЫЙ", "БЛУЗКА", "42", russia, "Шелк 100%"}},
        {"6210", {men, "СЕРЫЙ", "ШИНЕЛЬ", "54", russia, "Фетр 100%"}},
        {"6211", {men, "АНТРАЦИТОВЫЙ", "КОСТЮМ", "54", russia, "Хлопок 100%"}},
        {"6214", {women, "ГОЛУБОЙ", "ШАЛЬ", "54", russia, "Шелк 100%"}},
        {"6215", {men, "СВЕТЛО-КОРИЧНЕВЫЙ", "ГАЛСТУК", "90", "ДЛИНА", "Шелк 100%"}},
    };
    return rows;
}

void fillLinen(CatalogueCard &card)
{
    // Runs parallel to linenTypes(): "Столовое" has index 1 and so gives "СКАТЕРТЬ
    // (МНОГОРАЗОВАЯ)". Add or move a type in both lists.
    static const QStringList itemKinds{"ПРОСТЫНЯ", "СКАТЕРТЬ (МНОГОРАЗОВАЯ)",
                                       "ТРЯПКА ДЛЯ МЫТЬЯ ПОСУДЫ"};
    card.set(ConsumerAge, "ЛЮБОЙ ВОЗРАСТ");
    card.set(Colour, "БЕЛЫЙ");
    card.set(Textile, "ХЛОПКОВАЯ ТКАНЬ");
    // For an unknown type indexOf returns -1, and value() then yields an empty string where at()
    // would fail, so the kind is cleared.
    card.set(ItemKind, itemKinds.value(linenTypes().indexOf(card[LinenType])));
}
void fillSample(CatalogueCard &card)
{
    if (isLinen(card)) {
        fillLinen(card);
        return;
    }
    const auto sample = samples().constFind(card[Heading]);
    // A heading without a row leaves the card untouched, with the values that the caller set
    // before.
    if (sample == samples().constEnd())
        return;
    card.set(Gender, sample->gender);
    card.set(Colour, sample->colour);
    card.set(ItemKind, sample->itemKind);
    card.set(Size, sample->size);
    card.set(SizeType, sample->sizeType);
    card.set(Composition, sample->composition);
}

const QStringList &linenTypes()
{
    // The order carries meaning: fillLinen goes by the index, and the first type is the default
    // for linen that has none.
    static const QStringList types{"Постельное", "Столовое", "Туалетное и кухонное"};
    return types;
}
} // namespace Clothing
