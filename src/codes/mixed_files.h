#pragma once

#include "code_files.h"

/// Reads the codes of files that were named together, in their order. Their endings tell workbooks,
/// documents and answers of the station; of text files `kind` says who wrote them.
CodeImport readMixedFiles(const QStringList &fileNames, CodeFileKind kind, CodeForms forms,
                          const CodeProgress &progress = {});
