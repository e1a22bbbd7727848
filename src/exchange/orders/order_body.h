#pragma once

#include "order_table.h"

struct ProductGroup;

/// What the user chooses for a whole order.
struct OrderTerms {
    const ProductGroup &group;
    QString releaseMethod = {};     ///< of all lines that are in no set; its caption
    bool paidOnEmission = false;    ///< "Оплата по эмиссии"
    QString productionOrderId = {}; ///< may be empty
    QString owner = {};             ///< INN; may be empty
};

/// The rows of each order, in the order in which they are sent: the sets first, each in orders of
/// its own, then all else. The station takes ten lines in an order.
QList<QList<int>> cutIntoOrders(const OrderTable &orders);

/// As it is sent for the orders, whatever the lines say; a set keeps its own. Captions.
QStringList releaseMethods(const OrderTable &orders, const OrderTerms &terms);

/// The order of these rows, which cutIntoOrders() put together.
QByteArray orderBody(const OrderTable &orders, const QList<int> &rows, const OrderTerms &terms);
