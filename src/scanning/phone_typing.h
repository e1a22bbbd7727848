#pragma once

#include <QString>

/// Whether this desktop lets the program type into others. Only X11 does.
bool canTypeIntoPrograms();

/// Types the text into the window in front, whichever program it belongs to. False when this can't
/// be done; nothing has been typed then.
bool typeIntoFrontWindow(const QString &text, bool enterAfterwards);
