#pragma once

#include <QString>

/// Puts right a code that was typed or scanned while the keyboard was set to Russian: every letter
/// becomes what its key gives in English. Among Latin letters it becomes the one that looks like
/// it: "АВС" is "ABC" there. The Latin ones may also stand in another part of the same code. False
/// when there was nothing to put right.
bool RusLayoutToLatin(QString &text, QStringView otherPart = {});
