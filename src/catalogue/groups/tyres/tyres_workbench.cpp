#include "customs_codes.h"
#include "tyre_fields.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "common_card_parts.h"
#include "text.h"

#include <QMap>

using namespace CardFields;
using namespace TyreFields;

namespace
{
constexpr int LastLoadIndex = 279;
const QString TyreHeading = "4011";

/// By their names, the ids of the catalogue.
const QMap<QString, QString> &categories()
{
    static const QMap<QString, QString> ids = {
        {"Для автобусов или моторных транспортных средств для перевозки грузов", "215040"},
        {"Для велосипедов", "215049"},
        {"Для использования на воздушных судах", "215043"},
        {"Для легковых автомобилей (включая грузопассажирские автомобили-фургоны и спортивные "
         "автомобили)",
         "215037"},
        {"Для мотоциклов", "215046"},
        {"Для сельскохозяйственных или лесохозяйственных транспортных средств и машин", "215052"},
        {"Для транспортных средств и машин, используемых в строительстве или промышленности",
         "215055"},
        {"Шины и покрышки", "31360"},
        {"Шины прочие", "230895"},
    };
    return ids;
}

const QStringList Constructions{"ДИАГОНАЛЬНЫЙ (D)", "ДИАГОНАЛЬНО ОПОЯСАННЫЙ (B)", "РАДИАЛЬНЫЙ (R)",
                                NotClassifiedText};

QString constructionLetter(const QString &construction)
{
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
    QString name = naming.prefix.trimmed();
    if (naming["BrandNK"] && isBrandName(card[Brand]))
        name += ' ' + card[Brand].trimmed();
    name += ' ' + card[Width].trimmed() + '/' + card[Ratio].trimmed();
    name += constructionLetter(card[Construction]) + card[Rim];
    if (naming["ArtikulNK"])
        name += ' ' + card[Article];
    if (naming["IndexNK"] && card[LoadIndex] != NotClassifiedText)
        name += ' ' + card[LoadIndex];
    if (naming["SpeedNK"] && card[Speed] != NotClassifiedText)
        name += card[Speed];
    return naming["VRegNK"] ? name.toUpper() : name;
}

std::optional<CardFault> check(const CatalogueCard &card)
{
    const struct {
        CardField field;
        QString message;
    } wanted[] = {
        {Article, "Необходимо заполнить артикул"},
        {Width, "Необходимо указать ширину профиля"},
        {Ratio, "Необходимо указать отношение высоты профиля к ширине"},
        {Name, "Необходимо заполнить наименование"},
        {Brand, "Необходимо указать товарный знак"},
        {Speed, "Необходимо выбрать категорию скорости"},
        {LoadIndex, "Необходимо указать индекс нагрузки"},
    };
    for (const auto &[field, message] : wanted) {
        if (card[field].trimmed().isEmpty())
            return CardFault{field, message};
    }
    const std::optional<int> index = toInteger(card[LoadIndex]);
    if (card[LoadIndex] != NotClassifiedText && (!index || *index < 0 || *index > LastLoadIndex))
        return CardFault{LoadIndex, "Индекс нагрузки на шину должен быть числом от 0 до 279"};
    return {};
}

std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const QString code = card[TariffCode].trimmed();
    if (code.size() != CustomsCodeLength || !code.startsWith(TyreHeading))
        return CardFault{TariffCode, "Код ТН ВЭД должен содержать 10 знаков и начинаться с 4011"};
    return check(card);
}

/// Workbooks of other programs needn't have the heading: it is always the same.
QVector<TableFinding> prepare(QVector<CatalogueCard> &cards)
{
    for (CatalogueCard &card : cards)
        card.set(Heading, TyreHeading);
    return {};
}

QVector<TableColumn> columns(const CatalogueCard &)
{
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
    QStringList categoryNames{""};
    categoryNames << "Шины и покрышки";
    for (const QString &name : categories().keys()) {
        if (name.startsWith("Для"))
            categoryNames << name;
    }
    categoryNames << "Шины прочие";

    return {
        {.field = ArticleType,
         .objectName = "cbArtikul",
         .caption = "Модель/Артикул: ",
         .control = FieldControl::Choice,
         .preset = "Модель",
         .list = fixedList({"Модель", "Артикул", "Модель / Артикул"})},
        {.field = Article,
         .objectName = "acbArtikul",
         .control = FieldControl::Suggestion,
         .list = fixedList(catalogueList("tyres/models")),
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
         .list = fixedList(catalogueList("tyres/load_indexes")),
         .entryValue = EntryValue::UpToColon},
        {.field = Speed,
         .objectName = "acbSpeed",
         .caption = "Скорость (кат.): ",
         .hint = "Категория скорости",
         .control = FieldControl::Suggestion,
         .preset = "T",
         .list = fixedList(catalogueList("tyres/speeds")),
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
        {.field = TariffCode,
         .objectName = "edTNVED",
         .caption = "ТН ВЭД ЕАС:",
         .hint = "10-значный код ТН ВЭД ЕАС",
         .control = FieldControl::Suggestion,
         .preset = "4011100003",
         .list = fixedList(
             {"4011100003: для легковых автомобилей с посадочным диаметром не более 16 дюймов",
              "4011100009: для легковых автомобилей с посадочным диаметром > 16 дюймов",
              "4011201000: для автобусов или грузовых ТС с индексом нагрузки не более 121",
              "4011209000: для автобусов или грузовых ТС с индексом нагрузки > 121",
              "4011400000: для мотоциклов",
              "4011700000: для сельско (лесо) хозяйственных ТС и машин",
              "4011800000: для ТС и машин, используемых в строительстве, горном деле или "
              "промышленности",
              "4011900000: прочие"}),
         .entryValue = EntryValue::TenDigits},
        {.field = Category,
         .objectName = "cbKategoria",
         .caption = "Категория: ",
         .control = FieldControl::Choice,
         .list = fixedList(categoryNames)},
    };
}

QStringList listLine(const CatalogueCard &card, const QString &inn)
{
    return {card[Name],      card[Brand],  card[Article],      card[Width],       card[Ratio],
            card[Rim],       card[Season], card[Construction], card[Sealing],     card[Speed],
            card[LoadIndex], inn,          card[Heading],      card[TariffCode], card[Status],
            card[GoodId],    card[Kind]};
}

QVector<CardAttribute> attributes()
{
    using Codec = AttributeCodec;
    return QVector<CardAttribute>{
               articleAttribute(),
               {.id = 14210,
                .field = Width,
                .codec = Codec::TypedText,
                .type = WidthUnit,
                .evenEmpty = true},
               {.id = 14198, .field = Ratio, .evenEmpty = true},
               {.id = 14207, .field = Construction, .evenEmpty = true},
               {.id = 14195, .field = Rim, .evenEmpty = true},
               {.id = 14216, .field = LoadIndex, .evenEmpty = true},
               {.id = 14204, .field = Speed, .evenEmpty = true},
               {.id = 2493, .field = Season, .evenEmpty = true},
               {.id = 14201, .field = Sealing, .evenEmpty = true},
               {.id = 13933, .field = TariffCode, .evenEmpty = true},
           }
           << permitAttributes() << partyAttributes();
}
} // namespace

WorkbenchGroup tyresWorkbench()
{
    return {
        .key = "tires",
        .columns = columns,
        .kinds = {CardKind::Unit, CardKind::Technical},
        .fields = fields(),
        .brands = catalogueList("tyres/brands"),
        .headings = {"4011: Шины и покрышки пневматические резиновые новые"},
        .optionalSwitch = true,
        .hasCountry = false,
        .naming = {{"BrandNK", "cbBrand", "Брэнд"},
                   {"IndexNK", "cbInd", "Нагрузка"},
                   {"VRegNK", "cbVReg", "Все буквы заглавные "},
                   {"ArtikulNK", "cbArt", "Модель"},
                   {"SpeedNK", "cbSpeed", "Скорость"}},
        .prefix = "Автошина",
        .namingPerGroup = true,
        .buildName = buildName,
        .check = check,
        .checkRow = checkRow,
        .prepare = prepare,
        .tableAttributes = attributes(),
        .tnved = [](const CatalogueCard &card) { return card[Heading]; },
        .categoryId = [](const QString &name) { return categories().value(name); },
        .sendsCategories = true,
        .gtinWanted = "Для создания карточки товара необходимо указать ГТИН.",
        .listLine = listLine,
        .customsPrefixes = {"4011"},
    };
}
