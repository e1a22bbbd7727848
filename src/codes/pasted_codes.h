#pragma once

#include <QStringList>

/// The codes in a text that somebody has typed or pasted, one for each line.
///
/// What a sheet, a label or another program has put around a code goes: row numbers, names, quotes,
/// the brackets of "(01)", and "(00)". Titles above the codes go as well; a line without a code
/// among them gives an empty text, since the lines may belong to the rows of a table. When no code
/// is known at all, the lines come back as they are.
QStringList pastedCodes(const QString &text);
