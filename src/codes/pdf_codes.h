#pragma once

#include "code_files.h"

/// The Data Matrix symbols of a PDF file.
struct PdfCodes {
    /// Page by page, row by row, from left to right. The text of a GS1 symbol begins with GS, which
    /// stands for its FNC1, and has GS between its groups.
    QStringList texts;
    QList<int> emptyPages;  ///< numbers of the pages, from 1, on which no symbol was found
    QList<int> unreadPages; ///< those that seem to have more symbols than could be read

    QString error;          ///< why the file can't be read
    bool cancelled = false; ///< the progress callback said so; then there are no texts
};

/// Reads the pages side by side. The callback is told about pages.
PdfCodes readPdfCodes(const QString &fileName, const CodeProgress &progress = {});
