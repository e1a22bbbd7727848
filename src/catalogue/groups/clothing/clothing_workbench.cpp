#include "clothing_fields.h"
#include "clothing_name.h"
#include "clothing_samples.h"
#include "customs_codes.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "check_digits.h"
#include "common_card_parts.h"
#include "countries.h"

using namespace CardFields;
using namespace ClothingFields;

bool isLinen(const CatalogueCard &card)
{
    return card[Heading] == "6302";
}

namespace
{
const QString NoSizeType = "---";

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

/// The codes of the card's heading; linen has them by its type.
QStringList customsCodes(const CatalogueCard &card)
{
    QStringList codes;
    for (const QString &entry : catalogueList("clothing/codes")) {
        if (!card[Heading].isEmpty() && entry.startsWith(card[Heading]) &&
            (!isLinen(card) || linenTypeOf(entry) == card[LinenType]))
            codes << entry;
    }
    return codes;
}

QVector<EditorField> fields()
{
    const QStringList ages{"ВЗРОСЛЫЙ", "ДЕТСКИЙ", "ЛЮБОЙ ВОЗРАСТ", "БЕЗ УКАЗАНИЯ ВОЗРАСТА"};
    QStringList colours = catalogueList("clothing/colours");
    colours.sort();
    return {
        {.field = LinenType,
         .objectName = "cbTip6302",
         .caption = "Тип белья:",
         .control = FieldControl::Choice,
         .preset = "Постельное",
         .list = fixedList(linenTypes()),
         .derived = [](const CatalogueCard &card) { return linenTypeOf(card[TariffCode]); },
         .changesOthers = true,
         .when = isLinen},
        {.field = TariffCode,
         .objectName = "edTNVED",
         .caption = "ТН ВЭД ЕАС:",
         .hint = "10-значный код ТН ВЭД ЕАС",
         .control = FieldControl::Suggestion,
         .list = customsCodes,
         .entryValue = EntryValue::TenDigits},
        {.field = ItemKind,
         .objectName = "ACcbVid",
         .caption = "Вид изделия: ",
         .control = FieldControl::Suggestion,
         .list =
             [](const CatalogueCard &card) {
                 QStringList kinds = catalogueList(isLinen(card) ? QString("clothing/linen_kinds")
                                                                 : QString("clothing/kinds"));
                 kinds.sort();
                 return kinds;
             },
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
         .proposed = catalogueList("clothing/allowed_colours"),
         .capitals = true},
        {.field = Textile,
         .objectName = "ACcbTextil",
         .caption = "Тип текстиля: ",
         .control = FieldControl::Suggestion,
         .list = fixedList(catalogueList("clothing/textile_types")),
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
         .list = fixedList(catalogueList("clothing/size_types")),
         .when = isClothing},
        {.field = Size, .objectName = "ACcbSize", .besidePrevious = true, .when = isClothing},
        {.field = Size, .objectName = "ACcbSizeLinen", .caption = "Размер: ", .when = isLinen},
        {.field = Composition,
         .objectName = "mmSostav",
         .caption = "Состав изделия: ",
         .preset = "Хлопок 100%"},
        {.field = Growth,
         .objectName = "edRost",
         .caption = "Рост: ",
         .control = FieldControl::Suggestion,
         .list =
             fixedList({"45-50",   "51-56",   "57-62",   "63-68",   "69-74",   "75-80",   "81-86",
                        "87-92",   "93-98",   "99-104",  "105-110", "111-116", "117-122", "123-128",
                        "129-134", "135-140", "141-146", "147-152", "153-158", "159-164", "165-170",
                        "171-176", "177-182", "183-188", "189-195", "196-202", "203-208"}),
         .optional = true},
        {.field = ConsumerAge,
         .objectName = "cbAge",
         .caption = "Возраст потребителя:",
         .control = FieldControl::Choice,
         .list =
             fixedList({"", "ВЗРОСЛЫЙ", "ДЕТИ 1-2 ГОДА", "ДЕТИ ОТ 2 ЛЕТ И СТАРШЕ", "ЛЮБОЙ ВОЗРАСТ",
                        "НОВОРОЖДЕННЫЕ", "РЕБЁНОК", NotClassifiedText, "НЕ ОПРЕДЕЛЕНО"}),
         .optional = true,
         .when = isClothing},
    };
}

void react(CatalogueCard &card, CardField changed, bool composing)
{
    if ((changed != Heading && changed != LinenType) || card.kind() == CardKind::Set)
        return;
    card.set(Composition, {});
    card.set(SizeType, catalogueList("clothing/size_types").first());
    card.set(Size, "38");
    card.set(Gender, {});
    if (isLinen(card) && card[LinenType].isEmpty())
        card.set(LinenType, linenTypes().first());
    if (composing)
        fillSample(card);
    // A code of another heading must not stay.
    if (composing || !card[TariffCode].startsWith(card[Heading]))
        card.set(TariffCode, customsCodes(card).value(0).left(10));
}

std::optional<CardFault> check(const CatalogueCard &card)
{
    if (card[Name].trimmed().isEmpty())
        return CardFault{Name, "Необходимо указать название товара"};
    if (card[Brand].trimmed().isEmpty())
        return CardFault{Brand, "Необходимо указать товарный знак"};
    if (card.kind() == CardKind::Set)
        return {};
    if (card[Article].trimmed().isEmpty())
        return CardFault{Article, "Необходимо заполнить артикул", true};
    if (card[Size].trimmed().isEmpty())
        return CardFault{Size, "Необходимо заполнить размер", true};
    if (card[Composition].trimmed().isEmpty())
        return CardFault{Composition, "Необходимо заполнить состав изделия", true};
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

/// What the table's colours and the list of faulty rows tell; `prepare` refuses the table.
std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    if (card.kind() == CardKind::Set)
        return CardFault{Kind, "Набор отправляется отдельно, кнопкой \"Отправить одну карточку на "
                               "модерацию\""};
    if (card[Heading].trimmed().toInt() == 0)
        return CardFault{Heading, "Указана не существующая группа ТН ВЭД"};
    if (card[TariffCode].size() != CustomsCodeLength)
        return CardFault{TariffCode, "Код ТН ВЭД должен содержать 10 знаков"};
    return check(card);
}

QVector<TableFinding> prepare(QVector<CatalogueCard> &cards)
{
    QStringList strangeColours;
    int strangeHeading = 0; // row
    bool hasKinds = true;
    bool hasCodes = true;
    for (qsizetype i = 0; i < cards.size(); ++i) {
        CatalogueCard &card = cards[i];
        if (card.unread)
            continue; // it isn't sent
        hasKinds = hasKinds && card.kind() && card.kind() != CardKind::Set;
        hasCodes = hasCodes && card[TariffCode].size() == CustomsCodeLength;
        if (card[Heading].trimmed().toInt() == 0 && strangeHeading == 0)
            strangeHeading = int(i) + 1;
        if (isClothing(card) && card[SizeType].trimmed().isEmpty())
            card.set(SizeType, NoSizeType);
        const QString colour = card[Colour].trimmed();
        if (!colour.isEmpty() && !catalogueList("clothing/allowed_colours").contains(colour))
            strangeColours << colour;
    }
    if (!hasKinds)
        return {{"Не для всех товаров в таблице заполнен признак карточек\r\nУкажите его в колонке "
                 "\"Признак\" (Единица товара или Техническая карточка)"}};
    if (!hasCodes)
        return {{"Не все коды ТН ВЭД содержат 10 знаков\r\nИсправьте таблицу и загрузите заново"}};
    if (strangeHeading > 0)
        return {{QString("В строке %1 указана не существующая группа ТН ВЭД").arg(strangeHeading)}};
    if (strangeColours.isEmpty())
        return {};
    strangeColours.sort();
    strangeColours.removeDuplicates();
    return {{"Цвета отсутствуют в списке допустимых \r\n" + strangeColours.join("  ") +
                 "  \r\nВы уверены, что хотите их оставить?",
             true}};
}

QStringList headingCodes()
{
    QStringList codes;
    for (const QString &heading : catalogueList("clothing/headings"))
        codes << heading.left(4);
    return codes;
}

QString tnved(const CatalogueCard &card)
{
    static const QStringList byWholeCode{"6112", "6211", "4203"};
    const QString heading = card[Heading].trimmed();
    if (heading == "4304")
        return "4304000000";
    return byWholeCode.contains(heading) ? card[TariffCode] : heading;
}

QStringList listLine(const CatalogueCard &card, const QString &inn)
{
    const bool linen = isLinen(card);
    const auto ofLinen = [&](CardField field) { return linen ? card[field] : QString(); };
    const QString size = linen ? QString() : card[Size] + ' ' + card[SizeType];
    return {card[Name],
            card[Brand],
            card[ItemKind],
            card[Article],
            card[Colour],
            size.trimmed(),
            linen ? QString() : card[Gender],
            card[Composition],
            ofLinen(Size),
            ofLinen(Textile),
            ofLinen(ConsumerAge),
            card[TariffCode],
            card[Heading],
            countryEntry(card[Country]),
            card[Country],
            inn,
            card[Status],
            card[Kind]};
}

using Codec = AttributeCodec;
QVector<CardAttribute> consumerAttributes()
{
    return {
        {.id = 14024, .field = Growth},
        {.id = 557, .field = ConsumerAge, .when = isClothing},
        {.id = 13836, .field = Standard, .evenEmpty = true},
    };
}

QVector<CardAttribute> tableAttributes()
{
    QVector<CardAttribute> attributes = {
        articleAttribute(),
        {.id = 12, .field = ItemKind, .evenEmpty = true},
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
        {.id = 2483, .field = Composition, .evenEmpty = true, .when = isClothing},
        {.id = 2630, .field = Country, .codec = Codec::Country},
    };
    return attributes << permitAttributes() << CardAttribute{.id = 13933, .field = TariffCode}
                      << partyAttributes() << consumerAttributes();
}

QVector<CardAttribute> editorAttributes()
{
    QVector<CardAttribute> attributes = {
        {.id = 12, .field = ItemKind, .evenEmpty = true},
        articleAttribute(),
        {.id = 36, .field = Colour, .evenEmpty = true},
        {.id = 14013, .field = Gender, .evenEmpty = true, .when = isClothing},
        {.id = 557, .field = ConsumerAge, .evenEmpty = true, .when = isLinen},
        {.id = 13967, .field = Textile, .evenEmpty = true, .when = isLinen},
        {.id = 2483, .field = Composition, .evenEmpty = true},
        {.id = 35,
         .field = Size,
         .codec = Codec::TypedText,
         .type = SizeType,
         .evenEmpty = true,
         .when = isClothing},
        {.id = 15435, .field = Size, .evenEmpty = true, .when = isLinen},
        {.id = 13933, .field = TariffCode, .evenEmpty = true},
        {.id = 2630, .field = Country, .codec = Codec::Country},
    };
    return attributes << permitAttributes() << partyAttributes() << consumerAttributes();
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

QStringList itemKinds(const CatalogueCard &card)
{
    return catalogueList(isLinen(card) ? QString("clothing/linen_kinds")
                                       : QString("clothing/kinds"));
}
} // namespace

WorkbenchGroup clothingWorkbench()
{
    return {
        .key = "lp",
        .columns = columns,
        .kinds = {CardKind::Unit, CardKind::Kit, CardKind::Set, CardKind::Technical},
        .fields = fields(),
        .headings = catalogueList("clothing/headings"),
        .firstHeading = 2,
        .setHeading = 21,
        .nameAlwaysEditable = true,
        .brandCaption = "&Брэнд: ",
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
        .check = check,
        .checkRow = checkRow,
        .react = react,
        .mayJoin = mayJoin,
        .prepare = prepare,
        .tableAttributes = tableAttributes(),
        .editorAttributes = editorAttributes(),
        .readAttributes = {{.id = 2504, .field = Brand}, {.id = 2478, .field = Name}},
        .tnved = tnved,
        .wording =
            {
                .moderationFailure = " при отправке на модерацию. Описание: ",
                .draftFailure = " при сохранении черновиков. Описание: ",
                .emptyAnswer = "Пришел пустой ответ при создании карточек. Попробуйте позже.",
                .noAnswer = "",
            },
        .listLine = listLine,
        .customsPrefixes = headingCodes(),
        .readsSignedCards = true,
        .uploadHeadings = {"4203", "6106", "6201", "6202", "6302"},
        .uploadColumns = uploadColumns,
        .orderColumns = {Quantity, ItemKind, Gender, Brand, Article, Colour, SizeType, Size,
                         Composition, TariffCode, Country},
        .checkedValues = {{Colour, fixedList(catalogueList("clothing/allowed_colours")),
                           "Цвета отсутствуют в списке допустимых ",
                           " исправьте их и попробуйте снова", "Цвет не возможен.txt"},
                          {ItemKind, itemKinds, "Вид изделия отсутствуют в списке допустимых ",
                           " исправьте его и попробуйте снова", "Вид изделия кривой.txt"}},
    };
}
