#pragma once

#include "grid_model.h"
#include "json.h"
#include "kept_answer.h"

#include <QHash>
#include <QString>

#include <functional>

class IniFile;
class OperatorExchange;
struct ProgramState;

/// What the station has told of the goods in orders, by the orders' ids.
using OrderedGoods = QHash<QString, Json>;
/// Names the goods of all rows that have no name yet; asks the station once for each order of which
/// nothing is known, and keeps its answer for the next list.
void FillZakazProductSUZ(OperatorExchange &exchange, GridModel &list, OrderedGoods &known,
                         const std::function<void(int done, int total)> &progress = {});

/// The states of sub-orders that earlier versions kept beside the program: they are brought up to
/// date and removed, never added.
QString orderStateFile(const ProgramState &state);
void keepOrderState(IniFile &states, const GridModel::Row &subOrder);
void forgetOrderState(IniFile &states, const GridModel::Row &subOrder);

/// Why an availability check ended early; both texts are empty when it did not.
struct AvailabilityCheck {
    QString message; ///< for a message box
    QString error;   ///< for the form's error label
    /// Closed before their codes were in a file.
    QList<SubOrder> lost = {};
};
/// Asks the station for the state of every sub-order that can still change, and writes it into its
/// row. Ends at the first refusal, unless the station merely does not know the order.
AvailabilityCheck checkAvailability(OperatorExchange &exchange, GridModel &list,
                                    const std::function<void(int row)> &progress = {});
