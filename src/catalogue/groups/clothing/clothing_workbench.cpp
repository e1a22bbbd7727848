/*
 * Assembles the workbench for the "lp" group of clothing and linen: table columns, editor fields,
 * rules for rows and reactions to edits, all handed over in one WorkbenchGroup by
 * clothingWorkbench. The customs codes and the kinds of items come from two lists that are loaded
 * on first use and then shared. When a field changes, react first settles the linen type, then
 * resets what depended on the old heading, and finally may fill in a sample. A table holds either
 * linen or clothing, which mayJoin enforces.
 */
#include "clothing_fields.h"
#include "clothing_name.h"
#include "clothing_parts.h"
#include "clothing_samples.h"
#include "customs_codes.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "common_card_parts.h"

// Named, so that the file can be compiled together with those of other groups.
namespace Clothing
{
using namespace CardFields;
using namespace ClothingFields;

QVector<TableColumn> columns(const CatalogueCard &card)
{
    // The first caption depends on whether the card has a GoodId already.
    QVector<TableColumn> columns = {
        {Heading, card[GoodId].isEmpty() ? QString("Гр.ТНВЭД") : QString("Код ТНВЭД")},
        {Name, "Наименование товара"},
        {Brand, "Товарный знак"},
        {ArticleType, "Арт.Тип"},
        {Article, "Артикул"},
        {ItemKind, "Вид изделия"},
        {Colour, "Цвет"},
    };
    // Both branches add four columns, so those that follow stand at the same positions for linen
    // and for clothing.
    if (isLinen(card))
        columns << QVector<TableColumn>{{ConsumerAge, "Возраст потребителя"},
                                        {Textile, "Тип текстиля"},
                                        {Composition, "Состав"},
                                        {Size, "Размер изделия"}};
    else
        columns << QVector<TableColumn>{{Gender, "Целевой пол"},
                                        {SizeType, "Тип размера"},
                                        {Size, "Размер"},
                                        {Composition, "Состав"}};
    // Linen has its age among the columns above, so the later "Возраст" gets an empty field for
    // it. The column itself stays, which keeps the count equal.
    return columns << QVector<TableColumn>{
               {TariffCode, "ТН ВЭД 10"},
               {Standard, "Регламент/Стандарт"},
               {Country, "Страна"},
               {Gtin, "ГТИН"},
               {Kind, "Признак"},
           }
 << permitColumns() << partyColumns() << QVector<TableColumn>{
               {Growth, "Рост", true},
               {GoodId, "Id товара", true},
               {isLinen(card) ? CardField() : ConsumerAge, "Возраст", true},
               {Refusal, "Отказное письмо", true},
               {Status, "", true},
           };
}

const CodeBook &codes()
{
    // Loaded once, on the first call; the reference stays valid for the callbacks that use it
    // later.
    static const CodeBook book("lp");
    return book;
}

/// The codes of the card's heading; linen has them by its type.
QStringList customsCodes(const CatalogueCard &card)
{
    // A copy of the heading's entries, so the removal below doesn't touch the shared book.
    QStringList entries = codes().codes(card[Heading]);
    if (isLinen(card))
        entries.removeIf([&](const QString &entry) {
            // An entry begins with its code, which is cut off to look up the categories. Those
            // that don't include the card's linen type are dropped.
            return !codes().categories(entry.left(CustomsCodeLength)).contains(card[LinenType]);
        });
    return entries;
}

const DependentList &itemKinds()
{
    static const DependentList list("lp/kinds");
    return list;
}

QStringList sortedKinds(const CatalogueCard &card)
{
    // Sorted for the editor only; checkedClothing gets the unsorted list, where the order makes no
    // difference.
    QStringList kinds = itemKinds()(card);
    kinds.sort();
    return kinds;
}

QVector<EditorField> fields()
{
    const QStringList ages{"ВЗРОСЛЫЙ", "ДЕТСКИЙ", "ЛЮБОЙ ВОЗРАСТ", "БЕЗ УКАЗАНИЯ ВОЗРАСТА"};
    // Sets are exempt from the code here just as clothingFault exempts them; the two should stay
    // in step.
    EditorField code = customsCodeField(customsCodes);
    code.forSets = false;
    // ConsumerAge and Size appear twice with opposite conditions, because linen and clothing edit
    // them differently. The order matters too: the clothing size is placed beside the previous
    // field, so it has to follow the size type directly.
    QVector<EditorField> fields = {
        brandField("&Брэнд: "),
        headingField(codes().headings(), "6101"),
        {.field = LinenType,
         .objectName = "cbTip6302",
         .caption = "Тип белья:",
         .control = FieldControl::Choice,
         .list = fixedList(linenTypes()),
         .isAid = true,
         .when = isLinen},
        code,
        {.field = ItemKind,
         .objectName = "ACcbVid",
         .caption = "Вид изделия: ",
         .control = FieldControl::Suggestion,
         .list = sortedKinds,
         .capitals = true},
        genderField(),
        {.field = ConsumerAge,
         .objectName = "cbPolLinen",
         .caption = "Возраст:",
         .control = FieldControl::Choice,
         .preset = "ЛЮБОЙ ВОЗРАСТ",
         .list = fixedList(ages),
         .when = isLinen},
        colourField(),
        {.field = Textile,
         .objectName = "ACcbTextil",
         .caption = "Тип текстиля: ",
         .control = FieldControl::Suggestion,
         .list = fixedList(catalogueList("lp/textile_types")),
         .capitals = true,
         .when = isLinen},
        standardField(),
        articleTypeField(),
        articleField(),
        {.field = SizeType,
         .objectName = "acCbSizeType",
         .caption = "Размер        тип: ",
         .control = FieldControl::Choice,
         .preset = NoSizeType,
         .list = fixedList(catalogueList("lp/size_types")),
         .when = isClothing},
        {.field = Size, .objectName = "ACcbSize", .besidePrevious = true, .when = isClothing},
        {.field = Size, .objectName = "ACcbSizeLinen", .caption = "Размер: ", .when = isLinen},
        compositionField(),
    };
    fields << countryField();
    return fields << refusalFields() << permitFields() << consumerFields() << partyFields();
}

// Brings the rest of the card into line after `changed` was edited. The linen type is settled
// first, since fillSample picks the linen's kind by it.
void react(CatalogueCard &card, CardField changed, bool composing)
{
    if (isLinen(card)) {
        const QString type = codes().categories(card[TariffCode]).value(0);
        // The type follows from the tariff code unless the user has just chosen the type. That
        // choice stands even if the old code belongs to another type; only a blank type falls back
        // to the first one.
        if (changed != LinenType && !type.isEmpty())
            card.set(LinenType, type);
        else if (card[LinenType].isEmpty())
            card.set(LinenType, linenTypes().first());
    }
    // Other edits end here, so changing a colour or an article doesn't wipe the size and
    // composition.
    if (changed != Heading && changed != LinenType)
        return;
    // These values belonged to the old heading or linen type and are replaced by neutral defaults.
    card.set(Composition, {});
    card.set(SizeType, catalogueList("lp/size_types").first());
    card.set(Size, "38");
    card.set(Gender, {});
    if (!isLinen(card))
        card.set(ConsumerAge, {}); // the age of linen
    // Comes last, because the sample has to overwrite the defaults: for heading 6105 the size goes
    // from "38" to "41". A heading without a sample keeps the defaults.
    if (composing)
        fillSample(card);
}

std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    return clothingFault(card, codes());
}

// Returns the reason for a refusal, or an empty string if the card may join. Goods count as the
// same when their names match exactly.
QString mayJoin(const CatalogueCard &inTable, const CatalogueCard &added)
{
    if (inTable[Name] == added[Name])
        return "Вы пытаетесь добавить товар, который уже есть в таблице";
    if (isLinen(inTable) != isLinen(added))
        return "В таблице не могут одновременно находиться белье и одежда";
    return {};
}

QString tnved(const CatalogueCard &card)
{
    // For these headings the whole tariff code is given, for 4304 a fixed one, and otherwise the
    // heading itself: 6105 stays "6105".
    static const QStringList byWholeCode{"6112", "6211", "4203"};
    const QString heading = card[Heading].trimmed();
    if (heading == "4304")
        return "4304000000";
    return byWholeCode.contains(heading) ? card[TariffCode] : heading;
}

/// Clothing and linen have columns of their own in the list of goods.
GoodsText ofLinen(const char *member, CardField field)
{
    // The field is captured by value because the function is called long after ofLinen has
    // returned. It gives an empty text for clothing, so texts for both sorts can stand in one
    // list.
    return {member, {}, [field](const CatalogueCard &card) {
                return isLinen(card) ? card[field] : QString();
            }};
}

GoodsText ofClothing(const char *member, CardField field, CardField second = {})
{
    return {member, {}, [field, second](const CatalogueCard &card) {
                // Size "44" with type "РОССИЯ" gives "44 РОССИЯ"; trimming removes the space left
                // over when one of the two is blank.
                return isLinen(card) ? QString() : (card[field] + ' ' + card[second]).trimmed();
            }};
}

} // namespace Clothing

WorkbenchGroup clothingWorkbench()
{
    using namespace Clothing;
    // The fields, headings, naming options and attributes are computed here once, while the
    // functions named without a call run later, for the card at hand. What depends on a card must
    // therefore go into a function or a `when` condition.
    return {
        .key = "lp",
        .columns = columns,
        .kinds = {CardKind::Unit, CardKind::Kit, CardKind::Set, CardKind::Technical},
        .fields = fields(),
        .headings = codes().headings(),
        .setHeading = "6302",
        .nameAlwaysEditable = true,
        .copyTitle = "Техническая карточка (новая)",
        .choosesBatch = true,
        .naming = clothingNaming(),
        .buildName = clothingName,
        .checkRow = checkRow,
        .react = react,
        .mayJoin = mayJoin,
        .prepare = prepareClothing,
        .attributes = clothingAttributes(),
        .tnved = tnved,
        .goodsTexts = {{"productKind", ItemKind},
                       {"color", Colour},
                       ofClothing("size", Size, SizeType),
                       ofClothing("gender", Gender),
                       {"structure", Composition},
                       ofLinen("productAreaSize", Size),
                       ofLinen("textileType", Textile),
                       ofLinen("consumerAge", ConsumerAge)},
        .readsSignedCards = true,
        .uploadHeadings = {"4203", "6106", "6201", "6202", "6302"},
        .uploadColumns = clothingUploadColumns,
        .orderColumns = clothingOrderColumns(),
        .checkedValues = checkedClothing(itemKinds()),
    };
}
