#pragma once

#include "document_summary.h"
#include "goods_set.h"

#include <QList>

/// Sets with the codes of their goods.
struct SetsAggregation {
    QString inn; ///< of the participant
    QList<GoodsSet> sets;
};

/// What is no set is left out of both.
TurnoverDocument turnoverDocument(const SetsAggregation &aggregation);
DocumentSummary summary(const SetsAggregation &aggregation);
/// The file for the operator's upload page.
QByteArray uploadFile(const SetsAggregation &aggregation);
