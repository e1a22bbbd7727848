#include "goods_list.h"

#include "product_card.h"
#include "product_group.h"

#include <QHash>

#include <algorithm>

namespace
{
/// Where a column's text comes from.
enum class From {
    Member,
    Status,  ///< of "goodStatus", in words
    TechKit, ///< what kind of card it is: technical, else kit, else set
    SetKit,  ///< the same, set first
};

struct Column {
    QString title;
    const char *member = "";
    From from = From::Member;
};

/// What is listed of a group's cards.
struct Description {
    QList<Column> columns = {};
    QString productGroupId = {}; ///< others are passed over when there is one
    /// Beginnings of the customs codes that belong to the group; all do when there are none.
    QStringList customsCodes = {};
    QStringList otherCodes = {};     ///< exceptions from these
    bool goesByCustomsGroup = false; ///< the card's customs group counts before its code
};

// Clothes and their kin
const QStringList lpCodes = {"4203", "4304", "6101", "6102", "6103", "6104", "6105", "6106",
                             "6110", "6112", "6113", "6201", "6202", "6203", "6204", "6205",
                             "6206", "6210", "6211", "6214", "6215", "6302"};
const QStringList lp3vCodes = {"4203210000", "4203291000", "4203299000", "6107",       "6108",
                               "6109",       "6111",       "6112311000", "6112319000", "6112391000",
                               "6112399000", "6112411000", "6112419000", "6112491000", "6112499000",
                               "6114",       "6115",       "6116",       "6117",       "6207",
                               "6208",       "6209",       "6211110000", "6211120000", "6212",
                               "6213",       "6216",       "6217",       "6406",       "6504",
                               "6505",       "6506"};

QHash<QString, Description> makeDescriptions()
{
    const Column name{"Наименование товара", "name"};
    const Column brand{"Бренд", "brand"};
    const Column trademark{"Товарный знак", "brand"};
    const Column kind{"Вид товара", "productKind"};
    const Column model{"Артикул/Модель", "model"};
    const Column customsCode{"ТН ВЭД", "tnVedCode10"};
    const Column customsGroup{"Гр.ТН ВЭД", "tnVedCode"};
    const Column country{"Страна", "country"};
    const Column countryCode{"Country", "countryAlpha2"};
    const Column producer{"ИНН произв.", "inn"};
    const Column statusWord{"Статус", "", From::Status};
    const Column cardType{"Тип карточки", "", From::SetKit};

    QHash<QString, Description> all;
    all["tires"] = {.columns = {name,
                                trademark,
                                {"Модель", "model"},
                                {"Ширина профиля", "tireSectionWidth"},
                                {"% высоты к ширине", "heightWidthRatio"},
                                {"D обода", "rimDiameter"},
                                {"Сезонность", "seasonality"},
                                {"Конструкция", "frameConstructionType"},
                                {"Герметизация", "frameSealingType"},
                                {"Категория скорости", "speedCategory"},
                                {"Индекс нагрузки", "tireLoadIndex"},
                                producer,
                                {"ТН ВЭД", "tnVedCode"},
                                {"ТН ВЭД 10", "tnVedCode10"},
                                {"Статус", "goodStatus"},
                                {"Id товара", "id"},
                                {"Признак", "", From::TechKit}}};
    all["lp"] = {.columns = {name,
                             brand,
                             kind,
                             model,
                             {"Цвет", "color"},
                             {"Размер одежды", "size"},
                             {"Целевой пол", "gender"},
                             {"Состав изделия", "structure"},
                             {"Размер изделия", "productAreaSize"},
                             {"Текстиль", "textileType"},
                             {"Возраст", "consumerAge"},
                             customsCode,
                             customsGroup,
                             country,
                             countryCode,
                             producer,
                             statusWord,
                             cardType},
                 .productGroupId = "1",
                 .customsCodes = lpCodes,
                 .goesByCustomsGroup = true};
    all["lp3v"] = {.columns = {name,
                               brand,
                               kind,
                               model,
                               {"Цвет", "color"},
                               {"Размер", "size"},
                               {"Целевой пол", "gender"},
                               {"Состав изделия", "structure"},
                               customsCode,
                               customsGroup,
                               country,
                               countryCode,
                               producer,
                               statusWord,
                               cardType},
                   .productGroupId = "1",
                   .customsCodes = lp3vCodes};
    all["bio"] = {.columns = {name,
                              trademark,
                              {"Тип продукта", "productType"},
                              {"Тип упаковки", "packageType"},
                              {"Материал упаковки", "packMaterial"},
                              {"Форма выпуска", "releaseForm"},
                              {"Объем/вес единицы", "unitVolumeWeight"},
                              {"Срок годности", "expireDuration"},
                              producer,
                              country,
                              {"ТН ВЭД 10", "tnVedCode10"},
                              {"Состав продукта", "structure"},
                              {"Рекомендации", "recommendForUse"},
                              {"Область применения", "applicationArea"},
                              {"Условия хранения", "storageConditions"},
                              {"Статус", "goodStatus"},
                              {"Признак", "", From::TechKit}}};
    all["wheelchairs"] = {.columns = {name,
                                      brand,
                                      kind,
                                      producer,
                                      customsCode,
                                      {"ID ГИС МТ", "id"},
                                      {"Артикул", "model"},
                                      country,
                                      {"Цвет", "color"},
                                      {"Размер одежды", "size"},
                                      {"Размер изделия", "productAreaSize"},
                                      {"Текстиль", "textileType"},
                                      {"Структура", "structure"},
                                      {"Возраст", "consumerAge"},
                                      {"Пол", "gender"},
                                      {"Статус", "goodStatus"}}};
    all["toys"] = {.columns = {name,
                               brand,
                               kind,
                               model,
                               {"Возраст ребенка", "minAgeChild"},
                               {"Привод в движение", "gearType"},
                               {"Срок службы", "serviceLife"},
                               {"Материал изделия", "productMaterial"},
                               customsCode,
                               {"ОКПД2", "okpd2Group"},
                               country,
                               countryCode,
                               producer,
                               statusWord,
                               cardType},
                   .productGroupId = "27",
                   .customsCodes = {"9503", "9504"},
                   .otherCodes = {"9503001009"}};
    all["autofluids"] = {.columns = {name,
                                     brand,
                                     kind,
                                     {"Марка продукции", "productBrand"},
                                     {"Объем, вес", "volumeWeight"},
                                     {"Тип упаковки", "packageType"},
                                     {"Материал упаковки", "packMaterial"},
                                     {"Назначение", "functionalPurpose"},
                                     {"Состав продукта", "structure"},
                                     customsCode,
                                     customsGroup,
                                     {"ОКПД2", "okpd2Group"},
                                     {"Подакцизность", "exciseProductCode"},
                                     country,
                                     countryCode,
                                     producer,
                                     statusWord,
                                     cardType},
                         .productGroupId = "43",
                         .customsCodes = {"2710", "3403", "3819", "3820"}};
    // Of these only what all records have is known.
    for (const QString &group : QStringList{"shoes", "perfumery", "bicycle", "antiseptic"})
        all[group] = {.columns = {name, trademark, kind, model, customsCode, country, producer,
                                  statusWord, cardType}};
    return all;
}

/// Cosmetics and household chemistry have none, and so no list.
const Description &descriptionOf(const ProductGroup &group)
{
    static const QHash<QString, Description> descriptions = makeDescriptions();
    static const Description none;
    const auto found =
        descriptions.constFind(group.cardFiles.isEmpty() ? group.code : group.cardFiles);
    return found == descriptions.constEnd() ? none : *found;
}

QString cardKind(const Json &card, bool techFirst)
{
    std::vector<std::pair<const char *, QString>> kinds = {
        {"isSet", "Набор"}, {"isKit", "Комплект"}, {"isTechGtin", "Техническая карточка"}};
    if (techFirst)
        std::reverse(kinds.begin(), kinds.end());
    for (const auto &[flag, text] : kinds) {
        if (textOf(card, flag) == "true")
            return text;
    }
    return "Единица товара";
}

QString textFor(const Column &column, const Json &card)
{
    switch (column.from) {
    case From::Member:
        return textOf(card, column.member);
    case From::Status:
        return CardStatusText(textOf(card, "goodStatus"));
    case From::TechKit:
        return cardKind(card, true);
    case From::SetKit:
        return cardKind(card, false);
    }
    return {};
}

bool belongsTo(const Description &group, const Json &card)
{
    if (!group.productGroupId.isEmpty() && textOf(card, "productGroupId") != group.productGroupId)
        return false;
    if (group.customsCodes.isEmpty())
        return true;
    QString code = group.goesByCustomsGroup ? textOf(card, "tnVedCode") : QString();
    if (code.isEmpty())
        code = textOf(card, "tnVedCode10");
    return !group.otherCodes.contains(code) &&
           std::any_of(group.customsCodes.begin(), group.customsCodes.end(),
                       [&](const QString &beginning) { return code.startsWith(beginning); });
}
} // namespace

QStringList goodsTitles(const ProductGroup &group)
{
    QStringList titles = {"№", "GTIN"};
    for (const Column &column : descriptionOf(group).columns)
        titles << column.title;
    return titles;
}

std::vector<GridModel::Row> goodsRows(const Json &answer, const ProductGroup &group, Cards cards)
{
    const Description &description = descriptionOf(group);
    std::vector<GridModel::Row> rows;
    const Json &results = memberOf(answer, "results");
    if (!results.is_array() || description.columns.isEmpty())
        return rows;
    for (const Json &card : results) {
        const QString status = textOf(card, "goodStatus");
        const bool isWanted =
            cards == Cards::Published ? status == "published" : status != "archived";
        if (!isWanted || !belongsTo(description, card))
            continue;
        GridModel::Row row = {{}, textOf(card, "gtin")};
        for (const Column &column : description.columns)
            row << textFor(column, card);
        rows.push_back(row);
    }
    return rows;
}
