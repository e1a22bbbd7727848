#pragma once

#include <QStringList>

class CodeTable;
class Participant;
class QWidget;

// Questions that documents and tools ask about the code table and the participant.

/// Finds codes that stand in the table more than once; a document with such codes is refused. Asks
/// about each, or deletes them all when `ask` is false. Returns how many there were; the deleted
/// ones are appended to `deleted`.
int SortKode(QWidget *asking, CodeTable &table, bool ask, QStringList *deleted = nullptr);

/// Asks about repeats; false when the user keeps one, with which a document would be refused. In a
/// marketplace's report one code may have been sold twice.
bool hasNoRepeats(QWidget *asking, CodeTable &table);

/// Whether the participant's INN can go into a document. Tells the user and leads him to the field
/// when it can't.
bool CheckParticipantINN(QWidget *asking, Participant &participant);

/// False when product columns would take the place of what the table holds; the user is told so.
bool canTakeProducts(QWidget *asking, const CodeTable &table);
