#pragma once

#include <QString>

class MachineSettings;
class QWidget;
struct PrintedReport;

/// What a print was made of, as its entry names it.
struct PrintOrigin {
    QString codeFile; ///< the file whose codes stand in the table
    QString layout;
    QString numbers = {}; ///< of the rows that were chosen for it, "10-12"; empty: all
};

/// The entry: how the print went, and the code of each label that was really sent.
QString printJournalEntry(const PrintedReport &printed, const PrintOrigin &origin);

/// Adds the entry to the journal if the administrator wants one. Nothing that stands there is ever
/// changed. The user is told when it can't be written.
void writePrintJournal(QWidget *asking, const MachineSettings &settings,
                       const PrintedReport &printed, const PrintOrigin &origin);
