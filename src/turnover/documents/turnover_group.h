#pragma once

#include <QString>

struct ProductGroup;

/// What turnover documents of a product group may say.
struct TurnoverGroup {
    QString key = {}; ///< of the ProductGroup
    bool correctsExpiration = false;
    bool correctsVsd = false; ///< the id of the veterinary document
    bool correctsPermits = true;
    bool shipsOwnCodesOnly = true;
    QString introductionOfSets = {}; ///< how goods for sets are introduced, where only one way fits
};

/// The group's own row, or the usual one.
const TurnoverGroup &turnoverGroup(const ProductGroup &group);
