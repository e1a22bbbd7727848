#pragma once

#include "goods_set.h"

#include <QList>

/// Sets with the codes of their goods.
struct SetsAggregation {
    QString inn; ///< of the participant
    QList<GoodsSet> sets;
};

/// The document "SETS_AGGREGATION". What is no set is left out of both.
QByteArray body(const SetsAggregation &aggregation);
/// The file for the operator's upload page.
QByteArray uploadFile(const SetsAggregation &aggregation);
