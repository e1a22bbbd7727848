/*
 * Describes "perfumery" with the common card columns; it lists no label attributes, so its label
 * columns follow the catalogue's answer, and no customs beginnings for belongsTo() to match.
 */
#include "all_groups.h"

GroupDescription perfumeryGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    return {
        .key = "perfumery",
        .cards = {.columns = OfAllRecords},
        .orders =
            {
                .templateId = "9",
                .codeTypes = {Unit, Bundle, Set},
                .releaseMethods = newGoodsAnd({Remark}),
                .choosesCodeType = true,
            },
    };
}
