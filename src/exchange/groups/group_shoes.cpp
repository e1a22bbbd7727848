/*
 * Describes "shoes" with the common card columns; code types aren't named, so the default, single
 * units, holds.
 */
#include "all_groups.h"

GroupDescription shoesGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    return {
        .key = "shoes",
        .cards = {.columns = OfAllRecords},
        .orders =
            {
                .templateId = "1",
                .releaseMethods = newGoodsAnd({Remark, Commission}),
                .asksOwner = true,
            },
    };
}
