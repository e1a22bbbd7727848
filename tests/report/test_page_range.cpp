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
        QTest::newRow("beyond both ends") << "13-1000000000,1-10,17" << QList<int>{13, 14, 10};
        QTest::newRow("no numbers") << "12-11,0,a,-,11-12-13" << QList<int>{};
    }
    void namesNumbers()
    {
        QFETCH(QString, range);
        QFETCH(QList<int>, numbers);
        QCOMPARE(numbersOfRange(range, 10, 14), numbers);
    }
};

REGISTER_TEST(TestPageRange)

#include "test_page_range.moc"
