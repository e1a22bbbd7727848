#pragma once

#include "dialogs.h"
#include "prepared_report.h"

#include <functional>

class QPrinter;
class QWidget;

/// What was sent to a printer.
struct PrintedReport {
    PreparedReport report;
    QString printer;
    QString pageRange; ///< as the user gave it, "1,3-5"; empty for all pages
    int copies = 1;
};

/// Told after each print that went out, from the preview as well.
using PrintListener = std::function<void(const PrintedReport &)>;

/// What the user can do when the printer is not there, or when there is none at all.
QString missingPrinter(const QString &name);

/// Prints without a dialog. False, after a message, when the printer does not take it.
bool printReport(QWidget *parent, const PreparedReport &report, const QString &printer,
                 const QString &pageRange, int copies, const PrintListener &printed);

/// The same on a printer whose name, copies and paper source have been set.
bool printOn(QWidget *parent, QPrinter &printer, const PreparedReport &report,
             const QString &pageRange, const PrintListener &printed);

struct PdfOptions {
    QString title = {};
    QString pageRange = {};
    std::function<void()> saved = {}; ///< told after each file that was written
    QString printer = {};             ///< offered first when the preview prints instead
};

/// Writes the file whole or not at all; an empty result is success, else the reason in Russian.
/// Progress may be watched, and stopped by answering false.
QString saveReportPdf(const PreparedReport &report, const QString &fileName,
                      const PdfOptions &options,
                      const std::function<bool(int done)> &progress = {});

/// The preview: zoom, pages, page setup, print with its dialog, PDF. Returns when it is closed.
void showReportPreview(QWidget *parent, const PreparedReport &report, const PdfOptions &pdf,
                       const PrintListener &printed);

/// Asks for a file, saves to it and opens it. The user can stop that, and is told of a failure.
void saveReportPdfAs(QWidget *parent, const PreparedReport &report, Dialogs::FileQuestion question,
                     const PdfOptions &options);
