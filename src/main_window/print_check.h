#pragma once

#include "code_table.h"

struct ProgramState;
class QWidget;

/// Whether the labels of these rows can be printed. The user is told about codes that no scanner
/// would take, and asked whether a very large table is to be made smaller first. Once it is, the
/// answer is no: he starts the print again, with what he then sees.
bool CheckKodsForPrint(QWidget *window, ProgramState &state, CodeTable::RowRange rows);
