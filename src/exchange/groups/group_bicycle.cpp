/*
 * Describes a product group that lists the common columns of OfAllRecords and gives no customs
 * codes, so its list has no filter either.
 */
#include "all_groups.h"

GroupDescription bicycleGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    return {
        .key = "bicycle",
        .cards = {.columns = OfAllRecords},
        .orders =
            {
                .templateId = "11",
                .releaseMethods = newGoodsAnd({Remark}),
                .choosesPayment = true,
                .tellsPayment = true,
                .asksOwner = true,
            },
    };
}
