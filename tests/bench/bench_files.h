#pragma once

#include <QString>

/// A file of the code-order station with so many codes, in the folder.
QString writeStationFile(const QString &folder, int count);

/// Reading files of every kind, and writing a workbook; returns how many limits were broken.
int benchFiles(const QString &folder);
