/*
 * Measures reading Data Matrix codes from PDF files that the program has written itself, one with
 * sheets and one with labels. readPdfCodes() is set against findSymbols(), which draws each page
 * with poppler and lets libdmtx search all of it.
 */
#include "bench_pdf.h"

#include "code_pdf.h"
#include "marking_code.h"
#include "measure.h"
#include "pdf_codes.h"

#include <QImage>

#include <dmtx.h>
#include <poppler-qt6.h>

namespace
{
QStringList makeCodes(int count)
{
    QStringList codes;
    for (int i = 0; i < count; ++i) {
        // Zero-padded numbers keep all codes equally long and distinct: 7 ends in 0000000000007.
        codes << FNC1 + "010460123456789021" + QString::number(i).rightJustified(13, u'0') + GS +
                     "91EE06" + GS + "92dGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGU=";
    }
    return codes;
}

/// Draws the pages and searches them whole, one after the other.
int findSymbols(const QString &fileName, double dpi)
{
    const std::unique_ptr<Poppler::Document> document = Poppler::Document::load(fileName);
    int found = 0;
    for (int number = 0; number < document->numPages(); ++number) {
        QImage page = document->page(number)->renderToImage(dpi, dpi).convertToFormat(
            QImage::Format_Grayscale8);
        // libdmtx works on the pixels of the page without copying them, so the QImage must live
        // until the search is over.
        DmtxImage *image = dmtxImageCreate(page.bits(), page.width(), page.height(), DmtxPack8bppK);
        // QImage fills rows up to a multiple of four bytes. A page 1655 pixels wide has rows of
        // 1656, and without the one byte of padding each row would be read shifted further.
        dmtxImageSetProp(image, DmtxPropRowPadBytes, int(page.bytesPerLine()) - page.width());
        DmtxDecode *decoder = dmtxDecodeCreate(image, 1);
        // With no timeout the search goes on until no region is left. A region may turn out not to
        // be a symbol, so only decoded ones count.
        while (DmtxRegion *region = dmtxRegionFindNext(decoder, nullptr)) {
            if (DmtxMessage *message = dmtxDecodeMatrixRegion(decoder, region, DmtxUndefined)) {
                ++found;
                dmtxMessageDestroy(&message);
            }
            dmtxRegionDestroy(&region);
        }
        dmtxDecodeDestroy(&decoder);
        dmtxImageDestroy(&image);
    }
    return found;
}

bool reading(const QString &what, const QString &fileName, int count, double limit)
{
    constexpr double kDpi = 200; // the least at which the bare work finds all of them
    const auto read = [&] {
        return milliseconds([&] {
            // The program must find every code, or its time would mean nothing; the bare search
            // only has to find something.
            if (readPdfCodes(fileName).texts.size() != count)
                qFatal("Codes of the PDF file are missing");
        });
    };
    const auto search = [&] {
        return milliseconds([&] {
            if (findSymbols(fileName, kDpi) == 0)
                qFatal("The bare work finds nothing");
        });
    };
    return compare(what, limit, read, search);
}
} // namespace

int benchPdf(const QString &folder)
{
    constexpr int kCodes = 80;
    const QString sheets = folder + "/sheets.pdf";
    writeCodePdf(sheets, {makeCodes(kCodes), 5, 8});
    const QString labels = folder + "/labels.pdf";
    writeCodePdf(labels, {makeCodes(kCodes), 1, 1, 20, 58, 40});
    // On one core; with more of them it takes a fraction.
    return !reading("PDF of sheets / poppler and libdmtx alone", sheets, kCodes, 1.5) +
           !reading("PDF of labels / poppler and libdmtx alone", labels, kCodes, 1.5);
}
