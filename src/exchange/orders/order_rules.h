#pragma once

#include "order_table.h"

#include <optional>

struct OrderGroup;

/// Why something can't be ordered as it stands, and what the entry proposes instead.
struct OrderFault {
    enum class Field { None, Gtin, ReleaseMethod, CodeType };

    QString text = {};
    Field field = Field::None; ///< to be corrected; of the order entry
    QString proposal = {};     ///< to be chosen there, if it is offered
    int row = -1;              ///< to be corrected; of the order table
};

/// Whether the line fits into the order. A new line, not yet merged with another.
std::optional<OrderFault> faultOfLine(const OrderLine &line, const OrderGroup &group,
                                      const OrderTable &orders);

/// Whether the table can be ordered with this release method.
std::optional<OrderFault> faultOfOrder(const OrderTable &orders, const OrderGroup &group,
                                       const QString &releaseMethod);

qint64 orderedCodes(const OrderTable &orders);
/// What they cost, in kopecks.
qint64 orderCost(const OrderTable &orders);
