/*
 * Checks taxpayer numbers, GS1 check digits and the plain digit test against fixed examples. Qt
 * Test runs each slot ending in _data first and then the slot of the same name once per row.
 */
#include "check_digits.h"
#include "test_registry.h"

class TestCheckDigits : public QObject
{
    Q_OBJECT

private slots:
    void taxpayerNumbers_data()
    {
        QTest::addColumn<QString>("inn");
        QTest::addColumn<bool>("right");
        QTest::newRow("company") << "7731376812" << true;
        QTest::newRow("company, last digit wrong") << "7731376813" << false;
        QTest::newRow("person") << "500100732259" << true;
        QTest::newRow("person, last digit wrong") << "500100732258" << false;
        QTest::newRow("person, last but one wrong") << "500100732249" << false;
        QTest::newRow("11 digits") << "77313768120" << false;
        QTest::newRow("a letter") << "773137681O" << false;
        // The company number of the first row in Arabic-Indic digits, which a test by Unicode
        // category alone would let through.
        QTest::newRow("foreign digits") << "٧٧٣١٣٧٦٨١٢" << false;
        QTest::newRow("empty") << "" << false;
    }
    void taxpayerNumbers()
    {
        QFETCH(QString, inn);
        QTEST(CheckINN(inn), "right");
    }

    void gs1_data()
    {
        QTest::addColumn<QString>("digits");
        QTest::addColumn<QChar>("check");
        QTest::newRow("EAN-13") << "400638133393" << QChar('1');
        // A leading zero changes nothing, because the weights 3 and 1 alternate from the right:
        // both sums are 89, and 1 makes 90.
        QTest::newRow("GTIN-14") << "0400638133393" << QChar('1');
        QTest::newRow("SSCC") << "010614141234567890" << QChar('8');
        // A sum that is already a multiple of ten must give 0, not 10.
        QTest::newRow("zeros") << "000000000000000000" << QChar('0');
    }
    void gs1()
    {
        QFETCH(QString, digits);
        QTEST(CheckDigitGS1(digits), "check");
    }

    void digits()
    {
        QVERIFY(IsDigits(u""));
        QVERIFY(IsDigits(u"0123456789"));
        QVERIFY(!IsDigits(u" 1"));
        QVERIFY(!IsDigits(u"1\u0661"));
    }
};

REGISTER_TEST(TestCheckDigits)
#include "test_check_digits.moc"
