#pragma once

#include "code_files.h"

struct PdfImportOptions {
    bool examine = false;              ///< marks codes whose check parts are wrong
    bool csvWithoutCheckParts = false; ///< the text files get identifiers only
};

/// Reads the codes of PDF files, one file after the other, and writes those of each to a text file
/// beside it as well: "codes.pdf.csv".
CodeImport importPdfFiles(const QStringList &fileNames, const PdfImportOptions &options = {},
                          const CodeProgress &progress = {});
