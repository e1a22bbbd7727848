#pragma once

#include "grid_model.h"
#include "kept_answer.h"

#include <optional>

// The journal's rows whose codes are paid for and in no file.

/// Marks the row when the station may have handed out codes of it that no file holds. `saved` is
/// how many have just been saved, and nothing when the row does not show what the station says now:
/// only its numbers can tell that no codes are missing, and the notes of them are forgotten then.
///
/// Returns the sub-order when it has been closed meanwhile: its codes can't be had any more.
std::optional<SubOrder> markUnsaved(GridModel &list, const ProgramFolder &folder, int row,
                                    std::optional<int> saved);

/// The same for a whole list that has just come from the station.
QList<SubOrder> markUnsaved(GridModel &list, const ProgramFolder &folder);

/// All codes of the row have been saved.
void showSaved(GridModel &list, int row);

/// Names the sub-orders among the rows whose codes are not all in a file, a line each. Empty when
/// closing them costs nothing.
QString codesLostByClosing(const GridModel &list, const std::vector<int> &rows);

/// "ГТИН 046..., заказ ..."
QString nameOf(const SubOrder &subOrder);
