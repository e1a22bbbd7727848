#pragma once

#include <QSet>

struct ProgramState;
class QWidget;

/// "Сохранить коды маркировки": asks for a file and writes the codes of the table, then tells how
/// it went. False when nothing was written.
bool saveCodes(QWidget *asking, ProgramState &state, bool withoutCheckParts = false);

/// Asks for a workbook and writes the packages of the code table with their contents into it, from
/// where they can be loaded again. False when nothing was written; the user knows why.
bool savePackages(QWidget *asking, ProgramState &state);

/// Whether the codes of the table may go: those that were scanned, and packages, can be saved first
/// if they stand in no file yet. Whoever replaces, empties or closes the table asks here.
bool mayLoseCodes(QWidget *asking, ProgramState &state);
/// The same where the codes stay in the table and only their packages go.
bool mayLosePackages(QWidget *asking, ProgramState &state);
/// The same before these rows are deleted.
bool mayLoseCodes(QWidget *asking, ProgramState &state, const QSet<int> &rows);
