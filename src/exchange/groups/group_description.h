#pragma once

#include "card_list.h"
#include "order_group.h"

/// All that the exchange with the operator has to know of a product group: one file a group in this
/// folder. What tabs and windows show of it stands in its ProductGroup.
struct GroupDescription {
    QString key; ///< of the ProductGroup
    CardList cards = {};
    OrderGroup orders = {};
};

/// Also of groups that the program knows how to order for, but doesn't offer yet.
const QList<GroupDescription> &groupDescriptions();

const GroupDescription &descriptionOf(const ProductGroup &group);
