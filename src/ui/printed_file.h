#pragma once

#include <QString>

class QPrinter;

/// What the user has to know after a print, or "". A printer that writes into a file tells of no
/// full disk, so the file itself is looked at.
QString printFault(const QPrinter &printer, bool isSent = true);
