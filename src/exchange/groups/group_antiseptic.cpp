#include "all_groups.h"

GroupDescription antisepticGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // Of the cards only what all records have is known.
    return {
        .key = "antiseptic",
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
