#pragma once

#include <QString>

/// Puts right a code that was typed or scanned while the keyboard was set to Russian: every letter
/// becomes what its key gives in English. False when there was nothing to put right.
bool RusLayoutToLatin(QString &text);
