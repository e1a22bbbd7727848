/*
 * Describes the "lp" group: customs beginnings, card columns, order settings and label attributes.
 * It shares productGroupId "1" and order template "10" with lp3v, so neither tells the two apart;
 * the customs codes do. belongsTo() prefers the longer matching beginning, which lets the short
 * headings here stand beside full codes there.
 */
#include "all_groups.h"

GroupDescription lpGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // Of the headings "4203", "6112" and "6211", lp3v takes the ten-digit codes that it lists:
    // "6211110000" shares ten digits there and four here. The bare "6211" fits both groups. Colour
    // and size carry roles, by which the order details refer to them, so those details don't
    // depend on where the columns stand.
    return {
        .key = "lp",
        .customsCodes = {"4203", "4304", "6101", "6102", "6103", "6104", "6105", "6106",
                         "6110", "6112", "6113", "6201", "6202", "6203", "6204", "6205",
                         "6206", "6210", "6211", "6214", "6215", "6302"},
        .cards =
            {
                .columns =
                    {
                        Name,
                        Brand,
                        Kind,
                        Model,
                        {"Цвет", "color", CardRole::Colour},
                        {"Размер одежды", "size", CardRole::Size},
                        {"Целевой пол", "gender"},
                        {"Состав изделия", "structure"},
                        {"Размер изделия", "productAreaSize"},
                        {"Текстиль", "textileType"},
                        {"Возраст", "consumerAge"},
                        CustomsCode,
                        CustomsGroup,
                        Country,
                        CountryCode,
                        Producer,
                        Status,
                        CardKind,
                    },
                .productGroupId = "1",
                .filter = CardList::ByHeading,
            },
        .orders =
            {
                .templateId = "10",
                .codeTypes = {Unit, Bundle, Set},
                .releaseMethods = newGoodsAnd({Remark, Commission}),
                .technicalMethods = {Remark, Commission},
                .choosesCodeType = true,
                .asksOwner = true,
                .details = {{"Цвет", CardRole::Colour},
                            {"Размер", CardRole::Size},
                            {"Артикул", CardRole::Article}},
                .tellsLook = true,
            },
        .labelAttributes = labelAttributesOfClothes(),
    };
}
