/*
 * Measures how fast labels become a PDF, how soon the first page can be seen and how much memory
 * the number of labels costs. The report classes get their data from Source, and drawPlainly()
 * puts the same symbols and texts on pages with zint and QPainter alone, as the yardstick. Memory
 * is measured in child processes: peakMemory() starts the program again, and writeLabels() writes
 * the PDF there and prints the peak.
 */
#include "bench_labels.h"

#include "marking_code.h"
#include "measure.h"
#include "prepared_report.h"
#include "report_output.h"
#include "report_source.h"
#include "report_template.h"

#include <QCoreApplication>
#include <QImage>
#include <QPainter>
#include <QPdfWriter>
#include <QProcess>

#include <zint.h>

#include <malloc.h>

#include <cstdio>

namespace
{
constexpr int labelCount = 6000;

struct Text {
    QRectF place;
    QString text;
};
// Places are in millimetres. A trailing space marks a text that the serial number is to follow:
// layout() adds a field there, drawPlainly() the serial itself.
const QList<Text> texts = {
    {{1, 25.5, 25, 3.8}, "(01) 04601234567890"},
    {{1, 29.1, 25, 3.8}, "(21) "},
    {{26, 11, 30, 22}, "Шина летняя 205/55 R16 91V"},
    {{32, 35, 24, 3.8}, "№ "},
};
const QRectF symbolPlace(2, 2, 22, 22);
constexpr double fontSize = 6;

// Six characters and seven digits make 13 in all for the records used here: record 5999 gives
// ab/DEF1005999.
QString serial(int record)
{
    return "ab/DEF" + QString::number(1000000 + record);
}

QString code(int record)
{
    return "010460123456789021" + serial(record) + GS + "91EE05" + GS +
           "92dGVzdGRhdGFmb3J0aGViZW5jaG1hcmtvZmxhYmVscw==";
}

// Answers from the record number alone and ignores the names it is asked for, so getting the data
// costs next to nothing beside the work measured.
class Source : public ReportSource
{
public:
    explicit Source(int count)
        : m_count(count)
    {
    }
    int count() const override { return m_count; }
    std::optional<QString> value(int record, const QString &) override { return serial(record); }
    std::optional<QString> symbol(int record, const QString &) override
    {
        return FNC1 + code(record);
    }
    std::optional<QString> barcode(int, const QString &) override { return {}; }
    bool isVisible(int, const QString &) override { return true; }
    // Without the two colons the name would mean this method itself, and the call would never end.
    QString code(int record) override { return ::code(record); }

private:
    int m_count;
};

ReportTemplate layout()
{
    ReportBand band;
    band.repeats = true;
    band.height = 40;
    ReportObject symbol;
    symbol.kind = ReportObject::Kind::Picture;
    symbol.name = "Picture1";
    symbol.place = symbolPlace;
    band.objects << symbol;
    for (const Text &text : texts) {
        ReportObject object;
        object.place = text.place;
        // "(21) " becomes "(21) [KM]", while "(01) 04601234567890" stays as it is.
        object.text = text.text.endsWith(u' ') ? text.text + "[KM]" : text.text;
        object.fontSize = fontSize;
        band.objects << object;
    }
    ReportPage page;
    page.bands << band;
    return {{page}, {}};
}

void writePdf(const QString &fileName, int count)
{
    Source source(count);
    // saveReportPdf() returns a text, and one that isn't empty is taken as failure.
    if (!saveReportPdf(PreparedReport(layout(), source), fileName, {}).isEmpty())
        qFatal("The labels can't be written");
}

/// The same symbols and texts, drawn as plainly as can be.
void drawPlainly(const QString &fileName)
{
    QPdfWriter writer(fileName);
    writer.setPageSize(QPageSize(QSizeF(58, 40), QPageSize::Millimeter));
    writer.setPageMargins({});
    QPainter painter(&writer);
    // Dots per millimetre: a resolution of 1200 dots per inch gives about 47.2.
    const double mm = writer.resolution() / 25.4;
    QFont font("Liberation Sans");
    font.setPointSizeF(fontSize);
    painter.setFont(font);
    for (int record = 0; record < labelCount; ++record) {
        // The writer begins with a page already open; a new one before the first record would
        // leave it blank.
        if (record > 0)
            writer.newPage();
        zint_symbol *symbol = ZBarcode_Create();
        symbol->symbology = BARCODE_DATAMATRIX;
        symbol->input_mode = GS1_MODE | GS1NOCHECK_MODE;
        symbol->option_3 = DM_SQUARE;
        // zint wants the identifiers in square brackets. After the first three steps the end reads
        // [91]EE05[92]dGV... with no GS left. The first 18 characters are still untouched then, so
        // they can be replaced by position.
        const QByteArray text = QString(code(record))
                                    .replace(GS + QString("9"), "[9")
                                    .replace("[91", "[91]")
                                    .replace("[92", "[92]")
                                    .replace(0, 18, "[01]04601234567890[21]")
                                    .toLatin1();
        // Results below ZINT_ERROR are mere warnings, with which the symbol is still made.
        if (ZBarcode_Encode(symbol, reinterpret_cast<const unsigned char *>(text.constData()),
                            int(text.size())) >= ZINT_ERROR)
            qFatal("%s", symbol->errtxt);
        const double module = symbolPlace.width() * mm / symbol->width;
        QList<QRectF> dark;
        for (int y = 0; y < symbol->rows; ++y) {
            for (int x = 0; x < symbol->width; ++x) {
                const int begin = x;
                // Modules are packed eight to a byte, lowest bit first: x = 10 is bit 2 of byte 1.
                // Neighbouring dark modules become one rectangle, so 3, 4 and 5 give one of width
                // 3. The bound is tested first, so nothing is read beyond the row. The outer loop
                // then skips the light module that ended the run.
                while (x < symbol->width && (symbol->encoded_data[y][x / 8] >> (x % 8)) & 1)
                    ++x;
                if (x > begin)
                    dark << QRectF(begin * module, y * module, (x - begin) * module, module);
            }
        }
        ZBarcode_Delete(symbol);
        painter.setPen(Qt::NoPen);
        painter.setBrush(Qt::black);
        painter.drawRects(dark);
        painter.setPen(Qt::black);
        for (const Text &line : texts)
            painter.drawText(QRectF(line.place.topLeft() * mm, line.place.size() * mm),
                             Qt::TextWordWrap,
                             line.text.endsWith(u' ') ? line.text + serial(record) : line.text);
    }
}

double firstPage()
{
    // Preparing the report for all labels is inside the clock, as a user would wait for it too.
    // Ten pixels to a millimetre make 580 by 400 of a label of 58 by 40 mm.
    return milliseconds([] {
        Source source(labelCount);
        const PreparedReport report(layout(), source);
        QImage image(580, 400, QImage::Format_RGB32);
        QPainter painter(&image);
        painter.scale(10, 10);
        report.paint(painter, 0);
    });
}

// A process's peak never falls, so each count needs a process of its own. Output that isn't a
// number gives 0.
double peakMemory(const QString &fileName, int count)
{
    QProcess process;
    process.start(QCoreApplication::applicationFilePath(),
                  {"--labels", fileName, QString::number(count)});
    process.waitForFinished(120000);
    return process.readAllStandardOutput().toDouble();
}
} // namespace

int benchLabels(const QString &folder)
{
    // Qt's PDF writer takes and returns some 300 kB for each page. Whether the heap hands them back
    // to the system every time is chance, and would count for more than the drawing.
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
    // Blocks under 16 MB now come from the heap instead of mappings of their own, which would go
    // back to the system at every free. Both settings hold for the whole process from here on.
    mallopt(M_MMAP_THRESHOLD, 16 << 20);

    const QString fileName = folder + "/labels.pdf";
    const auto write = [&] { return milliseconds([&] { writePdf(fileName, labelCount); }); };
    const bool isQuick = compare("PDF of 6000 labels / bare encoding and drawing", 1.5, write,
                                 [&] { return milliseconds([&] { drawPlainly(fileName); }); });
    // The limit is a fraction here: the first page may take a tenth of the time for the whole PDF.
    const bool startsSoon =
        compare("First page of 6000 labels / all of them", 0.1, firstPage, write);

    // A tenth of the labels should need nearly as much: pages are written as they are drawn.
    const bool isLean = holds("Peak memory: 6000 labels more than 600", "20 MB", [&]() -> Measured {
        const double few = peakMemory(fileName, labelCount / 10);
        const double all = peakMemory(fileName, labelCount);
        return {QString::number(all - few) + " MB (" + QString::number(all) + " MB)",
                few > 0 && all - few <= 20};
    });
    return !isQuick + !startsSoon + !isLean;
}

int writeLabels(const QString &fileName, int count)
{
    writePdf(fileName, count);
    // Only the bare number is printed, because the parent converts the whole output.
    std::printf("%.0f", peakMegabytes());
    return 0;
}
