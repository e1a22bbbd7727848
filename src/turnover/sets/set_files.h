#pragma once

#include "goods_set.h"

#include <QList>

class QWidget;
class SetTable;
struct ProgramState;

/// The codes of sets in these files. None when there are no whole ones; the user knows why.
QList<GoodsSet> readSets(QWidget *asking, const ProgramState &state, const QStringList &fileNames);

/// Asks for a workbook and writes the table into it.
void saveSetWorkbook(QWidget *asking, const ProgramState &state, const SetTable &sets);
