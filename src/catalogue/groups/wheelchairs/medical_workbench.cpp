#include "certificate_search.h"
#include "clothing_name.h"
#include "clothing_parts.h"
#include "medical_fields.h"
#include "workbench_groups.h"

#include "code_book.h"
#include "common_card_parts.h"
#include "customs_codes.h"

// Named, so that the file can be compiled together with those of other groups.
namespace MedicalDevices
{
using namespace CardFields;
using namespace MedicalFields;

const QString Masks = "Маски лицевые для защиты дыхательных путей";
const QString Tubes = "Пробирки";
const QString AbsorbentSheets = "Пеленки впитывающие для взрослых";
const QString Cleaners = "Оборудование для обеззараживания и очистки";
const QString Tomographs = "Томографы рентгеновские компьютерные медицинские";
const QString OrthopaedicAids = "Изделия и аксессуары ортопедические";

const CodeBook &codes()
{
    static const CodeBook book("wheelchairs");
    return book;
}

const DependentList &kinds()
{
    static const DependentList list("wheelchairs/kinds");
    return list;
}

const DependentList &sizes()
{
    static const DependentList list("wheelchairs/sizes");
    return list;
}

// What a card has follows from its category.
using CardTest = std::function<bool(const CatalogueCard &)>;

CardTest only(const QStringList &categories)
{
    return [categories](const CatalogueCard &card) {
        return categories.contains(card[Category].trimmed());
    };
}

CardTest allBut(const QStringList &categories)
{
    return [isOne = only(categories)](const CatalogueCard &card) { return !isOne(card); };
}

const CardTest hasCount = allBut({Cleaners, Tomographs, OrthopaedicAids});
const CardTest hasComposition = allBut({Tubes, Cleaners, Tomographs});
const CardTest hasArticle = only({Cleaners, Tomographs});
const CardTest isSingleUse = only({Masks, Tubes});
const CardTest isTube = only({Tubes});
const CardTest hasSizeInWords = only({Masks, AbsorbentSheets});

/// Gloves have sizes of a list.
bool hasSizeOfList(const CatalogueCard &card)
{
    return !sizes()(card).isEmpty();
}

bool hasSize(const CatalogueCard &card)
{
    return hasSizeOfList(card) || hasSizeInWords(card);
}

/// Other goods have a size as well, but the catalogue doesn't ask for it.
bool hasOwnSize(const CatalogueCard &card)
{
    return !hasSize(card) && hasCount(card) && !isTube(card);
}

QStringList customsCodes(const CatalogueCard &card)
{
    return codes().codes(card[Heading]);
}

QStringList categories(const CatalogueCard &card)
{
    return codes().categories(card[TariffCode]);
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    return QVector<TableColumn>{
               {Heading, "Код ТНВЭД"},
               {Name, "Наименование товара"},
               {Brand, "Товарный знак"},
               {ItemKind, "Вид товара"},
               {Count, "Кол-во в упаковке"},
               {CountUnit, "ЕИ кол-ва"},
               {UseTerm, "Характеристика срока использования"},
               {ServiceLife, "Срок службы"},
               {ServiceLifeUnit, "ЕИ срока"},
               {DeviceCertificate, "Рег. удостоверение"},
               {SingleUse, "Одноразовый", true},
               {Composition, "Состав", true},
               {Size, "Размер", true},
               {ArticleType, "Арт.Тип", true},
               {Article, "Артикул", true},
               {Sterile, "Стерильный", true},
               {Volume, "Объем/вес нетто", true},
               {VolumeUnit, "ЕИ объема", true},
               {PurchaseCode, "Код вида ТРУ", true},
               {Purpose, "Назначение", true},
               {Method, "Способ", true},
               {TariffCode, "ТН ВЭД 10"},
               {Gtin, "ГТИН"},
               {Kind, "Признак"},
               {Category, "Категория"},
               {GoodId, "Id в каталоге", true},
               {Country, "Страна", true},
               {Refusal, "Отказное письмо", true},
           }
           << permitColumns() << partyColumns()
           << QVector<TableColumn>{
                  {Growth, "Рост", true}, {ConsumerAge, "Возраст", true}, {Status, "", true}};
}

/// What the catalogue has no attribute for helps to keep the table.
EditorField keptInTable(EditorField field)
{
    field.hint = "Хранится только в таблице: в каталог не отправляется";
    field.onlyInTable = true;
    return field;
}

EditorField listedByCategory(CardField field, const QString &objectName, const QString &caption,
                             const QString &listName)
{
    const DependentList list("wheelchairs/" + listName);
    return keptInTable(
        {.field = field,
         .objectName = objectName,
         .caption = caption,
         .control = FieldControl::Choice,
         .list = list,
         .when = [list](const CatalogueCard &card) { return !list(card).isEmpty(); }});
}

QVector<EditorField> measureFields()
{
    return {
        {.field = Count,
         .objectName = "edKolUpak",
         .caption = "Количество: ",
         .hint = "Количество единиц в упаковке",
         .maxLength = 50,
         .when = hasCount},
        {.field = CountUnit,
         .objectName = "cbColUpak",
         .control = FieldControl::Choice,
         .preset = "шт.",
         .list = fixedList({"шт.", "пакетик", "пакетиков", "саше", "пара", "пары"}),
         .besidePrevious = true,
         .when = hasCount},
        {.field = Size,
         .objectName = "acSize",
         .caption = "Размер: ",
         .control = FieldControl::Choice,
         .list = sizes(),
         .when = hasSizeOfList},
        {.field = Size, .objectName = "acSizeWords", .caption = "Размер: ", .when = hasSizeInWords},
        keptInTable(
            {.field = Size, .objectName = "acSizeOwn", .caption = "Размер: ", .when = hasOwnSize}),
        {.field = SingleUse,
         .objectName = "ckOdnoras",
         .caption = "Является одноразовым",
         .control = FieldControl::Tick,
         .preset = No,
         .when = isSingleUse},
        keptInTable({.field = Sterile,
                     .objectName = "ckSteril",
                     .caption = "Является стерильным",
                     .control = FieldControl::Tick,
                     .preset = No,
                     .when = isTube}),
        keptInTable({.field = Volume,
                     .objectName = "edVolume",
                     .caption = "Объем/вес нетто",
                     .maxLength = 50,
                     .when = isTube}),
        keptInTable({.field = VolumeUnit,
                     .objectName = "cbVolume",
                     .control = FieldControl::Choice,
                     .preset = "мл",
                     .list = fixedList({"мл", "л", "г", "кг"}),
                     .besidePrevious = true,
                     .when = isTube}),
    };
}

QVector<EditorField> fields()
{
    QVector<EditorField> fields = {
        brandField("&Брэнд: "),
        headingField(codes().headings(), "4015"),
        {.field = TariffCode,
         .objectName = "edTNVED",
         .caption = "ТН ВЭД ЕАС:",
         .hint = "10-значный код ТН ВЭД ЕАС",
         .control = FieldControl::Suggestion,
         .list = customsCodes,
         .entryValue = EntryValue::TenDigits,
         .button = {.text = "?", .hint = "Выбор из справочника ТН ВЭД ЕАЭС"},
         .forSets = true},
        {.field = Category,
         .objectName = "cbKategoriya",
         .caption = "Категория:",
         .control = FieldControl::Choice,
         .list = categories},
        {.field = ItemKind,
         .objectName = "ACcbVid",
         .caption = "Вид изделия: ",
         .control = FieldControl::Suggestion,
         .list = kinds(),
         .capitals = true},
        {.field = DeviceCertificate,
         .objectName = "edRegMed",
         .caption = "Рег. удостоверен: ",
         .hint = "Регистрационное удостоверение",
         .button = {.objectName = "SpeedButton2",
                    .text = "Найти",
                    .hint = "Найти удостоверение в реестре Росздравнадзора и выбрать модель",
                    .find =
                        [](QWidget &window, OperatorExchange &exchange, const CatalogueCard &card) {
                            return searchCertificate(window, exchange, card[DeviceCertificate]);
                        }}},
        {.field = UseTerm,
         .objectName = "cbSrokIsp",
         .caption = "Срок использ.= ",
         .hint = "Характеристика срока использования",
         .control = FieldControl::Choice,
         .preset = "СРОК ГОДНОСТИ",
         .list =
             fixedList({"СРОК ГОДНОСТИ", "СРОК СЛУЖБЫ", "СРОК ИСПОЛЬЗОВАНИЯ НЕ УСТАНАВЛИВАЕТСЯ"})},
        {.field = ServiceLife,
         .objectName = "edSrokSlug",
         .caption = "Срок службы: ",
         .maxLength = 50},
        {.field = ServiceLifeUnit,
         .objectName = "cbSrokSlug",
         .control = FieldControl::Choice,
         .preset = "г; лет",
         .list = fixedList({"сут; дн", "мес", "г; лет"}),
         .besidePrevious = true},
    };
    fields << measureFields()
           << QVector<EditorField>{
                  {.field = ArticleType,
                   .objectName = "cbArtikul",
                   .caption = "Модель/Артикул: ",
                   .control = FieldControl::Choice,
                   .preset = "Артикул",
                   .list = fixedList({"Модель", "Артикул", "Модель / Артикул"}),
                   .when = hasArticle},
                  {.field = Article,
                   .objectName = "edArtikul",
                   .besidePrevious = true,
                   .maxLength = 50,
                   .when = hasArticle},
                  {.field = Composition,
                   .objectName = "mmSostav",
                   .caption = "Состав изделия: ",
                   .when = hasComposition},
                  listedByCategory(PurchaseCode, "acTru", "Код вида ТРУ: ", "ktru"),
                  listedByCategory(Purpose, "acFunk", "Назначение: ", "purposes"),
                  listedByCategory(Method, "acSposob", "Cпособ: ", "methods"),
                  countryField(),
              };
    return fields << refusalFields() << permitFields() << Clothing::consumerFields()
                  << partyFields();
}

QVector<CardAttribute> attributes()
{
    using Codec = AttributeCodec;
    CardAttribute article = articleAttribute();
    article.when = hasArticle;
    return QVector<CardAttribute>{
               {.id = 12, .field = ItemKind, .evenEmpty = true},
               article,
               {.id = 25,
                .field = Count,
                .codec = Codec::TypedText,
                .type = CountUnit,
                .evenEmpty = true,
                .when = hasCount},
               {.id = 676, .field = SingleUse, .evenEmpty = true, .when = isSingleUse},
               {.id = 2483, .field = Composition, .evenEmpty = true, .when = hasComposition},
               {.id = 15435, .field = Size, .evenEmpty = true, .when = hasSizeInWords},
               {.id = 422, .field = Size, .evenEmpty = true, .when = hasSizeOfList},
               {.id = 23513, .field = UseTerm, .evenEmpty = true},
               {.id = 23555, .field = DeviceCertificate, .evenEmpty = true},
               {.id = 23515,
                .field = ServiceLife,
                .codec = Codec::TypedText,
                .type = ServiceLifeUnit,
                .evenEmpty = true},
               {.id = 13933, .field = TariffCode, .evenEmpty = true},
               {.id = 2630, .field = Country, .codec = Codec::Country},
           }
           << permitAttributes() << partyAttributes()
           << QVector<CardAttribute>{{.id = 14024, .field = Growth},
                                     {.id = 557, .field = ConsumerAge}};
}

/// "Маска лицевая Практика". Of what the goods don't have nothing is told.
QString buildName(const CatalogueCard &card, Naming naming)
{
    for (const auto &[option, field] : {std::pair(QString("MaterialNK"), Composition),
                                        std::pair(QString("ArtikulNK"), Article)}) {
        if (card[field].trimmed().isEmpty())
            naming.options[option] = false;
    }
    const QString kind = card[ItemKind].trimmed();
    return Clothing::clothingNameOf(card, naming, kind, kind);
}

std::optional<CardFault> checkCertificate(const CatalogueCard &card)
{
    const QString certificate = card[DeviceCertificate].trimmed();
    const qsizetype separator = certificate.indexOf(":::");
    if (certificate.isEmpty())
        return CardFault{DeviceCertificate,
                         "Необходимо указать номер регистрационного удостоверения "
                         "Росздравнадзора"};
    if (separator <= 0 || separator + 3 == certificate.size())
        return CardFault{DeviceCertificate,
                         "Номер регистрационного удостоверения должен состоять из\r\n"
                         "номера бланка и наименования модели, разделенных тремя двоеточиями, без "
                         "пробелов\r\n(Пример: РЗН 2015/3359:::Маска медицинская одноразовая "
                         "трехслойная, по ТУ 9398-001-02821853-2015 )"};
    return {};
}

std::optional<CardFault> checkCode(const CatalogueCard &card)
{
    const bool isNew = card[GoodId].trimmed().isEmpty();
    if (card.kind() == CardKind::Set && !isNew)
        return {}; // the catalogue tells no code of sets
    const QString code = card[TariffCode].trimmed();
    if (code.size() != CustomsCodeLength)
        return CardFault{TariffCode, "Код ТН ВЭД должен содержать 10 знаков"};
    if (codes().codes(code.left(4)).isEmpty())
        return CardFault{TariffCode, "Указана не существующая группа ТН ВЭД"};
    // What a card has and what is sent of it follow from the category.
    const QString category = card[Category].trimmed();
    if (card.kind() != CardKind::Set && isNew && kinds().idOf(category).isEmpty())
        return CardFault{Category, category.isEmpty()
                                       ? "Необходимо выбрать категорию"
                                       : "Категории \"" + category + "\" нет в каталоге"};
    return {};
}

/// Only what the editor shows for the card can be missing.
std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    if (card[Name].trimmed().isEmpty())
        return CardFault{Name, "Необходимо заполнить наименование товара"};
    if (card[Brand].trimmed().isEmpty())
        return CardFault{Brand, "Необходимо заполнить товарный знак"};
    if (card.kind() == CardKind::Set)
        return card.components.isEmpty()
                   ? CardFault{{}, "Необходимо указать ГТИН товаров, входящих в состав набора"}
                   : checkCode(card);
    if (const std::optional<CardFault> fault = checkCertificate(card))
        return fault;
    if (card[ServiceLife].trimmed().isEmpty())
        return CardFault{ServiceLife, "Необходимо указать срок службы товара"};
    if (hasCount(card) && card[Count].trimmed().isEmpty())
        return CardFault{Count, "Необходимо указать количество единиц употребления в "
                                "потребительской упаковке"};
    if (hasSize(card) && card[Size].trimmed().isEmpty())
        return CardFault{Size, "Необходимо указать размер изделия"};
    return checkCode(card);
}
} // namespace MedicalDevices

WorkbenchGroup medicalWorkbench()
{
    using namespace MedicalDevices;
    return {
        .key = "wheelchairs",
        .columns = columns,
        .kinds = {CardKind::Unit, CardKind::Set, CardKind::Technical},
        .fields = fields(),
        .headings = codes().headings(),
        .setHeading = "9619",
        .copyTitle = "Техническая карточка (новая)",
        .naming = {{"BrandNK", "cbBrand", "Брэнд"},
                   {"MaterialNK", "cbMaterial", "Состав", false},
                   {"ArtikulNK", "cbArt", "Артикул"},
                   {"CountryNK", "cbCountry", "Страна", false},
                   {"RostNK", "cbRost", "Рост", false}},
        .buildName = buildName,
        .checkRow = checkRow,
        .attributes = attributes(),
        .tnved = [](const CatalogueCard &card) { return card[TariffCode].left(CustomsCodeLength); },
        .categoryId = [](const QString &name) { return kinds().idOf(name); },
        .sendsCategories = true,
        .goodsTexts = {{"productKind", ItemKind},
                       {"country", Country},
                       {"size", Size},
                       {"structure", Composition},
                       {"consumerAge", ConsumerAge}},
    };
}
