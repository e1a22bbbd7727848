/*
 * Describes the goods of "chemistry" by four-digit customs headings and gives the columns and
 * filter of their card list. No order settings are named, so the defaults of OrderGroup hold:
 * single units, five release methods and an empty template id.
 */
#include "all_groups.h"

GroupDescription chemistryGroup()
{
    using namespace CardColumns;
    return {
        .key = "chemistry",
        .customsCodes = {"3304", "3305", "3306", "3307", "3401", "3402", "3405", "8212"},
        .cards =
            {
                .columns =
                    {
                        Name,
                        Brand,
                        Kind,
                        {"Количество", "volumeWeight"},
                        {"Состав изделия", "structure"},
                        CustomsCode,
                        CustomsGroup,
                        Country,
                        CountryCode,
                        Producer,
                        Status,
                        CardKind,
                    },
                .productGroupId = "35",
                .filter = CardList::ByCode,
            },
        // Own ways to order codes aren't known.
        .labelAttributes = labelAttributesOfClothes(),
    };
}
