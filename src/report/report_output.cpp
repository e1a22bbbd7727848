/*
 * Puts the pages of a prepared report on a printer or into a PDF file; both ways end in
 * drawPages(), one loop over a paged paint device. The report turns the page range into page
 * indexes before anything is drawn, and an empty list ends the work early. Printing sets up the
 * device, draws, passes the outcome to the listener if the printer took the job, and then tells
 * the user. Saving commits the file after the last page, so a stop or a failure on the way leaves
 * no half-written PDF in its place.
 */
#include "report_output.h"

#include "busy.h"
#include "print_outcome.h"
#include "whole_file.h"

#include <QDesktopServices>
#include <QPageLayout>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QSaveFile>
#include <QUrl>

#include <algorithm>

namespace
{
const QString creator = "Gondavel";
constexpr int coarsestPrinter = 150; // dots to the inch
constexpr int unknownPrinter = 1200;

/// Author and subject, for which the writer has no field of its own.
QByteArray documentProperties(const QString &title)
{
    // The text is escaped because a title with an ampersand or an angle bracket would make the XML
    // malformed. Alt holds one text per language, Seq an ordered list, which is the form Dublin
    // Core creators take.
    const auto list = [](const QString &name, const QString &kind, const QString &text) {
        return "<dc:" + name + "><rdf:" + kind + "><rdf:li xml:lang=\"x-default\">" +
               text.toHtmlEscaped() + "</rdf:li></rdf:" + kind + "></dc:" + name + ">";
    };
    const QString text =
        "<?xpacket begin=\"\" id=\"W5M0MpCehiHzreSzNTczkc9d\"?>"
        "<x:xmpmeta xmlns:x=\"adobe:ns:meta/\">"
        "<rdf:RDF xmlns:rdf=\"http://www.w3.org/1999/02/22-rdf-syntax-ns#\">"
        "<rdf:Description rdf:about=\"\" xmlns:dc=\"http://purl.org/dc/elements/1.1/\">" +
        list("title", "Alt", title) + list("creator", "Seq", creator) +
        list("description", "Alt", "Gondavel Экспорт в PDF") +
        "</rdf:Description></rdf:RDF></x:xmpmeta><?xpacket end=\"r\"?>";
    return text.toUtf8();
}

/// Standard paper is told as such, or a printer would ask for paper of a special size.
QPageLayout layoutOf(const QSizeF &size)
{
    // Paper sizes are defined upright, so a wide size is turned before it is matched: 297 x 210 mm
    // becomes 210 x 297, is found to be A4 and is returned as A4 landscape. A wide size without a
    // standard match, such as a 58 x 40 mm label, stays a custom size in portrait with its own
    // width and height.
    const bool isWide = size.width() > size.height();
    const QPageSize upright(isWide ? size.transposed() : size, QPageSize::Millimeter);
    if (isWide && upright.id() != QPageSize::Custom)
        return {upright, QPageLayout::Landscape, {}};
    return {QPageSize(size, QPageSize::Millimeter, {}, QPageSize::ExactMatch),
            QPageLayout::Portrait,
            {}};
}

// Pages are indexes into the report. False stands for a device fault, for a stop by the progress
// function and for an empty list, as the painter is then never begun.
bool drawPages(QPagedPaintDevice &device, const PreparedReport &report, const QList<int> &pages,
               const std::function<bool(int done)> &progress)
{
    QPainter painter;
    int done = 0;
    for (const int page : pages) {
        device.setPageLayout(layoutOf(report.pageSize(page)));
        // begin() opens the first page and newPage() each later one. The layout has to be set
        // before either, since it takes effect on the page that starts next.
        if (painter.isActive() ? !device.newPage() : !painter.begin(&device))
            return false;
        // One painter serves all pages, so without save and restore the scales would multiply from
        // page to page. The scale makes the unit a millimetre: at 600 dots to the inch it is about
        // 23.6.
        painter.save();
        painter.scale(device.logicalDpiX() / 25.4, device.logicalDpiY() / 25.4);
        report.paint(painter, page);
        painter.restore();
        // Asked after the last page too, so a stop there still counts as one.
        if (progress && !progress(++done))
            return false;
    }
    return painter.isActive() && painter.end();
}
} // namespace

bool printOn(QWidget *parent, QPrinter &printer, const PreparedReport &report,
             const QString &pageRange, const PrintListener &printed)
{
    const QList<int> pages = report.pagesOfRange(pageRange);
    if (pages.isEmpty()) {
        showError(parent, "В отчёте нет страниц " + pageRange);
        return false;
    }
    // The printer's own dots, so that the bars are made of whole ones. Where the system does not
    // know them it tells of 72 to the inch, and the bars would shrink to such coarse steps.
    const QList<int> resolutions = printer.supportedResolutions();
    // A list of 203 and 300 gives 300; an empty list, or one with 72 alone, gives unknownPrinter.
    const int finest =
        resolutions.isEmpty() ? 0 : *std::max_element(resolutions.begin(), resolutions.end());
    printer.setResolution(finest >= coarsestPrinter ? finest : unknownPrinter);
    // The origin becomes the paper's corner instead of that of the printable area, or the
    // printer's margins would shift the whole report.
    printer.setFullPage(true);
    printer.setCreator(creator);
    printer.setDocName("Этикетки из Gondavel");
    PrintOutcome outcome;
    {
        // The block ends Busy before the listener and the message get their turn.
        Busy busy(parent);
        const bool isSent = drawPages(printer, report, pages, [&](int done) {
            busy.progress("Отправляю на печать", done, int(pages.size()));
            return true;
        });
        outcome = printOutcome(printer, isSent);
    }
    if (outcome.isTaken && printed)
        printed({report, printer.printerName(), pageRange, printer.copyCount()});
    tellOutcome(parent, outcome);
    return outcome.isTaken;
}

QString missingPrinter(const QString &name)
{
    if (QPrinterInfo::availablePrinterNames().isEmpty())
        return "Принтер не найден: на этом компьютере нет ни одного.\r\nПодключите принтер и "
               "установите его в настройках системы или сохраните этикетки в PDF.";
    return "Принтер \"" + name +
           "\" не найден.\r\nПроверьте, что он включён, или выберите в списке другой.";
}

bool printReport(QWidget *parent, const PreparedReport &report, const QString &printer,
                 const QString &pageRange, int copies, const PrintListener &printed)
{
    const QPrinterInfo info = QPrinterInfo::printerInfo(printer);
    // The name may belong to a printer that has since been removed, which gives a null info.
    if (info.isNull()) {
        showError(parent, missingPrinter(printer));
        return false;
    }
    // The lambda is called on the spot, so that its Busy ends with the construction and does not
    // overlap the one in printOn().
    const auto device = [&] {
        const Busy busy(parent); // a printer in the network is asked what it can do
        return std::make_unique<QPrinter>(info, QPrinter::HighResolution);
    }();
    device->setCopyCount(copies);
    return printOn(parent, *device, report, pageRange, printed);
}

QString saveReportPdf(const PreparedReport &report, const QString &fileName,
                      const PdfOptions &options, const std::function<bool(int done)> &progress)
{
    const QList<int> pages = report.pagesOfRange(options.pageRange);
    if (pages.isEmpty())
        return "В отчёте нет страниц " + options.pageRange;
    // Writes to a temporary file that replaces the named one on commit; on the returns before
    // that, an existing file keeps its content.
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        return "Не удалось создать файл " + fileName;
    // drawPages() answers false for a stop and for a fault alike, so the stop is noted apart.
    bool isStopped = false;
    QPdfWriter writer(&file);
    writer.setCreator(creator);
    writer.setTitle(options.title);
    writer.setDocumentXmpMetadata(documentProperties(options.title));
    const bool isDrawn = drawPages(writer, report, pages, [&](int done) {
        isStopped = progress && !progress(done);
        return !isStopped;
    });
    // Has to be asked before isDrawn, which is false after a stop as well and would report a write
    // error.
    if (isStopped)
        return "Сохранение прервано";
    // drawPages() has ended the painter by now, which completes the PDF, so the file can be
    // committed.
    if (!isDrawn || !commitWhole(file))
        return "Не удалось записать файл " + fileName;
    if (options.saved)
        options.saved();
    return {};
}

void saveReportPdfAs(QWidget *parent, const PreparedReport &report, Dialogs::FileQuestion question,
                     const PdfOptions &options)
{
    question.filters = {"Файлы PDF (*.pdf)"};
    question.suffix = "pdf";
    // A cancelled dialog yields no names, and value(0) then gives an empty string.
    const QString fileName = Dialogs::instance().saveFile(parent, question).names.value(0);
    if (fileName.isEmpty())
        return;
    QString fault;
    bool isStopped = false;
    {
        Busy busy(parent);
        busy.allowStop("ПРЕРВАТЬ");
        // Counted from the same range that saveReportPdf() uses, so the progress ends at the
        // total.
        const int total = int(report.pagesOfRange(options.pageRange).size());
        fault = saveReportPdf(report, fileName, options, [&](int done) {
            busy.progress("Сохранение в PDF", done, total);
            isStopped = busy.stopRequested();
            return !isStopped;
        });
    }
    // After a stop nothing is shown, since the user asked for it.
    if (fault.isEmpty())
        QDesktopServices::openUrl(QUrl::fromLocalFile(fileName));
    else if (!isStopped)
        showError(parent, fault);
}
