#include "all_groups.h"

GroupDescription shoesGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    // Of the cards only what all records have is known.
    return {
        .key = "shoes",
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
                .templateId = "1",
                .releaseMethods = newGoodsAnd({Remark, Commission}),
                .asksOwner = true,
            },
    };
}
