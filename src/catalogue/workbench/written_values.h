#pragma once

#include "workbench_group.h"

/// Gives the values of a workbook the form that the editor has for them: "да", "Россия",
/// "640: МОТОРНЫЕ МАСЛА" or "7" for "7.0" are what users and spreadsheets make of it. An empty cell
/// may say "НЕТ"; a column that the workbook lacks says nothing.
void readAsChosen(CatalogueCard &card, const WorkbenchGroup &group);
