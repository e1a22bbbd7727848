/*
 * Encodes texts as Data Matrix symbols, draws them into an image and has ZXing read them back,
 * comparing both the bytes and the symbology that the reader reports. Texts that can't be encoded
 * have to give an empty symbol instead.
 */
#include "data_matrix.h"
#include "marking_code.h"
#include "sample_codes.h"
#include "test_registry.h"

// Has to stand before the ZXing header, since a macro defined after the include has no effect on
// it.
#define ZX_USE_UTF8 1
#include <ZXing/ReadBarcode.h>

#include <QImage>
#include <QPainter>

class TestDataMatrix : public QObject
{
    Q_OBJECT

private slots:
    void isReadByScanners_data();
    void isReadByScanners();
    void refusesCodesThatNoScannerReads();
};

void TestDataMatrix::isReadByScanners_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("content");
    QTest::addColumn<QString>("symbology"); // "]d2": GS1, "]d1": plain

    const QString gs1 = "]d2";
    const QString marker(FNC1);
    QTest::newRow("whole code") << marker + kCode << kCode << gs1;
    QTest::newRow("identifier only") << marker + kIdentifier << kIdentifier << gs1;
    // The literal is split after \x1D because a hex escape takes in every hex digit that follows,
    // and 93Ab1 consists of nothing else.
    QTest::newRow("short serial, key 93") << marker + "010460000000001521a2C4e6\x1D"
                                                      "93Ab1/"
                                          << "010460000000001521a2C4e6\x1D"
                                             "93Ab1/"
                                          << gs1;
    // The text lacks the GS1 key 00 that the content begins with, so the encoder has to add it.
    QTest::newRow("SSCC") << marker + "146000000000000012"
                          << "00146000000000000012" << gs1;
    QTest::newRow("SSCC of a list") << "00146000000000000012"
                                    << "00146000000000000012"
                                    << "]d1";
    QTest::newRow("web address") << marker + "https://example.org/?a=[1]"
                                 << "https://example.org/?a=[1]"
                                 << "]d1";
    QTest::newRow("EAN") << marker + "4600000000015"
                         << "4600000000015"
                         << "]d1";
}

void TestDataMatrix::isReadByScanners()
{
    QFETCH(QString, text);
    const DataMatrix symbol = encodeDataMatrix(text);
    QImage image(300, 200, QImage::Format_Grayscale8);
    // On a gray ground, any white around or inside the symbol must come from drawDataMatrix
    // itself.
    image.fill(Qt::gray);
    QPainter painter(&image);
    drawDataMatrix(painter, QRectF(10, 10, 280, 180), symbol, 1);
    // Painting has to be finished before the pixels are read. The view below only points into the
    // image, which must outlive it.
    painter.end();

    const ZXing::ImageView view(image.constBits(), image.width(), image.height(),
                                ZXing::ImageFormat::Lum, int(image.bytesPerLine()));
    const ZXing::Result read = ZXing::ReadBarcode(view);
    QVERIFY(read.isValid());
    // Latin-1 maps each byte to one character, so separators are compared exactly as encoded.
    const ZXing::ByteArray &bytes = read.bytes();
    QTEST(
        QString::fromLatin1(reinterpret_cast<const char *>(bytes.data()), qsizetype(bytes.size())),
        "content");
    QTEST(QString::fromStdString(read.symbologyIdentifier()), "symbology");
}

void TestDataMatrix::refusesCodesThatNoScannerReads()
{
    QVERIFY(encodeDataMatrix("").isEmpty());
    QVERIFY(encodeDataMatrix(QString(FNC1)).isEmpty());
    // Far more than the 2335 alphanumeric characters that the largest Data Matrix can hold.
    QVERIFY(encodeDataMatrix(QString(5000, u'x')).isEmpty());
    // The Cyrillic А looks like the Latin letter but lies outside Latin-1. The replacement works
    // on a copy, so kCode stays intact.
    const QString cyrillic = QString(kCode).replace(18, 1, "А");
    QVERIFY(encodeDataMatrix(FNC1 + cyrillic).isEmpty());
}

REGISTER_TEST(TestDataMatrix)
#include "test_data_matrix.moc"
