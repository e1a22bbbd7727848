/*
 * Describes "tires", whose cards have columns of their own for dimensions, season, speed and load.
 * Release methods are spelled out, while code types, technical methods and label attributes keep
 * their defaults, so codes are ordered by the unit.
 */
#include "all_groups.h"

GroupDescription tiresGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    // A full code that begins with "4011" shares four digits. The bare "40" shares two here and
    // two with "4015" of wheelchairs, so belongsTo() accepts it for both.
    return {
        .key = "tires",
        .customsCodes = {"4011"},
        .cards =
            {
                .columns =
                    {
                        Name,
                        Trademark,
                        {"Модель", "model"},
                        {"Ширина профиля", "tireSectionWidth"},
                        {"% высоты к ширине", "heightWidthRatio"},
                        {"D обода", "rimDiameter"},
                        {"Сезонность", "seasonality"},
                        {"Конструкция", "frameConstructionType"},
                        {"Герметизация", "frameSealingType"},
                        {"Категория скорости", "speedCategory"},
                        {"Индекс нагрузки", "tireLoadIndex"},
                        Producer,
                        {"ТН ВЭД", "tnVedCode"},
                        {"ТН ВЭД 10", "tnVedCode10"},
                        StatusCode,
                        {"Id товара", "id"},
                        Sign,
                    },
            },
        .orders =
            {
                .templateId = "7",
                .releaseMethods = newGoodsAnd({Remark}),
            },
    };
}
