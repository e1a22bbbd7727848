#include "all_groups.h"

GroupDescription bicycleGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    // Of the cards only what all records have is known.
    return {
        .key = "bicycle",
        .cards =
            {
                .columns =
                    {
                        Name,
                        Trademark,
                        Kind,
                        Model,
                        CustomsCode,
                        Country,
                        Producer,
                        Status,
                        CardKind,
                    },
            },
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
