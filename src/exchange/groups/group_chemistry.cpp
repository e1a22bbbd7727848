#include "all_groups.h"

GroupDescription chemistryGroup()
{
    // Neither a list of cards nor own ways to order codes are known.
    return {
        .key = "chemistry",
        .customsCodes = {"3304", "3305", "3306", "3307", "3401", "3402", "3405", "8212"},
        .labelAttributes = labelAttributesOfClothes(),
    };
}
