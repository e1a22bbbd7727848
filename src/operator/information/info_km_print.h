#pragma once

#include "data_matrix.h"

#include <QString>

class QPagedPaintDevice;

/// Draws a text report with the code's pictures above it, on as many pages as it takes.
void printInformation(QPagedPaintDevice &pages, const QString &text, const DataMatrix &symbol,
                      const QString &ean);
