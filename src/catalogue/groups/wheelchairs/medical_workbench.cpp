/*
 * Describes the workbench of medical devices: its table columns, editor fields, catalogue
 * attributes, name and row checks, gathered into one WorkbenchGroup at the end. The category of a
 * card drives nearly all of it. The tests near the top tell from the category what a card has, and
 * the editor, the row check and the attributes share them, so that a value hidden in the editor is
 * neither demanded nor sent. Categories without a fixed test are told apart by lists that give
 * entries for a card or none.
 */
#include "certificate_search.h"
#include "clothing_name.h"
#include "clothing_parts.h"
#include "medical_fields.h"
#include "workbench_groups.h"

#include "common_card_parts.h"

// Named, so that the file can be compiled together with those of other groups.
namespace MedicalDevices
{
using namespace CardFields;
using namespace MedicalFields;

// These names are compared with the card's category as whole texts, so they must match the
// catalogue's spelling exactly. They have to stay above the tests, which copy them while the
// program starts, in the order of definition.
const QString Masks = "Маски лицевые для защиты дыхательных путей";
const QString Tubes = "Пробирки";
const QString AbsorbentSheets = "Пеленки впитывающие для взрослых";
const QString Cleaners = "Оборудование для обеззараживания и очистки";
const QString Tomographs = "Томографы рентгеновские компьютерные медицинские";
const QString OrthopaedicAids = "Изделия и аксессуары ортопедические";

const CodeBook &codes()
{
    // Built on the first call and kept for the rest of the run; the editor fields, the headings
    // and the row checks share it.
    static const CodeBook book("wheelchairs");
    return book;
}

const DependentList &kinds()
{
    // Serves three ends: suggestions for the kind of item, the check of a new card's category, and
    // the ids of categories.
    static const DependentList list("wheelchairs/kinds");
    return list;
}

const DependentList &sizes()
{
    // Asked with a card, it gives the sizes allowed for it; an empty answer means that the card
    // has no listed sizes.
    static const DependentList list("wheelchairs/sizes");
    return list;
}

// What a card has follows from its category.
using CardTest = std::function<bool(const CatalogueCard &)>;

CardTest only(const QStringList &categories)
{
    // The list is captured by copy, since the test outlives the call that made it. The card's
    // category is trimmed, the given names are taken as they stand.
    return [categories](const CatalogueCard &card) {
        return categories.contains(card[Category].trimmed());
    };
}

CardTest allBut(const QStringList &categories)
{
    // A card without a category passes, as it is none of those named; with only() it would fail.
    return [isOne = only(categories)](const CatalogueCard &card) { return !isOne(card); };
}

// For a card of test tubes hasCount, isSingleUse and isTube hold, while hasComposition, hasArticle
// and hasSizeInWords don't. Before a category is chosen, the two allBut tests hold and the others
// fail, so count and composition are offered from the start.
const CardTest hasCount = allBut({Cleaners, Tomographs, OrthopaedicAids});
const CardTest hasComposition = allBut({Tubes, Cleaners, Tomographs});
const CardTest hasArticle = only({Cleaners, Tomographs});
const CardTest isSingleUse = only({Masks, Tubes});
const CardTest isTube = only({Tubes});
const CardTest hasSizeInWords = only({Masks, AbsorbentSheets});

/// Gloves have sizes of a list.
bool hasListedSize(const CatalogueCard &card)
{
    // No category is named here: an entry in the list of sizes is enough to give its goods a size.
    return !sizes()(card).isEmpty();
}

/// The catalogue asks for no size of other goods.
bool hasSize(const CatalogueCard &card)
{
    return hasListedSize(card) || hasSizeInWords(card);
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    // The card isn't looked at: the group has the same columns whatever the category. Permit and
    // party columns come from shared functions and stand between the group's own.
    return QVector<TableColumn>{
               {Heading, "Код ТНВЭД"},
               {Name, "Наименование товара"},
               {Brand, "Товарный знак"},
               {ItemKind, "Вид товара"},
               {Count, "Кол-во в упаковке"},
               {CountUnit, "ЕИ кол-ва"},
               {UseKind, "Характеристика срока использования"},
               {UseTerm, "Срок службы"},
               {UseTermUnit, "ЕИ срока"},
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

/// The catalogue has no attribute for these.
QVector<EditorField> fieldsOfTheTable()
{
    // Makes a choice whose entries depend on the card, and which is shown only while there are
    // some. The list goes into the condition by copy, because the local one is gone when the
    // editor asks.
    const auto ofCategory = [](CardField field, const QString &objectName, const QString &caption,
                               const QString &listName) {
        const DependentList list("wheelchairs/" + listName);
        return EditorField{
            .field = field,
            .objectName = objectName,
            .caption = caption,
            .control = FieldControl::Choice,
            .list = list,
            .when = [list](const CatalogueCard &card) { return !list(card).isEmpty(); }};
    };
    QVector<EditorField> fields = {
        {.field = Sterile,
         .objectName = "ckSteril",
         .caption = "Является стерильным",
         .control = FieldControl::Tick,
         .preset = No,
         .besidePrevious = true,
         .when = isTube},
        {.field = Volume,
         .objectName = "edVolume",
         .caption = "Объем/вес нетто",
         .maxLength = 50,
         .when = isTube},
        {.field = VolumeUnit,
         .objectName = "cbVolume",
         .control = FieldControl::Choice,
         .preset = "мл",
         .list = fixedList({"мл", "л", "г", "кг"}),
         .besidePrevious = true,
         .when = isTube},
        ofCategory(PurchaseCode, "acTru", "Код вида ТРУ: ", "ktru"),
        ofCategory(Purpose, "acFunk", "Назначение: ", "purposes"),
        ofCategory(Method, "acSposob", "Cпособ: ", "methods"),
    };
    // Set here for the whole list, so that a field added above can't miss the mark that keeps it
    // in the table.
    for (EditorField &field : fields) {
        field.hint = "Хранится только в таблице: в каталог не отправляется";
        field.onlyInTable = true;
    }
    return fields;
}

std::optional<QString> findCertificate(QWidget &window, OperatorExchange &exchange,
                                       const CatalogueCard &card)
{
    // The field goes over whole, perhaps with a model behind the colons; searchCertificate cuts
    // that off before it asks the registry.
    return searchCertificate(window, exchange, card[DeviceCertificate]);
}

QVector<EditorField> fields()
{
    EditorField code = customsCodeField(codes());
    code.button.hint = "Выбор из справочника ТН ВЭД ЕАЭС";
    // The first list holds the choices for the kind of term, the last argument the one set
    // beforehand.
    QVector<EditorField> term = useTermFields(
        {"СРОК ГОДНОСТИ", "СРОК СЛУЖБЫ", "СРОК ИСПОЛЬЗОВАНИЯ НЕ УСТАНАВЛИВАЕТСЯ"}, "СРОК ГОДНОСТИ");
    // Relies on useTermFields returning at least one field, with the kind of term in front.
    term.first().objectName = "cbSrokIsp";
    term.first().caption = "Срок использ.= ";
    EditorField articleType = articleTypeField();
    EditorField article = articleField();
    // The same test guards the article's attribute, so the editor and what is sent agree on which
    // categories have one.
    articleType.when = article.when = hasArticle;
    // The order matters: a field with besidePrevious stands next to the one before it, as the unit
    // of the count does. Keep such pairs together when inserting a field.
    QVector<EditorField> fields = {
        brandField("&Брэнд: "),
        headingField(codes().headings(), "4015"),
        code,
        categoryField("cbKategoriya", codes()),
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
                    .find = findCertificate}},
    };
    fields << term
           << QVector<EditorField>{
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
                   .control = FieldControl::Suggestion,
                   .list = sizes(),
                   .when = hasSize},
                  {.field = SingleUse,
                   .objectName = "ckOdnoras",
                   .caption = "Является одноразовым",
                   .control = FieldControl::Tick,
                   .preset = No,
                   .besidePrevious = true,
                   .when = isSingleUse},
              }
           << fieldsOfTheTable()
           << QVector<EditorField>{
                  articleType,
                  article,
                  {.field = Composition,
                   .objectName = "mmSostav",
                   .caption = "Состав изделия: ",
                   .when = hasComposition},
                  countryField(),
              };
    // The shared blocks for refusals, permits, consumers and parties close the form. Clothing's
    // consumer fields are reused because growth and age are the same card fields in both groups.
    return fields << refusalFields() << permitFields() << Clothing::consumerFields()
                  << partyFields();
}

QVector<CardAttribute> attributes()
{
    // Takes the attribute by value, so that the result of a shared helper can get a condition of
    // this group without changing the helper.
    const auto onlyWhen = [](const CardTest &test, CardAttribute attribute) {
        attribute.when = test;
        return attribute;
    };
    // Reading goes through this list in order too, so an attribute whose condition needs another
    // field has to stand behind the attribute that fills it. Size has two ids: 15435 for masks and
    // absorbent sheets, 422 for goods with listed sizes. Both are read into the same field.
    return QVector<CardAttribute>{
               textAttribute(12, ItemKind),
               onlyWhen(hasArticle, articleAttribute()),
               onlyWhen(hasCount, typedAttribute(25, Count, CountUnit)),
               onlyWhen(isSingleUse, textAttribute(676, SingleUse)),
               onlyWhen(hasComposition, textAttribute(2483, Composition)),
               onlyWhen(hasSizeInWords, textAttribute(15435, Size)),
               onlyWhen(hasListedSize, textAttribute(422, Size)),
               textAttribute(23513, UseKind),
               textAttribute(23555, DeviceCertificate),
               typedAttribute(23515, UseTerm, UseTermUnit),
               customsCodeAttribute(),
               {.id = 2630, .field = Country, .codec = AttributeCodec::Country},
           }
           << permitAttributes() << partyAttributes()
           << QVector<CardAttribute>{{.id = 14024, .field = Growth},
                                     {.id = 557, .field = ConsumerAge}};
}

/// "Маска лицевая Практика". Of what the goods don't have nothing is told.
QString buildName(const CatalogueCard &card, Naming naming)
{
    // Switches off the options of empty fields before clothing's rules build the name. Naming came
    // by value, so the user's own choice of options stays as it was.
    for (const auto &[option, field] : {std::pair(QString("MaterialNK"), Composition),
                                        std::pair(QString("ArtikulNK"), Article)}) {
        if (card[field].trimmed().isEmpty())
            naming.options[option] = false;
    }
    return Clothing::clothingName(card, naming);
}

/// "РЗН 2015/3359:::Маска": the catalogue wants the model, too.
std::optional<CardFault> checkModel(const CatalogueCard &card)
{
    // "РЗН 2015/3359:::Маска" splits into two filled parts and passes. "РЗН 2015/3359" gives a
    // single part, and "РЗН 2015/3359:::" an empty last one, so both are faults.
    const QStringList parts = card[DeviceCertificate].split(":::");
    if (parts.size() > 1 && !parts.first().trimmed().isEmpty() && !parts.last().trimmed().isEmpty())
        return {};
    return CardFault{DeviceCertificate,
                     "Номер регистрационного удостоверения должен состоять из\r\n"
                     "номера бланка и наименования модели, разделенных тремя двоеточиями, без "
                     "пробелов\r\n(Пример: РЗН 2015/3359:::Маска медицинская одноразовая "
                     "трехслойная, по ТУ 9398-001-02821853-2015 )"};
}

/// Only what the editor shows for the card can be missing.
std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const bool isNew = card[GoodId].trimmed().isEmpty(); // the catalogue knows the rest of its own
    // A set carries no certificate, term, count or size of its own; those belong to its pieces.
    const bool isGoods = card.kind() != CardKind::Set;
    // The condition at the end of a row says whether the value is wanted at all; name and brand
    // have none and are wanted of sets as well.
    const QVector<WantedValue> wanted = {
        {Name, "Необходимо заполнить наименование товара"},
        {Brand, "Необходимо заполнить товарный знак"},
        {DeviceCertificate,
         "Необходимо указать номер регистрационного удостоверения Росздравнадзора", isGoods},
        {UseTerm, "Необходимо указать срок службы товара", isGoods},
        {Count, "Необходимо указать количество единиц употребления в потребительской упаковке",
         isGoods && hasCount(card)},
        {Size, "Необходимо указать размер изделия", isGoods && hasSize(card)},
        {Category, "Необходимо выбрать категорию", isGoods && isNew},
    };
    // From here on each check runs only while there is no fault, so the user hears of one thing at
    // a time, and the later checks can count on the wanted values being there. The model is split
    // only once the certificate is known to be filled.
    std::optional<CardFault> fault = missingValue(card, wanted);
    if (!fault && isGoods)
        fault = checkModel(card);
    // Goods need a right code even when published; of sets only new ones do.
    if (!fault && (isGoods || isNew))
        fault = customsCodeFault(card, codes());
    // A published card isn't asked for its category: the feed sends categories of new cards only.
    if (!fault && isGoods && isNew)
        fault = categoryFault(card, kinds());
    // Goods without a list, such as those with sizes in words, may have any text here; only listed
    // sizes are compared, and only for new cards.
    if (!fault && isGoods && isNew && hasListedSize(card) && !sizes()(card).contains(card[Size]))
        fault = CardFault{Size, "Размера \"" + card[Size] + "\" нет в справочнике"};
    return fault;
}
} // namespace MedicalDevices

WorkbenchGroup medicalWorkbench()
{
    using namespace MedicalDevices;
    // Fields, headings and attributes are computed now, once, while columns, buildName and
    // checkRow are handed over as functions to be called for a card. The name's parts for
    // composition, country and growth start switched off. categoryId serves both ways: for sending
    // the id of a category, and for recognising the group's own among those of an answer.
    return {
        .key = "wheelchairs",
        .columns = columns,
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
        .categoryId = [](const QString &name) { return kinds().idOf(name); },
        .sendsCategories = true,
        .goodsTexts = {{"productKind", ItemKind},
                       {"country", Country},
                       {"size", Size},
                       {"structure", Composition},
                       {"consumerAge", ConsumerAge}},
    };
}
