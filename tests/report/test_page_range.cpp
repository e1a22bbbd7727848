#include "page_range.h"
#include "test_registry.h"

#include <QTest>

class TestPageRange : public QObject
{
    Q_OBJECT

private slots:
    void namesPages_data()
    {
        QTest::addColumn<QString>("range");
        QTest::addColumn<QList<int>>("pages");
        QTest::newRow("all") << "" << QList<int>{1, 2, 3, 4, 5};
        QTest::newRow("list and range") << "5, 2-3,1" << QList<int>{5, 2, 3, 1};
        QTest::newRow("beyond the end") << "4-1000000000,7" << QList<int>{4, 5};
        QTest::newRow("no pages") << "3-2,0,a,-,1-2-3" << QList<int>{};
    }
    void namesPages()
    {
        QFETCH(QString, range);
        QFETCH(QList<int>, pages);
        QCOMPARE(pagesOfRange(range, 5), pages);
    }
};

REGISTER_TEST(TestPageRange)

#include "test_page_range.moc"
