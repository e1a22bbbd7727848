#include "all_groups.h"

GroupDescription chemistryGroup()
{
    // Neither a list of cards nor own ways to order codes are known.
    return {
        .key = "chemistry",
        .labelAttributes = labelAttributesOfClothes(),
    };
}
