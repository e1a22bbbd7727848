#pragma once

#include "order_body.h"

#include <functional>

class OperatorExchange;

/// What has become of the orders at the station.
struct SentOrders {
    int created = 0;
    QString lastId = {};
    /// Milliseconds until the last order's codes are ready, as the station told them.
    QString waitingTime = {};

    QString error = {};         ///< why not all have been created; for the error label
    bool stationSilent = false; ///< nothing came back from it
    bool mayExist = false;      ///< the order that failed may have been created all the same
};

/// Creates the orders of the table one after the other and stops at the first that fails. The rows
/// of every order that the station has taken leave the table at once: they have been paid for, and
/// whoever tries again must not order them a second time.
///
/// `created` is told of each one, with the number of orders so far.
SentOrders SendZakazSUZ(OperatorExchange &exchange, OrderTable &orders, const OrderTerms &terms,
                        const std::function<void(const SentOrders &sent)> &created);

/// Milliseconds for people: seconds up to a minute, then minutes; empty when it is no number.
QString ZakazWaitText(const QString &milliseconds);
