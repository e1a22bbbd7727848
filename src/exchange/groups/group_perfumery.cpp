#include "all_groups.h"

GroupDescription perfumeryGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // Of the cards only what all records have is known.
    return {
        .key = "perfumery",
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
                .templateId = "9",
                .codeTypes = {Unit, Bundle, Set},
                .releaseMethods = newGoodsAnd({Remark}),
                .choosesCodeType = true,
            },
    };
}
