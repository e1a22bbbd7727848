#pragma once

#include "grid_model.h"
#include "json.h"

#include <QString>
#include <QStringList>

#include <vector>

struct OrderGroup;

/// The journal's columns while it lists code orders. A row is a sub-order: what one order has of
/// one GTIN.
namespace OrderColumn
{
enum {
    Number,
    OrderId, // hidden
    Time,
    Gtin,
    Quantity,
    CodeType,
    Status,
    Total,
    Passed,
    Available,
    Created, // Unix seconds, hidden
    Release,
    Name,
    Rejection,
    Colour,
    Size,
    Kind,
    ProductionId,
    Count
};
}

/// The station's code of an order status as text.
QString StatusZakaz(const QString &code);

/// Instead of the station's status, while codes that it has handed out are in no file.
inline const QString unsavedStatus = "Не сохранен";

/// The titles, in the order of the columns.
QStringList orderTitles(const OrderGroup &group);

/// The rows of the station's order list for one product group, newest order first. Orders that
/// were rejected more than a day ago are left out.
std::vector<GridModel::Row> orderRows(const Json &answer, const QString &groupCode);

/// Writes what the station says of a sub-order into its row. False when it says nothing.
bool showSubOrder(GridModel &list, int row, const Json &buffer);

/// The statuses that occur, in the order of an order's life.
QStringList orderStatuses(const GridModel &list);

/// A number of codes in the row; nothing when none is known.
std::optional<int> codesIn(const GridModel::Row &subOrder, int column);
/// Codes that can be downloaded now.
std::optional<int> availableCodes(const GridModel::Row &subOrder);

/// What can be done with a row.
struct SubOrderActions {
    bool download = false;      ///< `btnGetKode`, and `cbViborKod`
    bool downloadAgain = false; ///< `btnGetKodeTwise`
    bool getCodes = false;      ///< "Получить коды"
    bool close = false;         ///< "Закрыть подзаказ"
    bool remove = false;        ///< "Удалить из таблицы"
    bool cancel = false;        ///< "Аннулировать заказ"

    bool operator==(const SubOrderActions &) const = default;
};
SubOrderActions subOrderActions(const GridModel::Row &subOrder);
