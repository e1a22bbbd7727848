/*
 * Sets up the workbench for cards of food supplements: the table's columns, the editor's fields,
 * the catalogue attributes behind them, the way a name is composed and the checks of a row.
 * bioWorkbench() gathers these into one WorkbenchGroup, partly as ready lists and partly as
 * functions that are called later with a card. Customs codes and product kinds come from two
 * shared lists, built on first use. Two facts about a card steer the rest: its veterinary tick
 * decides which fields, attributes and demands apply, and its GoodId tells a card the catalogue
 * already has from a new one.
 */
#include "bio_fields.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "common_card_parts.h"

// Named, so that the file can be compiled together with those of other groups.
namespace Supplements
{
using namespace CardFields;
using namespace BioFields;

// Counted in QString characters, that is UTF-16 units, after trimming. The message in checkRow()
// spells out 250 on its own, so the two have to change together.
constexpr int LongestName = 250;
// Both the editor's caption and the mark of an unfilled value: checkRow() compares the storage
// conditions with this exact text. If the caption is reworded, older tables that hold the present
// title would pass as filled in.
const QString StorageTitle = "Условия хранения:";

// Built on the first call and kept until the program ends, so each caller works with the same book
// and may hold on to the reference.
const CodeBook &codes()
{
    static const CodeBook book("bio");
    return book;
}

// The editor offers this list, checkCode() judges the category with it and bioWorkbench() takes
// category ids from it, so the three can't disagree.
const DependentList &kinds()
{
    static const DependentList list("bio/kinds");
    return list;
}

// Case and outer spaces don't matter, so "да " in a table counts as a yes. An empty or unknown
// value means no control.
bool isVeterinary(const CatalogueCard &card)
{
    return card[IsVeterinary].trimmed().toUpper() == Yes;
}

// An id made only of spaces counts as none. Both the editor's customs code in attributes() and the
// depth of the check in checkCode() hang on this.
bool isNew(const CatalogueCard &card)
{
    return card[GoodId].trimmed().isEmpty();
}

// The columns are the same for each card, hence the unnamed parameter. "ЕИ" is the older title of
// three columns and "Тип" of two, so an older title alone doesn't tell which field is meant; the
// current titles all differ.
QVector<TableColumn> columns(const CatalogueCard &)
{
    return {
        {TariffCode, "ТН ВЭД"},
        {Name, "Наименование товара"},
        {Brand, "Товарный знак"},
        {.field = AmountUnit, .title = "ЕИ объема", .olderTitle = "ЕИ"},
        {Amount, "Объем упаковки"},
        {Form, "Форма выпуска"},
        {PackageType, "Тип упаковки"},
        {PackageMaterial, "Материал"},
        {ProductKind, "Тип продукта"},
        {IsSupplement, "Является БАД"},
        {UseArea, "Область применения"},
        {Recommendations, "Рекомендации"},
        {Composition, "Состав"},
        {.field = ShelfLifeUnit, .title = "ЕИ срока", .olderTitle = "ЕИ"},
        {ShelfLife, "Срок годности"},
        {Storage, "Условия хранения"},
        {StandardKind, "Тип док."},
        {Standard, "Номер"},
        {Registration, "СГР"},
        {IsVeterinary, "Вет. контроль"},
        {.field = TotalMassUnit,
         .title = "ЕИ общего объема",
         .onlyWhenFilled = true,
         .olderTitle = "Тип"},
        {TotalMass, "Общий объем", true},
        {.field = Share, .title = "Доля компонента", .onlyWhenFilled = true, .olderTitle = "Тип"},
        {Component, "Компонент", true},
        {ProducerId, "ХС-производитель", true},
        {EnterpriseId, "ХС-предприятие", true},
        {Gtin, "ГТИН", true},
        {Kind, "Признак", true},
        {Category, "Категория", true},
        {GoodId, "Id в базе", true},
        {Country, "Страна", true},
        {Count, "В упаковке", true},
        {.field = CountUnit, .title = "ЕИ в упаковке", .onlyWhenFilled = true, .olderTitle = "ЕИ"},
        {Status, "", true},
    };
}

// The tick has no condition of its own, while the other fields hang on it through isVeterinary.
// With the same condition it could never be turned on in the editor, as its preset is No.
QVector<EditorField> veterinaryFields()
{
    // The share keeps its unit in the value, as "15%". Three digits are needed for 100 but let 999
    // through as well, so the upper bound is left to checkRow().
    return {
        {.field = IsVeterinary,
         .objectName = "ckbVetis",
         .caption = "Подлежит ветеринарному контролю",
         .control = FieldControl::Tick,
         .preset = No},
        {.field = TotalMass,
         .objectName = "edMassa",
         .caption = "Общая масса: ",
         .hint = "Общий объём / общая масса нетто подконтрольного продукта",
         .when = isVeterinary},
        {.field = TotalMassUnit,
         .objectName = "cbMassa",
         .control = FieldControl::Choice,
         .preset = "мг",
         .list = fixedList({"мг", "г"}),
         .besidePrevious = true,
         .when = isVeterinary},
        {.field = Component,
         .objectName = "edXC_tovar",
         .caption = "Подконтрольный компонент: ",
         .hint = "Наименование подконтрольного продукта",
         .when = isVeterinary},
        {.field = Share,
         .objectName = "edDolya",
         .caption = "Доля: ",
         .hint = "Процентная доля содержания подконтрольного продукта",
         .unit = "%",
         .unitInValue = true,
         .keys = Keys::Digits,
         .maxLength = 3,
         .when = isVeterinary},
        {.field = ProducerId,
         .objectName = "edXC",
         .caption = "ХС-производитель: ",
         .hint = "GUID (Глобальный идентификатор) хозяйствующего субъекта в реестре РСХН",
         .when = isVeterinary},
        {.field = EnterpriseId,
         .objectName = "edXS_adr",
         .caption = "Предприятие: ",
         .hint = "GUID (Глобальный идентификатор) предприятия в реестре РСХН",
         .when = isVeterinary},
    };
}

// The order of the list matters: a field with besidePrevious belongs beside the one before it, so
// a unit has to follow its amount directly. A field put between Amount and AmountUnit would take
// the unit to itself.
QVector<EditorField> fields()
{
    // The heading and the code are made as local values first, so that they can be adjusted before
    // they go into the list.
    EditorField heading = headingField(codes().headings(), "1204");
    heading.isAid = true; // the table has whole codes
    EditorField code = customsCodeField(codes());
    code.button.hint = "Выбор из справочника ТН ВЭД ЕАЭС";
    QVector<EditorField> fields = {
        brandField("Товарный &знак: "),
        heading,
        code,
        categoryField("cbKategoria", codes()),
        {.field = ProductKind,
         .objectName = "cbTipTNVed",
         .caption = "Тип продукта:",
         .control = FieldControl::Suggestion,
         .list = kinds(),
         .capitals = true},
        {.field = Amount, .objectName = "edVolume", .caption = "Объем единицы: ", .maxLength = 50},
        {.field = AmountUnit,
         .objectName = "cbEi",
         .control = FieldControl::Choice,
         .preset = "мг",
         .list = fixedList({"мг", "г", "кг", "мл", "л"}),
         .besidePrevious = true},
    };
    // The count goes right before the release form; attributes() repeats this place with
    // editorBefore.
    fields << countFields("Кол-во в упаковке: ")
           << EditorField{.field = Form,
                          .objectName = "edFormVip",
                          .caption = "Форма выпуска: ",
                          .hint =
                              "Форма выпуска в соответствии с указанной в СГР, инструкции, на "
                              "упаковке\r\n"
                              "Например: Капсулы по 0,3 г, Таблетки массой 700 мг, Пакеты по 2 г."}
           << packageFields("ПАКЕТ ПРЯМОУГОЛЬНЫЙ")
           << QVector<EditorField>{
                  {.field = ShelfLife,
                   .objectName = "edSrok",
                   .caption = "Срок годности: ",
                   .maxLength = 50},
                  {.field = ShelfLifeUnit,
                   .objectName = "cbEdSrok",
                   .control = FieldControl::Choice,
                   .preset = "сут; дн",
                   .list = fixedList({"ч", "сут; дн", "мес", "г; лет"}),
                   .besidePrevious = true},
                  {.field = StandardKind,
                   .objectName = "cbGost",
                   .caption = "Стандарт: ",
                   .control = FieldControl::Choice,
                   .preset = "ГОСТ",
                   .list = fixedList({"ГОСТ", "ТУ", "СТО", "СПЕЦИФИКАЦИЯ", "НЕ ОПРЕДЕЛЕНО"})},
                  {.field = Standard, .objectName = "edGost", .besidePrevious = true},
                  {.field = Registration,
                   .objectName = "edSGR",
                   .caption = "Свидетельство (СГР) ",
                   .hint = "Свидетельство о государственной регистрации"},
                  {.field = IsSupplement,
                   .objectName = "cbBad",
                   .caption = "Является БАД",
                   .control = FieldControl::Tick,
                   .preset = No},
                  {.field = Storage,
                   .objectName = "mUslovia",
                   .caption = StorageTitle,
                   .control = FieldControl::Memo},
                  {.field = Recommendations,
                   .objectName = "mRekom",
                   .caption = "Рекомендации по применению:",
                   .control = FieldControl::Memo},
                  {.field = UseArea,
                   .objectName = "edOblast",
                   .caption = "Область применения:",
                   .control = FieldControl::Memo},
                  {.field = Composition,
                   .objectName = "mSostav",
                   .caption = "Состав:",
                   .control = FieldControl::Memo},
              };
    return fields << veterinaryFields() << optionalCountryField();
}

// Each entry ties a numbered attribute to a card field. A typed one joins two fields, the value
// and its type: 500 with "мл" for the amount, or a document's number with "ГОСТ" for the standard.
QVector<CardAttribute> attributes()
{
    using Codec = AttributeCodec;
    // The customs code has two entries with one id. The table's entry has no condition, the
    // editor's applies only to new cards; a single entry would lose that difference.
    QVector<CardAttribute> attributes = {
        textAttribute(2478, Name),
        textAttribute(2504, Brand),
        {.id = 13933, .field = TariffCode, .evenEmpty = true, .use = AttributeUse::ByTable},
        {.id = 13933,
         .field = TariffCode,
         .evenEmpty = true,
         .use = AttributeUse::ByEditor,
         .when = isNew},
        typedAttribute(22311, Amount, AmountUnit),
        textAttribute(15776, Form),
        textAttribute(2710, PackageType),
        textAttribute(2713, PackageMaterial),
        textAttribute(15281, ProductKind),
        textAttribute(21505, IsSupplement),
        textAttribute(22305, UseArea),
        textAttribute(629, Recommendations),
        textAttribute(2483, Composition),
        typedAttribute(22287, ShelfLife, ShelfLifeUnit),
        textAttribute(22308, Storage),
        typedAttribute(4404, Standard, StandardKind),
        textAttribute(23765, Registration),
        textAttribute(23501, IsVeterinary),
    };
    // For the component the value is its name and the type is its share, so a share such as "15%"
    // stands where the other entries have a unit.
    QVector<CardAttribute> veterinary = {
        typedAttribute(23502, TotalMass, TotalMassUnit),
        typedAttribute(23503, Component, Share),
        textAttribute(15964, ProducerId),
        textAttribute(15967, EnterpriseId),
    };
    // Set in one place, so that an attribute added to the list above gets the condition too. It is
    // the same test that governs the fields in veterinaryFields() and the demands in checkRow().
    for (CardAttribute &attribute : veterinary)
        attribute.when = isVeterinary;
    // 15776 is the id of Form above. The count stands near the end here but goes before the
    // release form in the editor, so if the id of Form changes, this one has to follow.
    return attributes << veterinary
                      << CardAttribute{.id = 25,
                                       .field = Count,
                                       .codec = Codec::TypedText,
                                       .type = CountUnit,
                                       .editorBefore = 15776}
                      << CardAttribute{.id = 2630, .field = Country, .codec = Codec::Country};
}

/// "Биологически активная добавка, лецитин, бутылка, 500 мл, жидкость"
QString buildName(const CatalogueCard &card, const Naming &naming)
{
    // Parts are joined with a comma only when something already stands before them, so an empty
    // prefix leaves no comma at the start, and an empty part adds nothing.
    QString name = naming.prefix.trimmed();
    const auto add = [&](const QString &text) {
        if (!text.isEmpty())
            name += (name.isEmpty() ? QString() : QString(", ")) + text;
    };
    // A kind that equals the prefix, whatever its case, is left out so that the name doesn't say
    // it twice. The comparison has to come first, while the name still holds nothing but the
    // prefix.
    const QString kind = card[ProductKind].trimmed();
    const bool isTold = name.compare(kind, Qt::CaseInsensitive) == 0;
    // Without a prefix the kind opens the name and gets a capital; after one it goes on within the
    // sentence.
    if (naming["TipTovarNK"] && !isTold)
        add(name.isEmpty() ? firstUpper(kind) : withinSentence(kind));
    // The brand follows after a space, without a comma. The outer trimmed() is for an empty name,
    // where that space would come first.
    if (naming["BrandNK"] && isBrandName(card[Brand]))
        name = (name + ' ' + card[Brand].trimmed()).trimmed();
    if (naming["PackNK"])
        add(withinSentence(card[PackageType].trimmed()));
    // The unit has a preset, so it can be there without an amount; testing the amount keeps a lone
    // "мг" out of the name.
    if (const QString amount = card[Amount].trimmed(); naming["VolumeNK"] && !amount.isEmpty())
        add(amount + ' ' + card[AmountUnit]);
    if (naming["FormaNK"])
        add(withinSentence(card[Form].trimmed()));
    // The ending depends on no switch, and a blank one adds nothing.
    add(naming.ending.trimmed());
    return name;
}

/// The share of the controlled component, a whole number of percents; 0 for anything else.
int percents(QString share)
{
    // "15%", "15 %" and "15" all give 15. toInt() gives 0 for text that isn't wholly a number, so
    // "1.5%" and an empty share give 0. A minus sign is read as such, which is why the callers
    // treat zero and anything below it alike.
    share = share.trimmed();
    return (share.endsWith(u'%') ? share.chopped(1) : share).trimmed().toInt();
}

// How much is checked depends on the kind of card and on its id: a set with an id passes
// unchecked, a new set and goods with an id have their code checked, and new goods both the code
// and the category.
std::optional<CardFault> checkCode(const CatalogueCard &card)
{
    if (card.kind() == CardKind::Set && !isNew(card))
        return {}; // the catalogue tells no code of sets
    if (const std::optional<CardFault> fault = customsCodeFault(card, codes()))
        return fault;
    if (card.kind() == CardKind::Set || !isNew(card))
        return {}; // the catalogue has the category of its own cards
    // An empty category gets a message of its own; only a filled one goes on to categoryFault().
    const std::optional<CardFault> fault =
        missingValue(card, {{Category, "Необходимо выбрать категорию"}});
    return fault ? fault : categoryFault(card, kinds());
}

// Returns the first fault found, so a row with several shows them one at a time: missing values,
// then a share that is too large, then a long name, then the code and category. An empty result
// means that the row passed.
std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const bool isGoods = card.kind() != CardKind::Set;
    // A set is never controlled, whatever its veterinary value says.
    const bool isControlled = isGoods && isVeterinary(card);
    // Values that only look filled in are blanked in a copy, and the search for missing values
    // runs on that copy; the caller's card stays as it was written.
    CatalogueCard written = card;
    // Older tables have the field's title where nothing was written.
    if (card[Storage].trimmed() == StorageTitle)
        written.set(Storage, {});
    // A share of "0%" or one that can't be read is cleared, so the list below reports it as not
    // given, though only for a controlled product.
    if (percents(card[Share]) <= 0)
        written.set(Share, {});
    // The last value of an entry tells whether the demand holds for this card. A set needs just
    // the first two, the name and the brand.
    const QVector<WantedValue> wanted = {
        {Name, "Необходимо указать название товара"},
        {Brand, "Необходимо указать товарный знак"},
        {Amount, "Необходимо указать объём / массу нетто единицы потребления", isGoods},
        {PackageType, "Необходимо выбрать тип упаковки из предложенных вариантов", isGoods},
        {PackageMaterial, "Необходимо выбрать материал упаковки из предложенных вариантов",
         isGoods},
        {ShelfLife, "Необходимо указать срок годности", isGoods},
        {Form, "Необходимо указать форму выпуска", isGoods},
        {Storage, "Необходимо указать условия хранения", isGoods},
        {Registration, "Необходимо указать номер свидетельства о государственной регистрации",
         isGoods},
        {Standard, "Необходимо указать номер ГОСТ / ТУ / СТО / Спецификации", isGoods},
        {Composition, "Необходимо заполнить состав продукта", isGoods},
        {UseArea, "Необходимо заполнить область применения", isGoods},
        {Recommendations, "Необходимо заполнить рекомендации по употреблению", isGoods},
        {TotalMass, "Необходимо заполнить общий объём / общую массу нетто продукта", isControlled},
        {Component, "Необходимо заполнить наименование подконтрольного продукта", isControlled},
        {Share, "Необходимо указать долю в % подконтрольного продукта", isControlled},
        {ProducerId,
         "Необходимо заполнить GUID (Глобальный идентификатор) хозяйствующего субъекта в реестре "
         "РСХН",
         isControlled},
        {EnterpriseId,
         "Необходимо заполнить GUID (Глобальный идентификатор) предприятия в реестре РСХН",
         isControlled},
    };
    if (const std::optional<CardFault> missing = missingValue(written, wanted))
        return missing;
    // A controlled product has a share above zero by now, so only the upper bound is left: "100%"
    // passes and "101%" doesn't.
    if (isControlled && percents(card[Share]) > 100)
        return CardFault{Share, "Процентная доля не может быть больше 100%"};
    if (card[Name].trimmed().size() > LongestName)
        return CardFault{Name, "Максимальная длина наименования 250 символов"};
    return checkCode(card);
}

/// The catalogue's lists are in capitals.
QStringList prepare(QVector<CatalogueCard> &cards)
{
    for (CatalogueCard &card : cards) {
        if (card.unread)
            continue; // it isn't sent
        // Just these five fields change their case; names, brands, units and free texts stay as
        // written.
        for (const CardField field :
             {Form, PackageType, PackageMaterial, ProductKind, StandardKind})
            card.set(field, card[field].trimmed().toUpper());
        // Brings the share to one spelling: "15" and "15 %" both become "15%". A share that is
        // zero or can't be read is left as entered.
        if (const int share = percents(card[Share]); share > 0)
            card.set(Share, QString::number(share) + '%');
    }
    return {};
}

} // namespace Supplements

// The fields, headings and attributes are worked out during this call, while columns, buildName,
// checkRow and prepare are handed over as functions. fields() uses StorageTitle, so don't call
// this from another file's static initialiser, where that constant may not be ready.
WorkbenchGroup bioWorkbench()
{
    using namespace Supplements;
    // The first text of each naming entry is the key that buildName() looks up, so a key has to be
    // changed in both places.
    return {
        .key = "bio",
        .columns = columns,
        .fields = fields(),
        .headings = codes().headings(),
        .optionalSwitch = true,
        .markedSince = QDate(2023, 1, 1),
        .standardSince = QDate(2023, 9, 1),
        .naming = {{"TipTovarNK", "cbTipProd", "Тип продукта"},
                   {"BrandNK", "cbBrand", "Товарный знак"},
                   {"PackNK", "cbUpak", "Упаковка", false, true},
                   {"VolumeNK", "cbVes", "Объем"},
                   {"FormaNK", "cbForma", "Форма выпуска"}},
        .prefix = "Биологически активная добавка",
        .hasEnding = true,
        .namingPerGroup = true,
        .buildName = buildName,
        .checkRow = checkRow,
        .prepare = prepare,
        .attributes = attributes(),
        .categoryId = [](const QString &name) { return kinds().idOf(name); },
        .sendsCategories = true,
        .keyBesideToken = true,
        .goodsTexts = {{"productType", ProductKind},
                       {"packageType", PackageType},
                       {"packMaterial", PackageMaterial},
                       {"releaseForm", Form},
                       goodsTextOf("unitVolumeWeight", Amount, AmountUnit),
                       goodsTextOf("expireDuration", ShelfLife, ShelfLifeUnit),
                       {"country", Country},
                       {"structure", Composition},
                       {"recommendForUse", Recommendations},
                       {"applicationArea", UseArea},
                       {"storageConditions", Storage}},
        .keyInFileNames = true,
    };
}
