/*
 * Holds what the clothing groups share: editor fields, naming options, the check of a card, the
 * preparation before sending, and the mappings of card fields to catalogue attributes and upload
 * columns. Nearly all of it turns on isLinen, as linen and clothing fill different attributes; its
 * opposite, isClothing, serves as the `when` condition of fields and attributes. The functions
 * keep no state of their own and build their lists anew on each call. Colours are judged by one
 * list, "lp/allowed_colours", in the editor field, in prepareClothing and in checkedClothing.
 */
#include "clothing_parts.h"

#include "clothing_fields.h"

#include "catalogue_lists.h"
#include "code_book.h"
#include "common_card_parts.h"
#include "customs_codes.h"

bool isLinen(const CatalogueCard &card)
{
    // The heading alone decides, by exact comparison, so a change of heading can turn a card from
    // clothing into linen and switch its fields, columns and attributes.
    return card[CardFields::Heading] == "6302";
}

namespace Clothing
{
using namespace CardFields;
using namespace ClothingFields;

const QString ConsumerBox = "Потребительские свойства";

bool isClothing(const CatalogueCard &card)
{
    return !isLinen(card);
}

EditorField genderField()
{
    return {.field = Gender,
            .objectName = "cbPol",
            .caption = "Целевой пол:",
            .control = FieldControl::Choice,
            .list =
                fixedList({"ЖЕНСКИЙ", "МУЖСКОЙ", "БЕЗ УКАЗАНИЯ ПОЛА", "УНИВЕРСАЛЬНЫЙ (УНИСЕКС)"}),
            .when = isClothing};
}

EditorField colourField()
{
    // Sorted in a copy, so the editor shows the colours in order whatever order the list has. The
    // choice here is wider than `proposed`: a colour outside the allowed ones can be entered, and
    // prepareClothing asks about it later.
    QStringList colours = catalogueList("lp/colours");
    colours.sort();
    return {.field = Colour,
            .objectName = "ACcbColor",
            .caption = "Цвет: ",
            .control = FieldControl::Suggestion,
            .list = fixedList(colours),
            .proposed = catalogueList("lp/allowed_colours"),
            .capitals = true};
}

EditorField standardField()
{
    // The preset repeats one of the list's entries word for word; change both together.
    return {
        .field = Standard,
        .objectName = "cbStandart",
        .caption = "Регламент: ",
        .control = FieldControl::Choice,
        .preset = "ТР ТС 017/2011 \"О безопасности продукции легкой промышленности\"",
        .list = fixedList(
            {"ТР ТС 007/2011 \"О безопасности продукции, предназначенной для детей и подростков\"",
             "ТР ТС 017/2011 \"О безопасности продукции легкой промышленности\"",
             "ТР ТС 019/2011 \"О безопасности средств индивидуальной защиты\"",
             "ТР ТС 005/2011 \"О безопасности упаковки\"",
             "Действие технических регламентов не распространяется"})};
}

EditorField compositionField()
{
    return {.field = Composition,
            .objectName = "mmSostav",
            .caption = "Состав изделия: ",
            .preset = "Хлопок 100%"};
}

// Both fields are for clothing only. The age of linen is edited in a separate field with other
// values, though it is stored in the same ConsumerAge.
QVector<EditorField> consumerFields()
{
    return {
        {.field = Growth,
         .objectName = "edRost",
         .caption = "Рост: ",
         .control = FieldControl::Suggestion,
         .list =
             fixedList({"45-50",   "51-56",   "57-62",   "63-68",   "69-74",   "75-80",   "81-86",
                        "87-92",   "93-98",   "99-104",  "105-110", "111-116", "117-122", "123-128",
                        "129-134", "135-140", "141-146", "147-152", "153-158", "159-164", "165-170",
                        "171-176", "177-182", "183-188", "189-195", "196-202", "203-208"}),
         .box = ConsumerBox,
         .when = isClothing},
        {.field = ConsumerAge,
         .objectName = "cbAge",
         .caption = "Возраст потребителя:",
         .control = FieldControl::Choice,
         .list =
             fixedList({"", "ВЗРОСЛЫЙ", "ДЕТИ 1-2 ГОДА", "ДЕТИ ОТ 2 ЛЕТ И СТАРШЕ", "ЛЮБОЙ ВОЗРАСТ",
                        "НОВОРОЖДЕННЫЕ", "РЕБЁНОК", NotClassifiedText, "НЕ ОПРЕДЕЛЕНО"}),
         .box = ConsumerBox,
         .when = isClothing},
    };
}

QVector<NamingOption> clothingNaming()
{
    // The first string of an option is the key that clothingNameOf looks up in its Naming, so a
    // key renamed here must be renamed there too.
    return {{"BrandNK", "cbBrand", "Брэнд"},   {"ColorNK", "cbColor", "Цвет"},
            {"SizeNK", "cbRazmer", "Размер"},  {"MaterialNK", "cbMaterial", "Состав", false},
            {"ArtikulNK", "cbArt", "Артикул"}, {"CountryNK", "cbCountry", "Страна", false},
            {"PolNK", "cbZPol", "Пол"},        {"RostNK", "cbRost", "Рост", false}};
}

/// A set has hardly more than its components.
std::optional<CardFault> clothingFault(const CatalogueCard &card, const CodeBook &codes)
{
    const bool isSet = card.kind() == CardKind::Set;
    // The rows of the check. `afterGtin` is handed on in the fault, while `forSets` marks the rows
    // that hold for a set as well: name, brand and heading.
    const struct {
        CardField field;
        QString message;
        bool afterGtin = false;
        bool forSets = false;
    } wanted[] = {
        {Name, "Необходимо указать название товара", false, true},
        {Brand, "Необходимо указать товарный знак", false, true},
        {Heading, "Указана не существующая группа ТН ВЭД", false, true},
        {TariffCode, "Код ТН ВЭД должен содержать 10 знаков"},
        {Article, "Необходимо заполнить артикул", true},
        {Size, "Необходимо заполнить размер", true},
        {Composition, "Необходимо заполнить состав изделия", true},
    };
    // The order of the rows matters, because the first failing one is returned and the rest are
    // not looked at. A card without a brand and without a size reports the brand.
    for (const auto &[field, message, afterGtin, forSets] : wanted) {
        const QString value = card[field].trimmed();
        // A heading is right when the code book has codes for it, a tariff code when its length
        // fits, and the other fields when they aren't blank.
        const bool isRight = field == Heading      ? !codes.codes(value).isEmpty()
                             : field == TariffCode ? value.size() == CustomsCodeLength
                                                   : !value.isEmpty();
        // A set with a blank article passes: the row fails, but `forSets` is false and `isSet` is
        // true. A unit with the same blank article gets the fault.
        if (!isRight && (forSets || !isSet))
            return CardFault{field, message, afterGtin};
    }
    return {};
}

// Changes the cards in place and returns the questions to put to the user; an empty list means
// there is nothing to ask. The colours themselves are left as they are.
QStringList prepareClothing(QVector<CatalogueCard> &cards)
{
    QStringList strangeColours;
    for (CatalogueCard &card : cards) {
        if (card.unread)
            continue; // it isn't sent
        // Clothing has a size type beside its size, so a blank one gets the "---" that the editor
        // also presets. Linen has no such attribute and is left alone.
        if (isClothing(card) && card[SizeType].trimmed().isEmpty())
            card.set(SizeType, NoSizeType);
        // Spaces around the colour don't count, but the case of its letters does. A blank colour
        // raises no question.
        const QString colour = card[Colour].trimmed();
        if (!colour.isEmpty() && !catalogueList("lp/allowed_colours").contains(colour))
            strangeColours << colour;
    }
    if (strangeColours.isEmpty())
        return {};
    // Many cards may share a colour: five cards in two unlisted colours give one question that
    // names two colours, in alphabetical order.
    strangeColours.sort();
    strangeColours.removeDuplicates();
    return {"Цвета отсутствуют в списке допустимых \r\n" + strangeColours.join("  ") +
            "  \r\nВы уверены, что хотите их оставить?"};
}

/// The editor's feed has a few of them in another place.
QVector<CardAttribute> clothingAttributes()
{
    // Built apart from the list because typedAttribute returns a finished attribute, and its
    // condition has to be added afterwards.
    CardAttribute size = typedAttribute(35, Size, SizeType);
    size.when = isClothing;
    // Some ids stand here twice on purpose. 2483 is the composition of both linen and clothing,
    // with opposite `when` conditions, so just one entry applies to a card. The size has different
    // ids instead: 15435 for linen and 35 for clothing. A new attribute that only one of the two
    // has needs its `when`, or it will apply to both.
    QVector<CardAttribute> attributes = {
        articleAttribute(),
        {.id = 12, .field = ItemKind, .evenEmpty = true, .editorBefore = 13914},
        textAttribute(36, Colour),
        {.id = 557, .field = ConsumerAge, .evenEmpty = true, .when = isLinen},
        {.id = 13967, .field = Textile, .evenEmpty = true, .when = isLinen},
        {.id = 2483, .field = Composition, .evenEmpty = true, .when = isLinen},
        {.id = 15435, .field = Size, .evenEmpty = true, .when = isLinen},
        {.id = 14013, .field = Gender, .evenEmpty = true, .when = isClothing},
        size,
        {.id = 2483,
         .field = Composition,
         .evenEmpty = true,
         .editorBefore = 35,
         .when = isClothing},
        {.id = 2630, .field = Country, .codec = AttributeCodec::Country},
    };
    // The age returns here under 557 for clothing. Unlike the entry for linen it lacks
    // `evenEmpty`, as do the height and the brand. Brand and name are marked as only read.
    attributes << permitAttributes()
               << CardAttribute{.id = 13933, .field = TariffCode, .editorBefore = 2630}
               << partyAttributes()
               << QVector<CardAttribute>{
                      {.id = 14024, .field = Growth},
                      {.id = 557, .field = ConsumerAge, .when = isClothing},
                      textAttribute(13836, Standard),
                      {.id = 2504, .field = Brand, .use = AttributeUse::OnlyRead},
                      {.id = 2478, .field = Name, .use = AttributeUse::OnlyRead},
                  };
    return attributes;
}

QVector<UploadColumn> clothingUploadColumns(const CatalogueCard &card)
{
    const QString type = "Тип (из справочника)";
    const QString article = "Модель / артикул производителя";
    // The article takes two columns with the same caption and id, first its type and then its
    // value; the size of clothing below does the same with id 35. Keep such pairs together and in
    // this order.
    QVector<UploadColumn> columns = {
        {Heading, "Код ТНВЭД", "Tnved", ""},
        {Name, "Полное наименование товара", "2478"},
        {Brand, "Товарный знак", "2504", "Значение из справочника, Текстовое значение"},
        {ArticleType, article, "13914", type, true},
        {Article, article, "13914"},
        {ItemKind, "Вид товара", "12"},
        {Colour, "Цвет", "36"},
    };
    // The columns depend on the card passed in, so a table of both linen and clothing could not be
    // described by one call.
    if (isLinen(card))
        columns << QVector<UploadColumn>{{ConsumerAge, "Возраст потребителя", "557"},
                                         {Textile, "Тип текстиля", "13967"},
                                         {Composition, "Состав", "2483"},
                                         {Size, "Размер изделия", "15435"}};
    else
        columns << QVector<UploadColumn>{{Gender, "Целевой пол", "14013"},
                                         {SizeType, "Размер одежды", "35", type, true},
                                         {Size, "Размер одежды", "35"},
                                         {Composition, "Состав", "2483"}};
    // The last two columns belong to no card field, hence the empty `{}` in its place.
    return columns << QVector<UploadColumn>{
               {TariffCode, "Код ТНВЭД", "13933"},
               {Standard, "Номер Регламента/стандарта", "13836"},
               {{},
                "Статус карточки товара в Каталоге",
                "status",
                "Текстовое поле (Черновик или На модерации)"},
               {{},
                "Результат обработки данных в Каталоге",
                "result",
                "Заполняется автоматически при загрузке в систему"},
           };
}

QVector<CardField> clothingOrderColumns()
{
    return {Quantity, ItemKind, Gender,      Brand,      Article, Colour,
            SizeType, Size,     Composition, TariffCode, Country};
}

QVector<CheckedValue>
checkedClothing(const std::function<QStringList(const CatalogueCard &)> &itemKinds)
{
    // The allowed colours are the same for all cards, while the kinds come from the caller's
    // function, which gets the card and can answer by its heading or other fields.
    return {{Colour, fixedList(catalogueList("lp/allowed_colours")),
             "Цвета отсутствуют в списке допустимых ", " исправьте их и попробуйте снова",
             "Цвет не возможен.txt"},
            {ItemKind, itemKinds, "Вид изделия отсутствуют в списке допустимых ",
             " исправьте его и попробуйте снова", "Вид изделия кривой.txt"}};
}
} // namespace Clothing
