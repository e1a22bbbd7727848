#pragma once

#include "data_matrix.h"

#include <QString>

/// Writes a text report with the code's pictures above it on A4 pages. False when the file can't be
/// written.
bool writeInformationPdf(const QString &fileName, const QString &text, const DataMatrix &symbol,
                         const QString &ean);
