/*
 * Describes "milk" for ordering codes of new goods, as units, sets or group packs, with payment
 * told to the station. It gives no customs beginnings, so belongsTo() is false for it.
 */
#include "all_groups.h"

// The empty columns keep the others in place. columnOf() adds 2 to the index, so Package at index
// 3 is column 5, Amount at 5 is column 7 and Fat at 11 is column 13. The order details repeat
// these numbers as workbook columns, so taking out a blank would part the two.
GroupDescription milkGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // Of the cards only what orders need is known.
    return {
        .key = "milk",
        .cards =
            {
                .columns =
                    {
                        Name,
                        {},
                        {},
                        {"Упаковка", "", CardRole::Package},
                        {},
                        {"Вес/Объем", "", CardRole::Amount},
                        {},
                        {},
                        {},
                        {},
                        {},
                        {"Жирность", "", CardRole::Fat},
                        {},
                        {},
                        {"", "", CardRole::IsSet},
                        {},
                        {"", "", CardRole::PackageType},
                    },
            },
        .orders =
            {
                .templateId = "20",
                .codeTypes = {Unit, Set, GroupPack},
                .releaseMethods = newGoodsAnd({}),
                .choosesCodeType = true,
                .choosesPayment = true,
                .tellsPayment = true,
                .details = {{"Упаковка", CardRole::Package, 5},
                            {"Вес/Объем", CardRole::Amount, 7},
                            {"Жирность", CardRole::Fat, 13}},
                .cardTellsCodeType = true,
                .tellsPackage = true,
            },
        .identifierLength = 24,
    };
}
