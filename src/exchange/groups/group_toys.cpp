/*
 * Describes "toys": two customs headings, a card list with a filter by code, and orders for units
 * or sets. Besides new goods only remains can be released, so Remark and Commission aren't among
 * its methods.
 */
#include "all_groups.h"

GroupDescription toysGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // The code in passedOver concerns the card list alone. belongsTo() reads only customsCodes,
    // where "9503001009" still shares four digits with "9503".
    return {
        .key = "toys",
        .customsCodes = {"9503", "9504"},
        .cards =
            {
                .columns =
                    {
                        Name,
                        Brand,
                        Kind,
                        Model,
                        {"Возраст ребенка", "minAgeChild"},
                        {"Привод в движение", "gearType"},
                        {"Срок службы", "serviceLife"},
                        {"Материал изделия", "productMaterial"},
                        CustomsCode,
                        {"ОКПД2", "okpd2Group"},
                        Country,
                        CountryCode,
                        Producer,
                        Status,
                        CardKind,
                    },
                .productGroupId = "27",
                .filter = CardList::ByCode,
                .passedOver = {"9503001009"},
            },
        .orders =
            {
                .templateId = "34",
                .codeTypes = {Unit, Set},
                .releaseMethods = newGoodsAnd({Remains}),
                .choosesCodeType = true,
            },
    };
}
