#pragma once

#include <QString>

class QPrinter;

/// What the user has to know after a print, or "". A printer that writes into a file tells of no
/// full disk, so the file itself is looked at.
QString printFault(const QPrinter &printer, bool isSent = true);

/// Whether the print service has taken the job that was sent last, which Qt doesn't tell. To be
/// asked before anything else is done with printers.
bool isJobTaken(const QPrinter &printer);

/// What the user has to know when the job waits for its printer, or "".
QString waitingNote(const QPrinter &printer);
