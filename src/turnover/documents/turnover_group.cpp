/*
 * Looks up by the product group's key what its turnover documents may correct and ship; a group
 * without a row of its own gets one shared default row, so the caller has a valid reference either
 * way.
 */
#include "turnover_group.h"

#include "product_group.h"

#include <algorithm>

const TurnoverGroup &turnoverGroup(const ProductGroup &group)
{
    static const QList<TurnoverGroup> groups = {
        {.key = "bio",
         .correctsExpiration = true,
         .correctsVsd = true,
         .correctsPermits = false,
         .shipsOwnCodesOnly = false},
        {.key = "antiseptic", .correctsExpiration = true},
        {.key = "wheelchairs", .correctsExpiration = true},
        {.key = "lp3v", .introductionOfSets = "Маркировка остатков"},
    };
    static const TurnoverGroup usual;
    const auto found = std::find_if(groups.begin(), groups.end(), [&](const TurnoverGroup &row) {
        return row.key == group.key;
    });
    return found == groups.end() ? usual : *found;
}
