#pragma once

#include <QString>

class QWidget;

/// Tells that a file of the program could not be written, and what to do. A folder that takes no
/// files is told in a box once; what fails there afterwards stands beside the clock, since the
/// program writes often and the user can't mend a folder between two clicks.
void tellWriteFailure(QWidget *asking, const QString &fileName);
