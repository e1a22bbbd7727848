#include "all_groups.h"

GroupDescription antisepticGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    return {
        .key = "antiseptic",
        .cards = {.columns = OfAllRecords},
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
