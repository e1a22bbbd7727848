/*
 * Describes "wheelchairs", whose goods are spread over eight customs headings. Codes are ordered
 * for units or group packs, with a choice of payment that the station is told of. The cards mark
 * article, colour and size by role.
 */
#include "all_groups.h"

GroupDescription wheelchairsGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // newGoodsAnd() puts Production and Import in front, so the list is Production, Import,
    // Remark, Remains, and usualMethod 3, counted from 0, falls on Remains. The number has to
    // follow when the list changes.
    return {
        .key = "wheelchairs",
        .customsCodes = {"3926", "4015", "8421", "8539", "9018", "9021", "9022", "9619"},
        .cards =
            {
                .columns =
                    {
                        Name,
                        Brand,
                        Kind,
                        Producer,
                        CustomsCode,
                        {"ID ГИС МТ", "id"},
                        {"Артикул", "model", CardRole::Article},
                        Country,
                        {"Цвет", "color", CardRole::Colour},
                        {"Размер одежды", "size", CardRole::Size},
                        {"Размер изделия", "productAreaSize"},
                        {"Текстиль", "textileType"},
                        {"Структура", "structure"},
                        {"Возраст", "consumerAge"},
                        {"Пол", "gender"},
                        StatusCode,
                    },
            },
        .orders =
            {
                .templateId = "12",
                .codeTypes = {Unit, GroupPack},
                .releaseMethods = newGoodsAnd({Remark, Remains}),
                .usualMethod = 3,
                .choosesCodeType = true,
                .choosesPayment = true,
                .tellsPayment = true,
                .asksOwner = true,
            },
    };
}
