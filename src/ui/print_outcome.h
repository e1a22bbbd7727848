#pragma once

#include <QString>

class QPrinter;
class QWidget;

/// What became of a print.
struct PrintOutcome {
    bool isTaken = false; ///< printed, or waiting for its printer
    QString message = {}; ///< what the user has to know, or ""
};

/// To be asked before anything else is done with printers: the print service tells only of the last
/// thing that it was asked for. A printer that writes into a file tells of no full disk, so the
/// file itself is looked at. What was not drawn to its end is not sent.
PrintOutcome printOutcome(const QPrinter &printer, bool isSent = true);

/// Shows the message, if there is one.
void tellOutcome(QWidget *asking, const PrintOutcome &outcome);
