#pragma once

#include "upd_document.h"

/// Cost, VAT and sum of a line after its price, quantity or rate changed. A line without price or
/// quantity stays as it is.
void computeLine(UpdLine &line);

/// Sums over the lines; amounts that are missing are passed over.
UpdTotals totalsOf(const QVector<UpdLine> &lines);
