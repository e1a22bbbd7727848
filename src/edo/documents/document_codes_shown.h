#pragma once

#include "upd_document.h"

class QWidget;
struct ProgramState;

/// Moves the marking codes of these lines into the code table, for the user to look at and check.
/// False when there are none, or he keeps what the table holds; he knows why.
bool moveCodesToTable(QWidget *asking, ProgramState &state, const QVector<UpdLine> &lines);
