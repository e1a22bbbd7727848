/*
 * Describes the tyre group, in which a product name is put together from measurements such as
 * "195/65R15" and not from a kind of item. The editor offers presets and lists for these
 * measurements, checkRow() tests that the required ones are filled, and buildName() joins them.
 * The list of constructions links the editor to the name, since the position of an entry decides
 * its letter. tyresWorkbench() gathers everything into one description, with the code book and the
 * category list created on first use.
 */
#include "customs_codes.h"
#include "tyre_fields.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "common_card_parts.h"
#include "text.h"

// Named, so that the file can be compiled together with those of other groups.
namespace Tyres
{
using namespace CardFields;
using namespace TyreFields;

// The highest index accepted, itself included. The message in checkRow() spells out the same
// number, so both must change together.
constexpr int LastLoadIndex = 279;
// Used as the required beginning of a customs code and as the key for the codes that the editor
// offers. CodeFault repeats it in words.
const QString TyreHeading = "4011";
const QString CodeFault = "Код ТН ВЭД должен содержать 10 знаков и начинаться с 4011";

const CodeBook &codes()
{
    // Built on the first call and kept, so the references handed out stay valid until the program
    // ends.
    static const CodeBook book("tires");
    return book;
}

const DependentList &categories()
{
    // Used to check the category of new goods and to find the id of a category by its name.
    static const DependentList list("tires/kinds");
    return list;
}

// constructionLetter() works by position in this list, so reordering it or inserting an entry
// changes the letters in product names unless the switch changes as well.
const QStringList Constructions{"ДИАГОНАЛЬНЫЙ (D)", "ДИАГОНАЛЬНО ОПОЯСАННЫЙ (B)", "РАДИАЛЬНЫЙ (R)",
                                NotClassifiedText};

QString constructionLetter(const QString &construction)
{
    // indexOf() wants an exact match, capitals included, and gives -1 otherwise, which falls to
    // the default and adds no letter. An unclassified construction gives a space instead, so that
    // the ratio and the rim stay apart: "195/65 15" and not "195/6515".
    switch (Constructions.indexOf(construction)) {
    case 0:
        return "D";
    case 1:
        return "B";
    case 2:
        return "R";
    case 3:
        return " ";
    default:
        return {};
    }
}

QString buildName(const CatalogueCard &card, const Naming &naming)
{
    // The prefix may be empty. The parts after it bring their own leading space, which the
    // trimming near the end takes off again.
    QString name = naming.prefix.trimmed();
    if (naming["BrandNK"] && isBrandName(card[Brand]))
        name += ' ' + card[Brand].trimmed();
    // Width 195, ratio 65, a radial construction and rim 15 give " 195/65R15". The size has no
    // option of its own, so it is in the name whatever is switched off.
    name += ' ' + card[Width].trimmed() + '/' + card[Ratio].trimmed();
    name += constructionLetter(card[Construction]) + card[Rim];
    if (naming["ArtikulNK"])
        name += ' ' + card[Article];
    // The unclassified text is a valid choice in the editor but would make no sense in a name, so
    // it is left out here and for the speed.
    if (naming["IndexNK"] && card[LoadIndex] != NotClassifiedText)
        name += ' ' + card[LoadIndex];
    // No space is added, so that the speed joins the load index in the usual way: 95 and T give
    // "95T".
    if (naming["SpeedNK"] && card[Speed] != NotClassifiedText)
        name += card[Speed];
    name = name.trimmed(); // it may begin with nothing
    // Capitals are applied at the very end and so cover the prefix and the brand as well.
    return naming["VRegNK"] ? name.toUpper() : name;
}

std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    // The customs code is tested before all else: "4011100003" passes, "401110" is too short, and
    // ten characters with another beginning are refused with the same message.
    const QString code = card[TariffCode].trimmed();
    if (code.size() != CustomsCodeLength || !code.startsWith(TyreHeading))
        return CardFault{TariffCode, CodeFault};
    // These include the measurements that buildName() joins without testing for blanks. WidthUnit
    // and Sealing aren't among them, so a card may leave those empty.
    const QVector<WantedValue> wanted = {
        {Article, "Необходимо заполнить артикул"},
        {Width, "Необходимо указать ширину профиля"},
        {Ratio, "Необходимо указать отношение высоты профиля к ширине"},
        {Name, "Необходимо заполнить наименование"},
        {Brand, "Необходимо указать товарный знак"},
        {Speed, "Необходимо выбрать категорию скорости"},
        {LoadIndex, "Необходимо указать индекс нагрузки"},
        {Rim, "Необходимо указать диаметр обода"},
        {Construction, "Необходимо указать конструкцию"},
        {Season, "Необходимо указать сезонность"},
    };
    if (const std::optional<CardFault> missing = missingValue(card, wanted))
        return missing;
    // The conversion may give no number, so its result is tested before it is dereferenced. 0 and
    // 279 pass, -1 and 280 don't, and the unclassified text is let through without being a number.
    const std::optional<int> index = toInteger(card[LoadIndex]);
    if (card[LoadIndex] != NotClassifiedText && (!index || *index < 0 || *index > LastLoadIndex))
        return CardFault{LoadIndex, "Индекс нагрузки на шину должен быть числом от 0 до 279"};
    const bool isNew = card[GoodId].trimmed().isEmpty(); // of others the catalogue has the category
    // A card that already has a GoodId is finished here without a fault, even if its category is
    // blank.
    return isNew ? categoryFault(card, categories()) : std::nullopt;
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    // The card isn't consulted, so all kinds of card get the same columns. Article is headed as
    // the model here, which matches the preset of ArticleType in the editor.
    return QVector<TableColumn>{
               {Heading, "Код ТНВЭД"},
               {Name, "Наименование товара"},
               {Brand, "Товарный знак"},
               {ArticleType, "Арт.Тип"},
               {Article, "Модель"},
               {WidthUnit, "ЕИ ширины"},
               {Width, "Ширина профиля"},
               {Ratio, "% высоты к ширине"},
               {Construction, "Конструкция"},
               {Rim, "D обода"},
               {LoadIndex, "Индекс нагрузки"},
               {Speed, "Категория скорости"},
               {Season, "Сезонность"},
               {Sealing, "Герметизация"},
               {TariffCode, "ТН ВЭД 10"},
               {Gtin, "ГТИН"},
               {Kind, "Признак"},
               {Country, "Страна", true},
               {Category, "Категория", true},
           }
           << permitColumns() << partyColumns()
           << QVector<TableColumn>{
                  {Refusal, "Отказное письмо", true},
                  {GoodId, "Id в каталоге", true},
                  {Status, "", true},
              };
}

QVector<EditorField> fields()
{
    // Fields marked besidePrevious depend on their neighbour, so WidthUnit must stay after Width
    // and Speed after LoadIndex. These last two keep only what stands before the colon of a list
    // entry, which lets checkRow() read the index as a bare number. The categories are those of
    // 4011100003, the preset customs code, and are fixed when the fields are built.
    // QStringList("") is a list with one empty string, which puts a blank choice in front of them.
    QVector<EditorField> fields = {
        brandField("Товарный &знак: ", catalogueList("tires/brands")),
        {.field = ArticleType,
         .objectName = "cbArtikul",
         .caption = "Модель/Артикул: ",
         .control = FieldControl::Choice,
         .preset = "Модель",
         .list = fixedList({"Модель", "Артикул", "Модель / Артикул"})},
        {.field = Article,
         .objectName = "acbArtikul",
         .control = FieldControl::Suggestion,
         .list = fixedList(catalogueList("tires/models")),
         .foundByAnyPart = true,
         .besidePrevious = true},
        {.field = Width,
         .objectName = "edProfil",
         .caption = "Профиль ширина:",
         .hint = "Ширина профиля шины (камеры), мм/дюйм",
         .preset = "195"},
        {.field = WidthUnit,
         .objectName = "acCbSizeType",
         .control = FieldControl::Choice,
         .preset = "мм",
         .list = fixedList({"мм", "дюйм"}),
         .besidePrevious = true},
        {.field = Ratio,
         .objectName = "acbPercent",
         .caption = "Профиль %:",
         .hint = "Номинальное отношение высоты профиля шины к его ширине, %",
         .control = FieldControl::Suggestion,
         .preset = "65",
         .list = fixedList({"<20", "20",  "<25", "25", "30",  "35",   "40",  "45",
                            "50",  "55",  "60",  "65", "70",  "75",   "80",  "82",
                            "85",  ">85", "90",  "95", "100", ">100", "105", NotClassifiedText}),
         .besidePrevious = true},
        {.field = Construction,
         .objectName = "ACcbVid",
         .caption = "Конструкция: ",
         .hint = "Тип конструкции  каркаса шины",
         .control = FieldControl::Choice,
         .preset = "РАДИАЛЬНЫЙ (R)",
         .list = fixedList(Constructions),
         .capitals = true},
        {.field = Rim,
         .objectName = "ACcbDiam",
         .caption = "Диаметр обода: ",
         .preset = "15",
         .besidePrevious = true,
         .unit = "дюйм"},
        {.field = LoadIndex,
         .objectName = "acbIndex",
         .caption = "Нагрузка: ",
         .hint = "Индекс нагрузки на шину",
         .control = FieldControl::Suggestion,
         .preset = "95",
         .list = fixedList(catalogueList("tires/load_indexes")),
         .entryValue = EntryValue::UpToColon},
        {.field = Speed,
         .objectName = "acbSpeed",
         .caption = "Скорость (кат.): ",
         .hint = "Категория скорости",
         .control = FieldControl::Suggestion,
         .preset = "T",
         .list = fixedList(catalogueList("tires/speeds")),
         .entryValue = EntryValue::UpToColon,
         .besidePrevious = true,
         .capitals = true},
        {.field = Season,
         .objectName = "cbSezon",
         .caption = "Сезонность: ",
         .control = FieldControl::Choice,
         .preset = "ЛЕТНИЕ ШИНЫ",
         .list = fixedList({"ВСЕСЕЗОННЫЕ ШИНЫ", "ЛЕТНИЕ ШИНЫ", "НЕШИПОВАННЫЕ ЗИМНИЕ ШИНЫ",
                            "ШИНА ЗИМНЯЯ ОШИПОВАННАЯ / ПОДЛЕЖАЩАЯ ОШИПОВКЕ", NotClassifiedText}),
         .capitals = true},
        {.field = Sealing,
         .objectName = "sbSposobG",
         .control = FieldControl::Suggestion,
         .preset = "БЕСКАМЕРНЫЕ",
         .list = fixedList({"БЕСКАМЕРНЫЕ", "КАМЕРНЫЕ"}),
         .besidePrevious = true},
        customsCodeField(fixedList(codes().codes(TyreHeading)), "4011100003"),
        {.field = Category,
         .objectName = "cbKategoria",
         .caption = "Категория: ",
         .control = FieldControl::Choice,
         .list = fixedList(QStringList("") + codes().categories("4011100003"))},
    };
    return fields << refusalFields() << permitFields() << partyFields();
}

QVector<CardAttribute> attributes()
{
    // Width travels together with its unit in one typed attribute, so the unit has no entry of its
    // own; the other measurements are sent as plain text.
    return QVector<CardAttribute>{
               articleAttribute(),
               typedAttribute(14210, Width, WidthUnit),
               textAttribute(14198, Ratio),
               textAttribute(14207, Construction),
               textAttribute(14195, Rim),
               textAttribute(14216, LoadIndex),
               textAttribute(14204, Speed),
               textAttribute(2493, Season),
               textAttribute(14201, Sealing),
               customsCodeAttribute(),
           }
           << permitAttributes() << partyAttributes();
}
} // namespace Tyres

WorkbenchGroup tyresWorkbench()
{
    using namespace Tyres;
    // Only units and technical cards are listed as kinds, which is why checkRow() has no branch
    // for sets. The option keys in naming are the very strings that buildName() looks up, so
    // renaming one here means renaming it there.
    return {
        .key = "tires",
        .columns = columns,
        .kinds = {CardKind::Unit, CardKind::Technical},
        .fields = fields(),
        .headings = codes().headings(),
        .optionalSwitch = true,
        .naming = {{"BrandNK", "cbBrand", "Брэнд"},
                   {"IndexNK", "cbInd", "Нагрузка"},
                   {"VRegNK", "cbVReg", "Все буквы заглавные "},
                   {"ArtikulNK", "cbArt", "Модель"},
                   {"SpeedNK", "cbSpeed", "Скорость"}},
        .prefix = "Автошина",
        .namingPerGroup = true,
        .buildName = buildName,
        .checkRow = checkRow,
        .attributes = attributes(),
        .tnved = [](const CatalogueCard &card) { return card[Heading]; },
        .categoryId = [](const QString &name) { return categories().idOf(name); },
        .sendsCategories = true,
        .gtinWanted = "Для создания карточки товара необходимо указать ГТИН.",
        .goodsTexts = {{"tireSectionWidth", Width},
                       {"heightWidthRatio", Ratio},
                       {"rimDiameter", Rim},
                       {"seasonality", Season},
                       {"frameConstructionType", Construction},
                       {"frameSealingType", Sealing},
                       {"speedCategory", Speed},
                       {"tireLoadIndex", LoadIndex}},
    };
}
