#pragma once

#include <QString>

/// Preparing labels and writing them as PDF; returns how many limits were broken.
int benchLabels(const QString &folder);

/// Writes a PDF of so many labels, and prints the peak memory in megabytes.
int writeLabels(const QString &fileName, int count);
