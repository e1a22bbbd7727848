/*
 * Describes six groups by their order settings and by whether receipts tell codes. None of them
 * lists customs beginnings, so belongsTo() is false for them and they are found by key alone. What
 * a function leaves out falls back to the defaults of GroupDescription and OrderGroup.
 */
#include "all_groups.h"

// Groups of which little more is known than how codes are ordered.

GroupDescription waterGroup()
{
    using namespace ReleaseMethod;
    using namespace CodeType;
    return {.key = "water",
            .orders = {
                .templateId = "16",
                .codeTypes = {Unit, GroupPack},
                .releaseMethods = newGoodsAnd({Remark}),
                .choosesCodeType = true,
                .choosesPayment = true,
                .tellsPayment = true,
            }};
}

GroupDescription softdrinksGroup()
{
    using namespace ReleaseMethod;
    using namespace CodeType;
    // With nothing further, newGoodsAnd() leaves just Production and Import.
    return {.key = "softdrinks",
            .orders = {
                .templateId = "29",
                .codeTypes = {Unit, GroupPack, Set},
                .releaseMethods = newGoodsAnd({}),
                .choosesCodeType = true,
                .choosesPayment = true,
                .tellsPayment = true,
            }};
}

GroupDescription tobaccoGroup()
{
    // Only the template is set for orders, so single units and the five default release methods
    // remain, Eaeu among them.
    return {.key = "tobacco",
            .orders =
                {
                    .templateId = "3",
                },
            .receiptsTellCodes = false};
}

GroupDescription electronicsGroup()
{
    return {.key = "electronics",
            .orders = {
                .templateId = "8",
            }};
}

GroupDescription otpGroup()
{
    return {.key = "otp",
            .orders =
                {
                    .templateId = "14",
                },
            .receiptsTellCodes = false};
}

GroupDescription ncpGroup()
{
    // The template id stays empty here, as orders is left wholly at its defaults.
    return {.key = "ncp", .receiptsTellCodes = false};
}
