#pragma once

#include <QString>

/// Work with the code table of a file, and how that grows from one with an eighth of its codes;
/// returns how many limits were broken.
int benchTable(const QString &stationFile, const QString &smallFile);

/// Shows the file's codes as the program does, and prints the peak memory in megabytes.
int showCodes(const QString &stationFile);
