#pragma once

#include <QSet>

struct ProgramState;
class QWidget;

/// "Сохранить коды маркировки": asks for a file and writes the codes of the table, then tells how
/// it went. False when nothing was written.
bool saveCodes(QWidget *asking, ProgramState &state, bool withoutCheckParts = false);

/// Whether the codes of the table may go: those that were scanned and never saved can be saved
/// first. Whoever replaces, empties or closes the table asks here.
bool mayLoseCodes(QWidget *asking, ProgramState &state);
/// The same before these rows are deleted.
bool mayLoseCodes(QWidget *asking, ProgramState &state, const QSet<int> &rows);
