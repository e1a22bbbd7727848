#include "barcode.h"
#include "test_registry.h"

#define ZX_USE_UTF8 1
#include <ZXing/ReadBarcode.h>

#include <QBuffer>
#include <QImage>
#include <QPainter>
#include <QPdfWriter>

#include <poppler-qt6.h>

#include <functional>
#include <memory>

class TestBarcode : public QObject
{
    Q_OBJECT

private slots:
    void isReadByScanners_data();
    void isReadByScanners();
    void symbolIsReadByScanners_data();
    void symbolIsReadByScanners();
    void makesEvenBarsOnLabelPrinters();
    void isReadWhenADocumentWasPrinted_data();
    void isReadWhenADocumentWasPrinted();
    void refusesWhatNoBarcodeHolds_data();
    void refusesWhatNoBarcodeHolds();
};

namespace
{
constexpr double printerDots = 203 / 25.4; // of a label printer, a millimetre

QString readBy(const QImage &image)
{
    const ZXing::ImageView view(image.constBits(), image.width(), image.height(),
                                ZXing::ImageFormat::Lum, int(image.bytesPerLine()));
    const ZXing::Result read = ZXing::ReadBarcode(view);
    return QString::fromStdString(std::string(ZXing::ToString(read.format())) + " " + read.text());
}

/// What a scanner makes of a drawing in millimetres.
QString scanned(const std::function<void(QPainter &painter)> &draw)
{
    QImage image(int(100 * printerDots), int(40 * printerDots), QImage::Format_Grayscale8);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.scale(printerDots, printerDots);
    draw(painter);
    painter.end();
    return readBy(image);
}
} // namespace

void TestBarcode::isReadByScanners_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("read");
    QTest::newRow("bcCodeEAN13") << "4601234567893"
                                 << "EAN-13 4601234567893";
    QTest::newRow("bcCodeEAN13 with a wrong check digit") << "4601234567890"
                                                          << "EAN-13 4601234567893";
    QTest::newRow("bcCodeEAN8") << "46012340"
                                << "EAN-8 46012340";
    QTest::newRow("bcCodeUPC_A") << "012345678905"
                                 << "UPC-A 012345678905";
    QTest::newRow("bcCode39") << "AB-1234"
                              << "Code39 AB-1234";
    QTest::newRow("bcCode128") << "Ab 12345"
                               << "Code128 Ab 12345";
    QTest::newRow("bcCode_2_5_interleaved") << "14601234567890"
                                            << "ITF 14601234567890";
    QTest::newRow("bcCodeEAN128") << "00146000000000000012"
                                  << "Code128 00146000000000000012";
    // Where an element of any length ends a scanner must be told, or the next one belongs to it.
    QTest::newRow("bcCodeEAN128 with separators") << "010460123456789321ab(1\x1D"
                                                     "91EE10"
                                                  << "Code128 010460123456789321ab(1\x1D"
                                                     "91EE10";
    QTest::newRow("bcCodeEAN128 with brackets") << "(01)04601234567893(10)A1(21)5b"
                                                << "Code128 010460123456789310A1\x1D"
                                                   "215b";
}

void TestBarcode::isReadByScanners()
{
    QFETCH(QString, text);
    const QString type = QString::fromLatin1(QTest::currentDataTag()).section(u' ', 0, 0);
    const Barcode barcode = encodeBarcode(type, text, 2.5);
    QVERIFY(!barcode.isEmpty());
    QTEST(scanned([&](QPainter &painter) {
              drawBarcode(painter, QRectF(10, 5, 70, 20), barcode, true);
          }),
          "read");
}

void TestBarcode::symbolIsReadByScanners_data()
{
    QTest::addColumn<QString>("read");
    QTest::newRow("bcCodeDataMatrix") << "DataMatrix Шина 1";
    QTest::newRow("bcCodeQR") << "QRCode Шина 1";
    QTest::newRow("bcCodeAztec") << "Aztec Шина 1";
    QTest::newRow("bcCodePDF417") << "PDF417 Шина 1";
}

void TestBarcode::symbolIsReadByScanners()
{
    const MatrixSymbol symbol =
        encodeSymbol(QString::fromLatin1(QTest::currentDataTag()), "Шина 1");
    QTEST(scanned([&](QPainter &painter) { drawSymbol(painter, QRectF(10, 5, 70, 25), symbol); }),
          "read");
}

// A module of 2.1 dots must not become now two dots and now three.
void TestBarcode::makesEvenBarsOnLabelPrinters()
{
    QImage image(int(60 * printerDots), 40, QImage::Format_Grayscale8);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.scale(printerDots, printerDots);
    const Barcode barcode = encodeBarcode("bcCodeEAN13", "4601234567893");
    drawBarcode(painter, QRectF(10.3, 0, 25.1, 10), barcode, false);
    painter.end();
    QList<double> widths;
    bool wasDark = false;
    for (int x = 0; x < image.width(); ++x) {
        const bool isDark = image.pixelColor(x, 20).lightness() < 128;
        if (isDark != wasDark)
            widths << 0;
        if (!widths.isEmpty())
            widths.last() += 0.5;
        wasDark = isDark;
    }
    widths.removeLast();
    QCOMPARE(widths, barcode.widths);
}

void TestBarcode::isReadWhenADocumentWasPrinted_data()
{
    QTest::addColumn<int>("dots"); // of the printer, to the inch
    QTest::addColumn<double>("left");
    QTest::addColumn<int>("rotation");
    QTest::newRow("label printer") << 203 << 10.0 << 0;
    QTest::newRow("between its dots") << 203 << 10.06 << 0;
    QTest::newRow("turned") << 203 << 10.0 << 90;
    QTest::newRow("finer label printer") << 300 << 10.0 << 0;
}

/// Printers know only black and white, and a shape blackens every dot that it touches.
void TestBarcode::isReadWhenADocumentWasPrinted()
{
    QFETCH(int, dots);
    QFETCH(double, left);
    QFETCH(int, rotation);
    QBuffer file;
    QVERIFY(file.open(QIODevice::ReadWrite));
    QPdfWriter writer(&file);
    writer.setPageLayout({QPageSize(QSizeF(60, 60), QPageSize::Millimeter), {}, {}});
    QPainter painter(&writer);
    painter.scale(writer.logicalDpiX() / 25.4, writer.logicalDpiY() / 25.4);
    painter.translate(30, 30);
    painter.rotate(rotation);
    painter.translate(-30, -30);
    drawBarcode(painter, QRectF(left, 20, 25.1, 12), encodeBarcode("bcCodeEAN13", "4601234567893"),
                true);
    painter.end();

    const std::unique_ptr<Poppler::Document> document =
        Poppler::Document::loadFromData(file.data());
    const QImage paper = document->page(0)->renderToImage(dots, dots);
    QCOMPARE(readBy(paper.convertToFormat(QImage::Format_Grayscale8)), "EAN-13 4601234567893");
}

void TestBarcode::refusesWhatNoBarcodeHolds_data()
{
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("text");
    QTest::newRow("empty") << "bcCodeEAN13"
                           << "";
    QTest::newRow("letters") << "bcCodeEAN13"
                             << "46012345X";
    QTest::newRow("too long") << "bcCodeEAN13"
                              << "04601234567893";
    QTest::newRow("Russian") << "bcCode39"
                             << "Шина";
    QTest::newRow("unknown type") << "bcCodeNone"
                                  << "123";
}

void TestBarcode::refusesWhatNoBarcodeHolds()
{
    QFETCH(QString, type);
    QFETCH(QString, text);
    QVERIFY(encodeBarcode(type, text).isEmpty());
}

REGISTER_TEST(TestBarcode)
#include "test_barcode.moc"
