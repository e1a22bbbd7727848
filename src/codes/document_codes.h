#pragma once

#include "code_rows.h"

/// Codes in XML files: УПД invoices and documents of the marking system. The texts are those of
/// whole files.
void importXml(CodeImport &import, const std::vector<QString> &texts, const CodeProgress &progress);

/// Codes in the station's answers kept as files.
void importJson(CodeImport &import, const QStringList &fileNames, const CodeProgress &progress);
