#pragma once

struct ProgramState;
class QWidget;

/// Asks which codes are to be deleted, from the row to the last one as an offer, and deletes them.
/// The user names them by the numbers that the table shows. False when he thinks better of it.
bool deleteRange(QWidget *asking, ProgramState &state, int firstRow);
