#include "clothing_fields.h"
#include "clothing_name.h"
#include "clothing_samples.h"
#include "customs_codes.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "code_book.h"
#include "common_card_parts.h"

bool isLinen(const CatalogueCard &card)
{
    return card[CardFields::Heading] == "6302";
}

// Named, so that the file can be compiled together with those of other groups.
namespace Clothing
{
using namespace CardFields;
using namespace ClothingFields;

const QString NoSizeType = "---";
const QString ConsumerBox = "Потребительские свойства";

bool isClothing(const CatalogueCard &card)
{
    return !isLinen(card);
}

QVector<TableColumn> columns(const CatalogueCard &card)
{
    QVector<TableColumn> columns = {
        {Heading, card[GoodId].isEmpty() ? QString("Гр.ТНВЭД") : QString("Код ТНВЭД")},
        {Name, "Наименование товара"},
        {Brand, "Товарный знак"},
        {ArticleType, "Арт.Тип"},
        {Article, "Артикул"},
        {ItemKind, "Вид изделия"},
        {Colour, "Цвет"},
    };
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
    static const CodeBook book("lp");
    return book;
}

/// The codes of the card's heading; linen has them by its type.
QStringList customsCodes(const CatalogueCard &card)
{
    QStringList entries = codes().codes(card[Heading]);
    if (isLinen(card))
        entries.removeIf([&](const QString &entry) {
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
    QStringList kinds = itemKinds()(card);
    kinds.sort();
    return kinds;
}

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
         .box = ConsumerBox},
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

QVector<EditorField> fields()
{
    const QStringList ages{"ВЗРОСЛЫЙ", "ДЕТСКИЙ", "ЛЮБОЙ ВОЗРАСТ", "БЕЗ УКАЗАНИЯ ВОЗРАСТА"};
    QStringList colours = catalogueList("lp/colours");
    colours.sort();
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
        {.field = TariffCode,
         .objectName = "edTNVED",
         .caption = "ТН ВЭД ЕАС:",
         .hint = "10-значный код ТН ВЭД ЕАС",
         .control = FieldControl::Suggestion,
         .list = customsCodes,
         .entryValue = EntryValue::TenDigits,
         .button = {.text = "?", .hint = "Описание кодов товарной номенклатуры"}},
        {.field = ItemKind,
         .objectName = "ACcbVid",
         .caption = "Вид изделия: ",
         .control = FieldControl::Suggestion,
         .list = sortedKinds,
         .capitals = true},
        {.field = Gender,
         .objectName = "cbPol",
         .caption = "Целевой пол:",
         .control = FieldControl::Choice,
         .list = fixedList({"ЖЕНСКИЙ", "МУЖСКОЙ", "БЕЗ УКАЗАНИЯ ПОЛА", "УНИВЕРСАЛЬНЫЙ (УНИСЕКС)"}),
         .when = isClothing},
        {.field = ConsumerAge,
         .objectName = "cbPolLinen",
         .caption = "Возраст:",
         .control = FieldControl::Choice,
         .preset = "ЛЮБОЙ ВОЗРАСТ",
         .list = fixedList(ages),
         .when = isLinen},
        {.field = Colour,
         .objectName = "ACcbColor",
         .caption = "Цвет: ",
         .control = FieldControl::Suggestion,
         .list = fixedList(colours),
         .proposed = catalogueList("lp/allowed_colours"),
         .capitals = true},
        {.field = Textile,
         .objectName = "ACcbTextil",
         .caption = "Тип текстиля: ",
         .control = FieldControl::Suggestion,
         .list = fixedList(catalogueList("lp/textile_types")),
         .capitals = true,
         .when = isLinen},
        {.field = Standard,
         .objectName = "cbStandart",
         .caption = "Регламент: ",
         .control = FieldControl::Choice,
         .preset = "ТР ТС 017/2011 \"О безопасности продукции легкой промышленности\"",
         .list = fixedList(
             {"ТР ТС 007/2011 \"О безопасности продукции, предназначенной для детей и подростков\"",
              "ТР ТС 017/2011 \"О безопасности продукции легкой промышленности\"",
              "ТР ТС 019/2011 \"О безопасности средств индивидуальной защиты\"",
              "ТР ТС 005/2011 \"О безопасности упаковки\"",
              "Действие технических регламентов не распространяется"})},
        {.field = ArticleType,
         .objectName = "cbArtikul",
         .caption = "Модель/Артикул: ",
         .control = FieldControl::Choice,
         .preset = "Артикул",
         .list = fixedList({"Модель", "Артикул", "Модель / Артикул"})},
        {.field = Article, .objectName = "edArtikul", .besidePrevious = true, .maxLength = 50},
        {.field = SizeType,
         .objectName = "acCbSizeType",
         .caption = "Размер        тип: ",
         .control = FieldControl::Choice,
         .preset = NoSizeType,
         .list = fixedList(catalogueList("lp/size_types")),
         .when = isClothing},
        {.field = Size, .objectName = "ACcbSize", .besidePrevious = true, .when = isClothing},
        {.field = Size, .objectName = "ACcbSizeLinen", .caption = "Размер: ", .when = isLinen},
        {.field = Composition,
         .objectName = "mmSostav",
         .caption = "Состав изделия: ",
         .preset = "Хлопок 100%"},
    };
    fields << countryField();
    return fields << refusalFields() << permitFields() << consumerFields() << partyFields();
}

void react(CatalogueCard &card, CardField changed, bool composing)
{
    if (isLinen(card)) {
        const QString type = codes().categories(card[TariffCode]).value(0);
        if (changed != LinenType && !type.isEmpty())
            card.set(LinenType, type);
        else if (card[LinenType].isEmpty())
            card.set(LinenType, linenTypes().first());
    }
    if (changed != Heading && changed != LinenType)
        return;
    card.set(Composition, {});
    card.set(SizeType, catalogueList("lp/size_types").first());
    card.set(Size, "38");
    card.set(Gender, {});
    if (composing)
        fillSample(card);
}

/// A set has hardly more than its components.
std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const bool isSet = card.kind() == CardKind::Set;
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
    for (const auto &[field, message, afterGtin, forSets] : wanted) {
        const QString value = card[field].trimmed();
        const bool isRight = field == Heading      ? !codes().codes(value).isEmpty()
                             : field == TariffCode ? value.size() == CustomsCodeLength
                                                   : !value.isEmpty();
        if (!isRight && (forSets || !isSet))
            return CardFault{field, message, afterGtin};
    }
    return {};
}

QString mayJoin(const CatalogueCard &inTable, const CatalogueCard &added)
{
    if (inTable[Name] == added[Name])
        return "Вы пытаетесь добавить товар, который уже есть в таблице";
    if (isLinen(inTable) != isLinen(added))
        return "В таблице не могут одновременно находиться белье и одежда";
    return {};
}

QStringList prepare(QVector<CatalogueCard> &cards)
{
    QStringList strangeColours;
    for (CatalogueCard &card : cards) {
        if (card.unread)
            continue; // it isn't sent
        if (isClothing(card) && card[SizeType].trimmed().isEmpty())
            card.set(SizeType, NoSizeType);
        const QString colour = card[Colour].trimmed();
        if (!colour.isEmpty() && !catalogueList("lp/allowed_colours").contains(colour))
            strangeColours << colour;
    }
    if (strangeColours.isEmpty())
        return {};
    strangeColours.sort();
    strangeColours.removeDuplicates();
    return {"Цвета отсутствуют в списке допустимых \r\n" + strangeColours.join("  ") +
            "  \r\nВы уверены, что хотите их оставить?"};
}

QString tnved(const CatalogueCard &card)
{
    static const QStringList byWholeCode{"6112", "6211", "4203"};
    const QString heading = card[Heading].trimmed();
    if (heading == "4304")
        return "4304000000";
    return byWholeCode.contains(heading) ? card[TariffCode] : heading;
}

/// Clothing and linen have columns of their own in the list of goods.
GoodsText ofLinen(const char *member, CardField field)
{
    return {member, {}, [field](const CatalogueCard &card) {
                return isLinen(card) ? card[field] : QString();
            }};
}

GoodsText ofClothing(const char *member, CardField field, CardField second = {})
{
    return {member, {}, [field, second](const CatalogueCard &card) {
                return isLinen(card) ? QString() : (card[field] + ' ' + card[second]).trimmed();
            }};
}

/// The editor's feed has a few of them in another place.
QVector<CardAttribute> attributes()
{
    using Codec = AttributeCodec;
    QVector<CardAttribute> attributes = {
        articleAttribute(),
        {.id = 12, .field = ItemKind, .evenEmpty = true, .editorBefore = 13914},
        {.id = 36, .field = Colour, .evenEmpty = true},
        {.id = 557, .field = ConsumerAge, .evenEmpty = true, .when = isLinen},
        {.id = 13967, .field = Textile, .evenEmpty = true, .when = isLinen},
        {.id = 2483, .field = Composition, .evenEmpty = true, .when = isLinen},
        {.id = 15435, .field = Size, .evenEmpty = true, .when = isLinen},
        {.id = 14013, .field = Gender, .evenEmpty = true, .when = isClothing},
        {.id = 35,
         .field = Size,
         .codec = Codec::TypedText,
         .type = SizeType,
         .evenEmpty = true,
         .when = isClothing},
        {.id = 2483,
         .field = Composition,
         .evenEmpty = true,
         .editorBefore = 35,
         .when = isClothing},
        {.id = 2630, .field = Country, .codec = Codec::Country},
    };
    attributes << permitAttributes()
               << CardAttribute{.id = 13933, .field = TariffCode, .editorBefore = 2630}
               << partyAttributes()
               << QVector<CardAttribute>{
                      {.id = 14024, .field = Growth},
                      {.id = 557, .field = ConsumerAge, .when = isClothing},
                      {.id = 13836, .field = Standard, .evenEmpty = true},
                      {.id = 2504, .field = Brand, .use = AttributeUse::OnlyRead},
                      {.id = 2478, .field = Name, .use = AttributeUse::OnlyRead},
                  };
    return attributes;
}

QVector<UploadColumn> uploadColumns(const CatalogueCard &card)
{
    const QString type = "Тип (из справочника)";
    const QString article = "Модель / артикул производителя";
    QVector<UploadColumn> columns = {
        {Heading, "Код ТНВЭД", "Tnved", ""},
        {Name, "Полное наименование товара", "2478"},
        {Brand, "Товарный знак", "2504", "Значение из справочника, Текстовое значение"},
        {ArticleType, article, "13914", type, true},
        {Article, article, "13914"},
        {ItemKind, "Вид товара", "12"},
        {Colour, "Цвет", "36"},
    };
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
} // namespace Clothing

WorkbenchGroup clothingWorkbench()
{
    using namespace Clothing;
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
        .naming = {{"BrandNK", "cbBrand", "Брэнд"},
                   {"ColorNK", "cbColor", "Цвет"},
                   {"SizeNK", "cbRazmer", "Размер"},
                   {"MaterialNK", "cbMaterial", "Состав", false},
                   {"ArtikulNK", "cbArt", "Артикул"},
                   {"CountryNK", "cbCountry", "Страна", false},
                   {"PolNK", "cbZPol", "Пол"},
                   {"RostNK", "cbRost", "Рост", false}},
        .buildName = clothingName,
        .checkRow = checkRow,
        .react = react,
        .mayJoin = mayJoin,
        .prepare = prepare,
        .attributes = attributes(),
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
        .uploadColumns = uploadColumns,
        .orderColumns = {Quantity, ItemKind, Gender, Brand, Article, Colour, SizeType, Size,
                         Composition, TariffCode, Country},
        .checkedValues = {{Colour, fixedList(catalogueList("lp/allowed_colours")),
                           "Цвета отсутствуют в списке допустимых ",
                           " исправьте их и попробуйте снова", "Цвет не возможен.txt"},
                          {ItemKind, itemKinds(), "Вид изделия отсутствуют в списке допустимых ",
                           " исправьте его и попробуйте снова", "Вид изделия кривой.txt"}},
    };
}
