#pragma once

#include "code_table.h"

#include <QList>
#include <QString>

/// How the codes alone are saved, in the order of the save dialog's filters.
enum class CodeExportFormat { Csv = 1, Txt, Xlsx, EscapedCsv };

struct CodeExportFilter {
    CodeExportFormat format;
    QString description;
    QString mask;
};
const QList<CodeExportFilter> &codeExportFilters();

/// What became of a file, and how to tell the user. The file is complete, or it is not there (or
/// still the old one).
struct ExportOutcome {
    bool ok = false;
    QString message;
};

/// Every code of the table, one a line or cell; on request without its check part.
ExportOutcome exportCodes(const CodeTable &table, const QString &fileName, CodeExportFormat format,
                          bool withoutCheckParts);

/// The whole table with its titles as a workbook, which readCodeWorkbook() reads back. Columns get
/// their widths on the screen, in pixels; one of 0 or less is hidden.
ExportOutcome exportTable(const CodeTable &table, const QString &fileName,
                          const QList<int> &columnWidths);

/// The text with every double quote doubled.
QString DoubleQuotesCsv(QString text);
