#pragma once

#include "outgoing_upd.h"
#include "upd_supplied.h"

class OperatorExchange;

// From the finished invoice to the buyer, without a window.

/// The file that goes out; of a marketplace's `supplied` one, with the user's company in it.
SuppliedUpd makeUpd(const UpdDocument &document, OutgoingUpd::Source source,
                    const QByteArray &supplied);

/// Signs what EDO Lite holds, and so sends it. Returns why it was not sent; empty when it was.
QString signStoredUpd(OperatorExchange &exchange, const QString &id);
