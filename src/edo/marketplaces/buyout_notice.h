#pragma once

#include "outgoing_upd.h"

struct MarketplaceSheet;

/// The invoice for goods that Wildberries has bought out, from its notice. `usualRate` is
/// the VAT rate where the notice's own can't be read. Without a date when that can't be.
OutgoingUpd boughtOut(const MarketplaceSheet &sheet, const QList<QStringList> &rows,
                      const QString &usualRate);
