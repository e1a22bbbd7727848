#pragma once

#include "outgoing_upd.h"

struct MarketplaceSheet;

/// The invoice for goods that Wildberries has bought out, from its notice. `vatRate` is the
/// seller's own; when it is empty, that of the notice counts. Without a date when the notice's
/// can't be read.
OutgoingUpd boughtOut(const MarketplaceSheet &sheet, const QList<QStringList> &rows,
                      const QString &vatRate);
