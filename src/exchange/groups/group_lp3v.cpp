/*
 * Describes the "lp3v" group with the same product group id, order template and label attributes
 * as lp. Its customs codes mix four-digit headings with ten-digit codes, and many of the long ones
 * carve single goods out of headings that lp holds. Remains can be ordered for as well, and they
 * come first for technical cards.
 */
#include "all_groups.h"

GroupDescription lp3vGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // The release methods become Production, Import, Remark, Commission, Remains, so usualMethod
    // 4, counted from 0, falls on Remains; a method put in before it would shift that.
    // SetWithContents is a choice of its own, but cisType() names it "SET" just like Set. The
    // ten-digit customs codes must stay whole: cut to "6112", they would only tie with lp.
    return {
        .key = "lp3v",
        .customsCodes = {"4203210000", "4203291000", "4203299000", "6107",       "6108",
                         "6109",       "6111",       "6112311000", "6112319000", "6112391000",
                         "6112399000", "6112411000", "6112419000", "6112491000", "6112499000",
                         "6114",       "6115",       "6116",       "6117",       "6207",
                         "6208",       "6209",       "6211110000", "6211120000", "6212",
                         "6213",       "6216",       "6217",       "6406",       "6504",
                         "6505",       "6506"},
        .cards =
            {
                .columns =
                    {
                        Name,
                        Brand,
                        Kind,
                        Model,
                        {"Цвет", "color", CardRole::Colour},
                        {"Размер", "size", CardRole::Size},
                        {"Целевой пол", "gender"},
                        {"Состав изделия", "structure"},
                        CustomsCode,
                        CustomsGroup,
                        Country,
                        CountryCode,
                        Producer,
                        Status,
                        CardKind,
                    },
                .productGroupId = "1",
                .filter = CardList::ByCode,
            },
        .orders =
            {
                .templateId = "10",
                .codeTypes = {Unit, Set, SetWithContents},
                .releaseMethods = newGoodsAnd({Remark, Commission, Remains}),
                .usualMethod = 4,
                .technicalMethods = {Remains, Remark, Commission},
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
