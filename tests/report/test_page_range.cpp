#include "page_range.h"
#include "test_registry.h"

#include <QTest>

class TestPageRange : public QObject
{
    Q_OBJECT

private slots:
    void namesNumbers_data()
    {
        QTest::addColumn<QString>("range");
        QTest::addColumn<QList<int>>("numbers");
        QTest::newRow("all") << "" << QList<int>{10, 11, 12, 13, 14};
        QTest::newRow("list and range") << "14, 11-12,10" << QList<int>{14, 11, 12, 10};
        QTest::newRow("long dash and semicolon") << "10–11; 13—14" << QList<int>{10, 11, 13, 14};
        QTest::newRow("beyond both ends") << "13-1000000000,1-10,17" << QList<int>{13, 14, 10};
        QTest::newRow("no numbers") << "12-11,0,a,-,11-12-13" << QList<int>{};
    }
    void namesNumbers()
    {
        QFETCH(QString, range);
        QFETCH(QList<int>, numbers);
        QCOMPARE(numbersOfRange(range, 10, 14), numbers);
    }

    /// Else the rest would be printed as if it were all.
    void unreadPartsAreNamed_data()
    {
        QTest::addColumn<QString>("range");
        QTest::addColumn<QString>("part");
        QTest::newRow("words") << "10-11, 12 до 13"
                               << "12 до 13";
        QTest::newRow("backwards") << "14-12,10"
                                   << "14-12";
        QTest::newRow("blanks between") << "10 11 12"
                                        << "10 11 12";
        QTest::newRow("comma at the end") << "10,11,"
                                          << "";
    }
    void unreadPartsAreNamed()
    {
        QFETCH(QString, range);
        QFETCH(QString, part);
        QCOMPARE(unreadPartOfRange(range), part);
        QCOMPARE(numbersOfRange(range, 10, 14).isEmpty(), !part.isEmpty());
    }
};

REGISTER_TEST(TestPageRange)

#include "test_page_range.moc"
