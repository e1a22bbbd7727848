#pragma once

#include "grid_model.h"

#include <functional>

class CodeTable;
class GtinCards;
class QWidget;
struct ProgramState;

// What labels print of the goods stands in the code table behind the codes.

/// Puts behind each code what the list of goods (titles first) and the participant's cards tell of
/// its GTIN, in place of what stood there.
void fillFromCards(CodeTable &table, const std::vector<GridModel::Row> &list,
                   const GtinCards &cards);

/// "Заполнить таблицу по сохраненным GTIN". Without a saved list the user is offered to have it
/// requested, once there is a function for that.
void fillFromSavedGoods(QWidget *asking, ProgramState &state,
                        const std::function<void()> &requestList = {});

/// Adds the columns of a file with a line for each code of the table, the titles first. Fields
/// stand between semicolons and may be quoted. A column of the same title that was added before is
/// replaced.
void addLabelFields(CodeTable &table, const QString &text);

/// "Открыть файл с дополнительными реквизитами"
void openLabelFields(QWidget *asking, ProgramState &state);
