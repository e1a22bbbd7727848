#pragma once

#include <QStringList>

struct CodePdf {
    QStringList codes; ///< as encodeDataMatrix() takes them
    int columns = 4;
    int rows = 10;          ///< on each page
    double side = 20;       ///< of a symbol, in mm
    double pageWidth = 210; ///< in mm
    double pageHeight = 297;
};

/// Writes a PDF file with a symbol for each code and a line of text below it.
void writeCodePdf(const QString &fileName, const CodePdf &content);
