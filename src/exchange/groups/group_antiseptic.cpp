/*
 * Describes one product group as data: the columns listed of its cards, and what its orders offer.
 */
#include "all_groups.h"

GroupDescription antisepticGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // Fields that aren't named keep their defaults, and those named must stand in the order of
    // their declaration. So the list has no filter here, and the customs codes, a full one and a
    // heading, don't narrow it. Columns written out in place have the role Other: columnOf finds
    // the name and the brand, but gives -1 for an article. The status column has no member, since
    // CardText::Status makes its text.
    return {
        .key = "antiseptic",
        .customsCodes = {"3304990000", "3808"},
        .cards =
            {
                .columns =
                    {
                        Name,
                        Trademark,
                        Kind,
                        {"Объем/вес", "volumeWeight"},
                        {"Назначение", "purpose"},
                        {"Действующее вещество спирт", "isAlcohol"},
                        {"Действующее вещество", "activeSubstance"},
                        {"Концентрация %", "concentration"},
                        {"Выражение", "concentrationType"},
                        {"Наполнение", "form"},
                        Country,
                        {"С2", "countryAlpha2"},
                        Producer,
                        {"Группа ТН ВЭД", "tnVedCode"},
                        {"ТН ВЭД 10", "tnVedCode10"},
                        {"Статус карточки", "", CardRole::Other, CardText::Status},
                        {"Id товара", "id"},
                        Sign,
                    },
            },
        .orders =
            {
                .templateId = "31",
                .codeTypes = {Unit, GroupPack, Set},
                .releaseMethods = newGoodsAnd({Remark, Remains}),
                .usualMethod = 3,
                .technicalMethods = {Remains, Remark, Commission},
                .choosesCodeType = true,
                .choosesPayment = true,
                .tellsPayment = true,
                .asksOwner = true,
            },
    };
}
