#include "turnover_group.h"

#include "product_group.h"

#include <algorithm>

const TurnoverGroup &turnoverGroup(const ProductGroup &group)
{
    static const QList<TurnoverGroup> groups = {
        {.code = "bio",
         .correctsExpiration = true,
         .correctsVsd = true,
         .correctsPermits = false,
         .shipsOwnCodesOnly = false},
        {.code = "antiseptic", .correctsExpiration = true},
        {.code = "wheelchairs", .correctsExpiration = true},
    };
    static const TurnoverGroup usual;
    const auto found = std::find_if(groups.begin(), groups.end(), [&](const TurnoverGroup &row) {
        return row.code == group.code;
    });
    return found == groups.end() ? usual : *found;
}
