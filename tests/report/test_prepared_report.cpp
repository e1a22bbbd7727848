#include "barcode.h"
#include "file_faults.h"
#include "prepared_report.h"
#include "report_output.h"
#include "report_template.h"
#include "sample_report.h"
#include "sample_templates.h"
#include "scripted_dialogs.h"
#include "symbol_search.h"
#include "test_registry.h"

#include <poppler-qt6.h>

#include <QPainter>
#include <QPrinter>
#include <QTemporaryDir>

#include <cmath>

class TestPreparedReport : public QObject
{
    Q_OBJECT

private slots:
    void placesRecords_data();
    void placesRecords();
    void asksOnceInTheOrderOfRecords();
    void drawsLabels();
    void hidesObjects();
    void savesPdf();
    void leavesTheOldFileWhenStopped();
    void aFaultOfTheDiskSpoilsNoPdf();
    void printsPages();
    void aFullDiskIsToldAfterPrintingIntoAFile();
};

namespace
{
constexpr double dots = 12; // a millimetre

QImage drawnPage(const PreparedReport &report, int page = 0)
{
    QImage image((report.pageSize(page) * dots).toSize(), QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.scale(dots, dots);
    report.paint(painter, page);
    return image;
}

QImage part(const QImage &image, const QRectF &place)
{
    return image.copy(QRectF(place.topLeft() * dots, place.size() * dots).toRect());
}

QString symbolOf(const QImage &label)
{
    return readSymbol(part(label, {0, 0, 25, 25}).convertToFormat(QImage::Format_Grayscale8));
}

QStringList symbolsOfPdf(const QString &fileName)
{
    QStringList symbols;
    const auto document = Poppler::Document::load(fileName);
    for (int page = 0; document && page < document->numPages(); ++page)
        symbols << symbolOf(document->page(page)->renderToImage(dots * 25.4, dots * 25.4));
    return symbols;
}

bool isBlank(const QImage &image)
{
    QImage blank(image.size(), image.format());
    blank.fill(Qt::white);
    return image == blank;
}

ReportBand band(double height, bool repeats = true)
{
    ReportBand band;
    band.height = height;
    band.repeats = repeats;
    return band;
}

ReportPage page(const QSizeF &paper, const QList<ReportBand> &bands)
{
    ReportPage page;
    page.paper = paper;
    page.bands = bands;
    return page;
}
} // namespace

void TestPreparedReport::placesRecords_data()
{
    QTest::addColumn<ReportPage>("layout");
    QTest::addColumn<int>("records");
    QTest::addColumn<QList<int>>("onPages");

    QTest::newRow("labels") << page({58, 40}, {band(40)}) << 3 << QList<int>{1, 1, 1};
    QTest::newRow("band higher than its page")
        << page({43, 25}, {band(30)}) << 2 << QList<int>{1, 1};
    QTest::newRow("no records") << page({43, 25}, {band(30)}) << 0 << QList<int>{};

    ReportPage sheet = page({210, 297}, {band(30)});
    sheet.left = sheet.right = 5;
    sheet.top = 10;
    sheet.bands.first().columns = 4;
    sheet.bands.first().columnWidth = 50;
    QTest::newRow("sheet of 36") << sheet << 37 << QList<int>{36, 1};

    ReportPage columns = page({100, 100}, {band(30)});
    columns.columns = 2;
    columns.columnPositions = {0, 60};
    QTest::newRow("columns of the page") << columns << 7 << QList<int>{6, 1};

    ReportPage list =
        page({100, 100}, {band(10, false), band(20), band(15, false), band(5, false)});
    list.bands[0].where = ReportBand::Where::FirstPageTop;
    list.bands[2].where = ReportBand::Where::PageBottom;
    list.bands[3].where = ReportBand::Where::End;
    QTest::newRow("with other bands") << list << 7 << QList<int>{3, 4};

    ReportPage fixed = page({58, 40}, {band(20)});
    fixed.bands.first().fixedCount = 3;
    QTest::newRow("always three of the first") << fixed << 7 << QList<int>{1, 1};

    QTest::newRow("nothing repeats") << page({58, 40}, {band(40, false)}) << 7 << QList<int>{1};
}

void TestPreparedReport::placesRecords()
{
    QFETCH(ReportPage, layout);
    QFETCH(int, records);
    SampleSource source(records);
    const PreparedReport report({{layout}, {}}, source);
    QList<int> onPages;
    for (int number = 0; number < report.pageCount(); ++number)
        onPages << int(report.records(number).size());
    QTEST(onPages, "onPages");
}

void TestPreparedReport::asksOnceInTheOrderOfRecords()
{
    SampleSource source(2);
    const PreparedReport report(*readTemplate(labelTemplate()), source);
    const QStringList once = {"GTIN", "KM", "Picture1", "Picture2", "BarCode1"};
    QStringList expected;
    for (const QString &record : QStringList{"0 ", "1 "}) {
        for (const QString &name : once)
            expected << record + name;
    }
    QCOMPARE(source.asked, expected);
    drawnPage(report, 1);
    drawnPage(report, 0);
    QCOMPARE(source.asked, expected);
}

void TestPreparedReport::drawsLabels()
{
    SampleSource source(2);
    const PreparedReport report(*readTemplate(labelTemplate()), source);
    QCOMPARE(report.records(1).value(0).code, "code 1");
    const QImage label = drawnPage(report, 1);
    QCOMPARE(symbolOf(label), "symbol 1");

    const QRectF logo(30, 2, 25, 6); // as large as fits, from the corner
    QCOMPARE(label.pixelColor((logo.topLeft() * dots + QPointF(20, 20)).toPoint()),
             QColor(Qt::red));
    QVERIFY(isBlank(part(label, {43, 2, 12, 6})));

    // The bars, from left to right, are those of the number.
    QList<double> widths;
    for (int x = int(23 * dots); x < int(50 * dots); ++x) {
        const bool isDark = label.pixelColor(x, int(31 * dots)).lightness() < 128;
        if (isDark != (widths.size() % 2 == 1))
            widths << 0;
        if (!widths.isEmpty())
            ++widths.last();
    }
    widths.removeLast();
    const QList<double> modules = encodeBarcode("bcCodeEAN13", "4601234567893").widths;
    QCOMPARE(widths.size(), modules.size());
    for (qsizetype i = 0; i < widths.size(); ++i)
        QCOMPARE(std::round(widths.at(i) / (25.4 / 96 * dots)), modules.at(i));

    // Turned by 270 degrees a text runs downwards, its first line at the right.
    QVERIFY(isBlank(part(label, {50, 10, 3, 29})));
    QVERIFY(!isBlank(part(label, {53.2, 15, 3.5, 20})));
}

void TestPreparedReport::hidesObjects()
{
    ReportTemplate layout = *readTemplate(labelTemplate());
    SampleSource source(1);
    source.hidden = QStringList("Picture2");
    for (ReportObject &object : layout.pages.first().bands.first().objects) {
        if (object.name == "Memo3")
            object.printable = false;
        if (object.name == "Picture1")
            object.visible = false; // a placeholder; the symbol shows
    }
    const QImage label = drawnPage(PreparedReport(layout, source));
    QVERIFY(isBlank(part(label, {26, 0, 23, 27})));
    QVERIFY(!isBlank(part(label, {0, 0, 25, 25})));
}

void TestPreparedReport::savesPdf()
{
    SampleSource source(5);
    const PreparedReport report(*readTemplate(labelTemplate()), source);
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("Этикетки.pdf");
    QCOMPARE(saveReportPdf(report, fileName, {"Этикетки", "2,4-9"}), QString());
    QCOMPARE(symbolsOfPdf(fileName), QStringList({"symbol 1", "symbol 3", "symbol 4"}));

    QVERIFY(!saveReportPdf(report, fileName, {"", "6"}).isEmpty());
    QVERIFY(!saveReportPdf(report, folder.filePath("no/folder.pdf"), {}).isEmpty());
}

void TestPreparedReport::leavesTheOldFileWhenStopped()
{
    SampleSource source(5);
    const PreparedReport report(*readTemplate(labelTemplate()), source);
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("labels.pdf");
    QFile file(fileName);
    QVERIFY(file.open(QIODevice::WriteOnly) && file.write("old") == 3);
    file.close();
    QVERIFY(!saveReportPdf(report, fileName, {}, [](int page) { return page < 3; }).isEmpty());
    QCOMPARE(file.size(), 3);
}

void TestPreparedReport::aFaultOfTheDiskSpoilsNoPdf()
{
    SampleSource source(2);
    const PreparedReport report(*readTemplate(labelTemplate()), source);
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("labels.pdf");
    const auto save = [&] { return saveReportPdf(report, fileName, {}).isEmpty(); };
    QCOMPARE(FileFaults::whatGetsLost(fileName, save), "");
}

void TestPreparedReport::printsPages()
{
    ReportTemplate layout = *readTemplate(labelTemplate());
    SampleSource source(3);
    const PreparedReport report(layout, source);
    const QTemporaryDir folder;
    QPrinter printer(QPrinter::HighResolution);
    printer.setOutputFileName(folder.filePath("printed.pdf"));
    QStringList told;
    const auto printed = [&told](const PrintedReport &print) { told << print.pageRange; };
    QVERIFY(printOn(nullptr, printer, report, "2-3", printed));
    QCOMPARE(symbolsOfPdf(printer.outputFileName()), QStringList({"symbol 1", "symbol 2"}));
    QCOMPARE(told, QStringList("2-3"));

    const ScriptedDialogs dialogs({{"не найден", QMessageBox::Ok}});
    QVERIFY(!printReport(nullptr, report, "Нет такого", "", 1, printed));
    QCOMPARE(told.size(), 1);
}

void TestPreparedReport::aFullDiskIsToldAfterPrintingIntoAFile()
{
    SampleSource source(3);
    const PreparedReport report(*readTemplate(labelTemplate()), source);
    const QTemporaryDir folder;
    const auto print = [&] {
        QPrinter printer(QPrinter::HighResolution);
        printer.setOutputFileName(folder.filePath("printed.pdf"));
        return printOn(nullptr, printer, report, "", {});
    };
    FileFaults::begin(FileFaults::Kind::None, 0);
    QVERIFY(print());
    const int all = FileFaults::end();
    QVERIFY(all > 1);
    for (int operation = 1; operation <= all; ++operation) {
        const ScriptedDialogs dialogs({{"записан не полностью", QMessageBox::Ok}});
        FileFaults::begin(FileFaults::Kind::DiskFull, operation);
        const bool toldSuccess = print();
        FileFaults::end();
        QVERIFY2(!toldSuccess, qPrintable(QString::number(operation)));
    }
}

REGISTER_TEST(TestPreparedReport)
#include "test_prepared_report.moc"
