/*
 * Describes oils, brake fluids and antifreeze for the workbench, and autofluidsWorkbench() gathers
 * the parts into one WorkbenchGroup. The heading divides the cards into oils and other fluids,
 * which decides the brand control and, after a change of heading, the excise value. A refusal
 * letter in turn switches off the other permits in the feed. Cards from older workbooks go through
 * readOlderSpelling(), which brings their values into the spelling that the lists and the other
 * functions here compare with.
 */
#include "fluid_fields.h"
#include "workbench_groups.h"

#include "common_card_parts.h"
#include "entry_value.h"

// Named, so that the file can be compiled together with those of other groups.
namespace AutoFluids
{
using namespace CardFields;
using namespace FluidFields;

// The whole text is what the editor offers; the card keeps just "640", the part before the colon.
// NoExcise has no colon and is kept whole.
const QString EngineOil = "640: МОТОРНЫЕ МАСЛА ДЛЯ ДВИГАТЕЛЕЙ";
const QString NoExcise = "НЕ ЯВЛЯЕТСЯ ПОДАКЦИЗНЫМ ТОВАРОМ";

const CodeBook &codes()
{
    // Built on the first call and then kept, like the three lists below, so callers may hold on to
    // the reference.
    static const CodeBook book("autofluids");
    return book;
}

const DependentList &kinds()
{
    static const DependentList list("autofluids/kinds");
    return list;
}

const DependentList &purposes()
{
    static const DependentList list("autofluids/purposes");
    return list;
}

const DependentList &productBrands()
{
    static const DependentList list("autofluids/product_brands");
    return list;
}

bool isOil(const CatalogueCard &card)
{
    // The heading has to be the bare four digits. Any other value, an empty one included, makes
    // the card one of the other fluids.
    return card[Heading] == "2710" || card[Heading] == "3403";
}

/// Brake fluids and antifreeze.
bool isOtherFluid(const CatalogueCard &card)
{
    return !isOil(card);
}

bool isNew(const CatalogueCard &card)
{
    // A card gets its GoodId from the catalogue, so one without it, or with only spaces, isn't
    // there yet.
    return card[GoodId].trimmed().isEmpty();
}

bool needsPermits(const CatalogueCard &card)
{
    // A refusal letter stands in place of the permits: as soon as one is filled in, none of them
    // is sent.
    return card[Refusal].trimmed().isEmpty();
}

bool hasPermits(const CatalogueCard &card)
{
    // The three numbers are joined only to see whether at least one is filled; dates alone don't
    // count as a permit.
    return needsPermits(card) &&
           !(card[Registration] + card[Declaration] + card[ConformityCertificate])
                .trimmed()
                .isEmpty();
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    QVector<TableColumn> permits = permitColumns();
    // Renames whatever column permitColumns() puts first, so this relies on the registration
    // leading that list.
    permits.first().title = "Свидетельство о гос. регистрации";
    // In older workbooks the columns of Heading and TariffCode were both titled "Код ТНВЭД". The
    // title alone can't tell them apart there, only their order: the first is the heading, the
    // later one the ten digits. Moving either past the other would swap the two when such a
    // workbook is read.
    return QVector<TableColumn>{
               {Heading, "Код ТНВЭД"},
               {Name, "Наименование товара"},
               {Brand, "Товарный знак"},
               {ProductKind, "Вид товара"},
               {ProductBrand, "Марка продукции"},
               {Amount, "Объём / вес"},
               {AmountUnit, "ЕИ"},
               {PackageType, "Тип упаковки"},
               {PackageMaterial, "Материал упаковки"},
               {Purpose, "Функциональное назначение"},
               {Composition, "Состав"},
               {.field = TariffCode, .title = "ТН ВЭД 10", .olderTitle = "Код ТНВЭД"},
               {Classification, "ОКПД2"},
               {Excise, "Код подакцизного товара"},
               {Gtin, "ГТИН"},
               {Kind, "Признак"},
               {Country, "Страна", true},
               {Category, "Категория", true},
               {Refusal, "Отказное письмо", true},
           }
           << permits << TableColumn{AttachPermits, "Прикреплять РД к кодам", true}
           << partyColumns()
           << QVector<TableColumn>{
                  {{}, "", true}, {GoodId, "Id в каталоге", true}, {Status, "", true}};
}

/// Oils and other fluids have brands of their own, and only those of antifreeze are in capitals.
QVector<EditorField> productBrandFields()
{
    // Two controls serve the one value ProductBrand. Their conditions are opposites, so a card has
    // exactly one of them, and both take their entries from the same list, which is asked with the
    // card.
    const EditorField ofOils = {.field = ProductBrand,
                                .objectName = "accbSyrie",
                                .caption = "Марка продукции: ",
                                .hint = "Допустим ввод собственных марок продукции",
                                .control = FieldControl::Suggestion,
                                .list = productBrands(),
                                .when = isOil};
    // Everything not set below, such as the hint and the list, is the same for both controls.
    EditorField ofOthers = ofOils;
    ofOthers.objectName = "acbAntifriz";
    ofOthers.capitals = true;
    ofOthers.when = isOtherFluid;
    return {ofOils, ofOthers};
}

QVector<EditorField> optionalFields()
{
    return refusalFields() << permitFields() << attachPermitsField() << optionalCountryField()
                           << partyFields();
}

QVector<EditorField> fields()
{
    // As the list is fixed, the codes offered don't change with the card; Choice then allows
    // nothing beside them.
    EditorField code = customsCodeField(fixedList(codes().codes({})), "2710198200");
    code.control = FieldControl::Choice;
    code.button.hint = "Выбор из справочника ТН ВЭД ЕАЭС";
    QVector<EditorField> fields = {
        brandField("Товарный &знак: "),
        code,
        categoryField("cbKategoria", codes()),
        {.field = ProductKind,
         .objectName = "cbTipTNVed",
         .caption = "Вид товара:",
         .control = FieldControl::Suggestion,
         .list = kinds(),
         .usual = [](const CatalogueCard &card) { return kinds().usual(card); },
         .capitals = true},
    };
    // The order of appending is the order of the fields, and AmountUnit has to follow Amount
    // directly because it stands in the same row.
    fields << productBrandFields()
           << QVector<EditorField>{
                  {.field = Purpose,
                   .objectName = "acbFunction",
                   .caption = "Назначение:",
                   .control = FieldControl::Suggestion,
                   .list = purposes(),
                   .usual = [](const CatalogueCard &card) { return purposes().usual(card); },
                   .capitals = true},
                  {.field = Excise,
                   .objectName = "acbAkciz",
                   .caption = "Подакцизность:",
                   .control = FieldControl::Choice,
                   .list = fixedList({EngineOil, NoExcise}),
                   .entryValue = EntryValue::UpToColon},
                  {.field = Classification,
                   .objectName = "acOKPD",
                   .caption = "ОКПД2: ",
                   .control = FieldControl::Choice,
                   .list = DependentList("autofluids/okpd2"),
                   .entryValue = EntryValue::FirstTwelve},
                  {.field = Amount,
                   .objectName = "edVolume",
                   .caption = "Объем упаковки:  ",
                   .keys = Keys::DecimalPoint,
                   .maxLength = 50},
                  {.field = AmountUnit,
                   .objectName = "cbEi",
                   .control = FieldControl::Choice,
                   .preset = "мл",
                   .list = fixedList({"мл", "л", "г", "кг"}),
                   .besidePrevious = true},
              }
           << packageFields("КАНИСТРА")
           << EditorField{.field = Composition,
                          .objectName = "mSostav",
                          .caption = "Состав: ",
                          .control = FieldControl::Memo};
    // Reaches only the fields gathered so far. Those appended in the return statement keep the
    // setting they were made with, so a new field that should be found by any part belongs above
    // this loop.
    for (EditorField &field : fields)
        field.foundByAnyPart = true; // "моторное" finds "МАСЛО МОТОРНОЕ"
    return fields << setInWordsFields(
                         "Масло моторное (4 л); Антифриз (1 л); Фильтр масляный (1 шт)")
                  << optionalFields();
}

/// Another kind of goods has other brands, and excise is paid for engine oil alone.
void react(CatalogueCard &card, CardField changed, bool)
{
    // The category is still that of the heading before: oils of both headings have the same ones.
    if (changed != Heading || codes().categories(card[TariffCode]).contains(card[Category]))
        return;
    // Reached only when the heading was changed and the codes' categories no longer include the
    // card's. Going from 2710 to 3403 with a category that both have keeps the brand and the
    // excise the user chose; going to antifreeze replaces both.
    card.set(ProductBrand, productBrands().usual(card));
    // Cuts "640: ..." to "640", the same value that the editor's UpToColon entry gives; the full
    // text would match no entry of the field.
    card.set(Excise, isOil(card) ? EngineOil.section(u':', 0, 0) : NoExcise);
}

/// The editor's feed has the rest of them in another order.
QVector<CardAttribute> attributes()
{
    using Use = AttributeUse;
    // The table's feed keeps this order. For the editor sentAttributes() moves entries by
    // `editorBefore`, which looks only at entries standing earlier, so 2710 has to come before
    // 2673 here. The part from 15837 on then becomes 15837, 2673, 2710, 2713, 2483, 15448, 13796,
    // 3961, 2630. The id 13933 appears twice, but the two entries have different uses, so a feed
    // has at most one; the editor sends it only for new cards.
    QVector<CardAttribute> attributes = {
        {.id = 2478, .field = Name, .evenEmpty = true, .use = Use::ByEditor},
        {.id = 2504, .field = Brand, .evenEmpty = true, .use = Use::ByEditor},
        textAttribute(12, ProductKind),
        {.id = 13933, .field = TariffCode, .evenEmpty = true, .use = Use::ByEditor, .when = isNew},
        textAttribute(15837, ProductBrand),
        typedAttribute(15448, Amount, AmountUnit),
        {.id = 2710, .field = PackageType, .evenEmpty = true, .editorBefore = 15448},
        {.id = 2713, .field = PackageMaterial, .evenEmpty = true, .editorBefore = 15448},
        {.id = 2673, .field = Purpose, .evenEmpty = true, .editorBefore = 2710},
        {.id = 2483, .field = Composition, .evenEmpty = true, .editorBefore = 15448},
        {.id = 13933, .field = TariffCode, .use = Use::ByTable},
        {.id = 3961, .field = Classification},
        {.id = 13796, .field = Excise, .evenEmpty = true, .editorBefore = 3961},
        {.id = 2630, .field = Country, .codec = AttributeCodec::Country},
    };
    // A copy of each entry is taken, because its condition may be replaced before it is added.
    for (CardAttribute permit : permitAttributes()) {
        // The refusal letter must be left out of this: needsPermits() is false as soon as the
        // letter is filled in, so with that condition it would never be sent with a value.
        if (permit.field != Refusal)
            permit.when = needsPermits;
        attributes << permit;
    }
    // Again one id with two entries, one for each feed. A table's card sends it only when it has a
    // permit number. The editor's card needs no number, just no refusal letter and a value other
    // than "НЕТ".
    return attributes << CardAttribute{.id = 23811,
                                       .field = AttachPermits,
                                       .use = Use::ByTable,
                                       .when = hasPermits}
                      << CardAttribute{.id = 23811,
                                       .field = AttachPermits,
                                       .use = Use::ByEditor,
                                       .when =
                                           [](const CatalogueCard &card) {
                                               // An empty value passes this test as well, since
                                               // only an explicit "НЕТ" holds the attribute back.
                                               return needsPermits(card) &&
                                                      card[AttachPermits] != No;
                                           }}
                      << partyAttributes();
}

/// "Масло моторное, Север, объем 4 л"
QString buildName(const CatalogueCard &card, const Naming &)
{
    // The settings for names are ignored, as this group offers no naming options. The kind goes in
    // even when it is empty and is removed at the end.
    QStringList parts{firstUpper(card[ProductKind].trimmed())};
    if (isBrandName(card[Brand]))
        parts << card[Brand].trimmed();
    const QString unit = card[AmountUnit];
    // Both "л" and "мл" end with this letter and give "объем"; "г", "кг" and a missing unit give
    // "вес".
    const QString measure = unit.endsWith(u'л') ? QString("объем") : QString("вес");
    // Without an amount neither the measure nor the unit is named. The outer trimming removes the
    // space that an empty unit would leave behind: "вес 5".
    if (const QString amount = card[Amount].trimmed(); !amount.isEmpty())
        parts << (measure + ' ' + amount + ' ' + unit).trimmed();
    // Without this a card that has no kind would get a name beginning with a comma.
    parts.removeAll(QString());
    return parts.join(", ");
}

std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const bool isGoods = card.kind() != CardKind::Set;
    // A set needs only a name and a brand here; what describes a single product is asked of goods
    // alone.
    std::optional<CardFault> fault =
        missingValue(card, {{Name, "Необходимо указать название товара"},
                            {Brand, "Необходимо указать товарный знак"},
                            {Amount, "Необходимо указать объем/вес единицы", isGoods},
                            {AmountUnit, "Необходимо указать единицу объема/веса", isGoods},
                            {Composition, "Необходимо заполнить состав продукта", isGoods},
                            {Excise, "Необходимо указать подакцизность", isGoods}});
    // Goods always need a valid code, sets only until they have a GoodId. Each further test is
    // skipped once a fault was found, so the user is told of one at a time.
    if (!fault && (isGoods || isNew(card))) // the catalogue tells no code of sets
        fault = customsCodeFault(card, codes());
    if (!fault && isGoods && isNew(card)) // the catalogue has the category of its own cards
        fault = categoryFault(card, kinds());
    return fault;
}

/// Tables had no letters outside of Windows-1251, which six brands of oil end with. Users write
/// numbers with a comma, and what the catalogue has in capitals as they like.
void readOlderSpelling(CatalogueCard &card)
{
    // The lists have these values in capitals, and the editor's fields for kind and purpose turn
    // typing into capitals too.
    for (const CardField field : {ProductKind, PackageType, PackageMaterial, Purpose})
        card.set(field, card[field].toUpper());
    // "МЛ" becomes "мл", as the unit list has it; buildName() also looks for a small "л" to tell
    // volume from weight.
    card.set(AmountUnit, card[AmountUnit].toLower());
    // Shortens a code with text behind it to its first twelve characters, points included, just as
    // choosing an entry in the editor does.
    card.set(Classification, valueOfEntry(EntryValue::FirstTwelve, card[Classification]));
    // The amount's field takes numbers with a point, so "1,5" becomes "1.5".
    card.set(Amount, card[Amount].replace(u',', u'.'));
    // Corrects only the capitals of this one text; a value such as "640" stays as it is.
    if (card[Excise].compare(NoExcise, Qt::CaseInsensitive) == 0)
        card.set(Excise, NoExcise);
    const QStringList brands = productBrands()(card);
    for (const QString &brand : brands) {
        // A copy, because replace() changes the string in place and the list's own spelling is
        // still needed for the card.
        QString older = brand;
        // Each brand is written as an older table would have it, with "?" for the small digits,
        // and compared with the card's. A brand ending in "₁" is thus found by the same text
        // ending in "?", and the card gets the proper letter back. Brands without such digits
        // match only themselves, which changes nothing.
        if (older.replace(u'₁', u'?').replace(u'₂', u'?') == card[ProductBrand])
            card.set(ProductBrand, brand);
    }
}
} // namespace AutoFluids

WorkbenchGroup autofluidsWorkbench()
{
    using namespace AutoFluids;
    // The members have to stay in the order in which WorkbenchGroup declares them. Unlike the
    // default, sets may stand in the table with other cards here. mostCards isn't given, so a
    // table sends at most 500 cards at once, and naming stays empty, which fits a buildName that
    // takes no options.
    return {
        .key = "autofluids",
        .columns = columns,
        .fields = fields(),
        .headings = codes().headings(),
        .setsInTable = true,
        .optionalSwitch = true,
        .fillsByGtin = true,
        .buildName = buildName,
        .checkRow = checkRow,
        .react = react,
        .attributes = attributes(),
        .categoryId = [](const QString &name) { return kinds().idOf(name); },
        .sendsCategories = true,
        .goodsTexts = {{"productKind", ProductKind},
                       {"productBrand", ProductBrand},
                       goodsTextOf("volumeWeight", Amount, AmountUnit),
                       {"packageType", PackageType},
                       {"packMaterial", PackageMaterial},
                       {"functionalPurpose", Purpose},
                       {"structure", Composition},
                       {"okpd2Group", Classification},
                       {"exciseProductCode", Excise}},
        .listsAllStatuses = true,
        .readsSignedCards = true,
        .readOlderSpelling = readOlderSpelling,
    };
}
