#pragma once

#include <QString>

/// The code in a line that a data terminal has written: without the scanner's marker, quotes and
/// brackets, and without the further fields behind it.
QString terminalCode(QStringView line);
