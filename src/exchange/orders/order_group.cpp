/*
 * Holds what each product group permits and needs in an order, and translates the captions the
 * user sees into the words the station expects. orderGroup() looks a group up in a table that is
 * built once, and its callers take the template, details and flags from the row. The functions
 * after it compare captions for exact equality, so they depend on the same constants of
 * ReleaseMethod and CodeType that the table uses.
 */
#include "order_group.h"

#include <algorithm>

namespace
{
using namespace ReleaseMethod;
using namespace CodeType;

// Production and Import come first, so the further methods start at index 2. Counted from 0,
// usualMethod points at Remains in each row that sets it, for example 4 in the first row and 2 in
// "autofluids". Adding or moving a method ahead of Remains means changing that number as well.
QStringList methods(const QStringList &further = {})
{
    return QStringList{Production, Import} + further;
}

// readOrderWorkbook() appends a line's details in this order, so moving an entry also moves its
// value within the line. Both "lp" rows share the list.
const QList<OrderDetail> Clothes = {{"Цвет", 6}, {"Размер", 7}, {"Артикул", 5}};

// The order of rows matters where a code occurs twice. The "lp" row with a name has to stand
// before the one without, which would otherwise match that group as well. Fields that a row leaves
// out keep the defaults of OrderGroup. choosesPayment and tellsPayment are separate: orderBody()
// goes by the second, so for "autofluids", which sets just the first, no payment type is sent.
QList<OrderGroup> makeGroups()
{
    return {
        {
            .code = "lp",
            .name = "ОДЕЖДА ( 1 СЛОЙ, ДЕТСКАЯ)",
            .templateId = "10",
            .codeTypes = {Unit, Set, SetWithContents},
            .releaseMethods = methods({Remark, Commission, Remains}),
            .usualMethod = 4,
            .technicalMethods = {Remains, Remark, Commission},
            .choosesCodeType = true,
            .asksOwner = true,
            .details = Clothes,
            .tellsLook = true,
        },
        {
            .code = "lp",
            .templateId = "10",
            .codeTypes = {Unit, Bundle, Set},
            .releaseMethods = methods({Remark, Commission}),
            .technicalMethods = {Remark, Commission},
            .choosesCodeType = true,
            .asksOwner = true,
            .details = Clothes,
            .tellsLook = true,
        },
        {
            .code = "shoes",
            .templateId = "1",
            .releaseMethods = methods({Remark, Commission}),
            .asksOwner = true,
        },
        {
            .code = "perfumery",
            .templateId = "9",
            .codeTypes = {Unit, Bundle, Set},
            .releaseMethods = methods({Remark}),
            .choosesCodeType = true,
        },
        {
            .code = "tires",
            .templateId = "7",
            .releaseMethods = methods({Remark}),
        },
        {
            .code = "bio",
            .templateId = "30",
            .codeTypes = {Unit, GroupPack, Set},
            .releaseMethods = methods({Remark}),
            .choosesCodeType = true,
            .choosesPayment = true,
            .tellsPayment = true,
            .asksOwner = true,
        },
        {
            .code = "bicycle",
            .templateId = "11",
            .releaseMethods = methods({Remark}),
            .choosesPayment = true,
            .tellsPayment = true,
            .asksOwner = true,
        },
        {
            .code = "wheelchairs",
            .templateId = "12",
            .codeTypes = {Unit, GroupPack},
            .releaseMethods = methods({Remark, Remains}),
            .usualMethod = 3,
            .choosesCodeType = true,
            .choosesPayment = true,
            .tellsPayment = true,
            .asksOwner = true,
        },
        {
            .code = "antiseptic",
            .templateId = "31",
            .codeTypes = {Unit, GroupPack, Set},
            .releaseMethods = methods({Remark, Remains}),
            .usualMethod = 3,
            .technicalMethods = {Remains, Remark, Commission},
            .choosesCodeType = true,
            .choosesPayment = true,
            .tellsPayment = true,
            .asksOwner = true,
        },
        {
            .code = "toys",
            .templateId = "34",
            .codeTypes = {Unit, Set},
            .releaseMethods = methods({Remains}),
            .choosesCodeType = true,
        },
        {
            .code = "autofluids",
            .templateId = "61",
            .codeTypes = {Unit, Set, GroupPack},
            .releaseMethods = methods({Remains}),
            .usualMethod = 2,
            .choosesCodeType = true,
            .choosesPayment = true,
            .asksOwner = true,
        },
        {
            .code = "milk",
            .templateId = "20",
            .codeTypes = {Unit, Set, GroupPack},
            .releaseMethods = methods(),
            .choosesCodeType = true,
            .choosesPayment = true,
            .tellsPayment = true,
            .details = {{"Упаковка", 5, 5}, {"Вес/Объем", 7, 7}, {"Жирность", 13, 13}},
            .cardTellsCodeType = true,
            .tellsPackage = true,
        },
        {
            .code = "water",
            .templateId = "16",
            .codeTypes = {Unit, GroupPack},
            .releaseMethods = methods({Remark}),
            .choosesCodeType = true,
            .choosesPayment = true,
            .tellsPayment = true,
        },
        {
            .code = "softdrinks",
            .templateId = "29",
            .codeTypes = {Unit, GroupPack, Set},
            .releaseMethods = methods(),
            .choosesCodeType = true,
            .choosesPayment = true,
            .tellsPayment = true,
        },
        {.code = "tobacco", .templateId = "3"},
        {.code = "electronics", .templateId = "8"},
        {.code = "otp", .templateId = "14"},
    };
}
} // namespace

const OrderGroup &orderGroup(const ProductGroup &group)
{
    // Built at the first call and not changed afterwards, so the references handed out stay valid
    // while the program runs. The rows copy Clothes, a global of this file, so other files' static
    // initialisers must not call this function: Clothes might not be ready yet.
    static const QList<OrderGroup> groups = makeGroups();
    static const OrderGroup usual;
    // A row without a name matches by code alone; one with a name needs that very text, spaces
    // included. "lp" under any other name therefore falls through to the second row.
    const auto found = std::find_if(groups.begin(), groups.end(), [&](const OrderGroup &row) {
        return row.code == group.code && (row.name.isEmpty() || row.name == group.name);
    });
    // A group that is not in the table gets the plain defaults instead of an error.
    return found == groups.end() ? usual : *found;
}

// This and isNewGoods() are not opposites: both are false for Commission and for an unknown or
// empty caption. orderBody() uses this one to decide whether the owner is sent as producer.
bool isMarkedAgain(const QString &releaseMethod)
{
    return releaseMethod == Remark || releaseMethod == Remains;
}

bool isNewGoods(const QString &releaseMethod)
{
    return releaseMethod == Production || releaseMethod == Import;
}

// A release method added to the table needs a branch here too. Without one the result is empty,
// and orderBody() would put that empty string into the order.
QString ReleaseMethodType(const QString &caption)
{
    if (caption == Production)
        return "PRODUCTION";
    if (caption == Import)
        return "IMPORT";
    if (caption == Remark)
        return "REMARK";
    if (caption == Commission)
        return "COMMISSION";
    if (caption == Remains)
        return "REMAINS";
    return {};
}

QString cisType(const QString &codeType)
{
    if (codeType == Unit)
        return "UNIT";
    if (codeType == GroupPack)
        return "GROUP";
    // Both kinds of set are ordered under the same word, so the caption can't be recovered from
    // what was sent.
    if (codeType == Set || codeType == SetWithContents)
        return "SET";
    if (codeType == Bundle)
        return "BUNDLE";
    // Reached by an empty caption as well; orderBody() writes the result into the product
    // unchecked.
    return {};
}
