/*
 * Checks that one price text yields two forms: a full price with a comma and two decimals, and the
 * same amount as kopeck digits without the comma. Each data row feeds its text to both functions,
 * so a row states the two results side by side. A text that can't be read as a price gives an
 * empty string in both.
 */
#include "price.h"

#include "test_registry.h"

class TestPrice : public QObject
{
    Q_OBJECT

private slots:
    void readsPrices_data()
    {
        QTest::addColumn<QString>("price");
        QTest::addColumn<QString>("full");
        QTest::addColumn<QString>("kopecks");
        QTest::newRow("whole") << "4500"
                               << "4500,00"
                               << "450000";
        QTest::newRow("one digit") << "7,5"
                                   << "7,50"
                                   << "750";
        QTest::newRow("point") << "250.40"
                               << "250,40"
                               << "25040";
        QTest::newRow("nothing") << "0,00"
                                 << "0,00"
                                 << "000";
        // The rouble zero is supplied and then stays among the kopeck digits: ",05" becomes "0,05"
        // and so "005", not "5".
        QTest::newRow("kopecks only") << ",05"
                                      << "0,05"
                                      << "005";
        // Surplus decimals are rounded, not cut: 99.98999999999999 gives 99,99, where cutting
        // after two places would give 99,98.
        QTest::newRow("binary rest") << "99.98999999999999"
                                     << "99,99"
                                     << "9999";
        QTest::newRow("blanks around") << " 12, "
                                       << "12,00"
                                       << "1200";
        // Blanks are dropped at the ends but not between digits, so a price with grouped thousands
        // is refused as a whole.
        QTest::newRow("blank inside") << "1 250,00"
                                      << ""
                                      << "";
        QTest::newRow("two separators") << "1,250.00"
                                        << ""
                                        << "";
        QTest::newRow("negative") << "-5"
                                  << ""
                                  << "";
        QTest::newRow("separator alone") << ","
                                         << ""
                                         << "";
        QTest::newRow("empty") << ""
                               << ""
                               << "";
    }
    void readsPrices()
    {
        QFETCH(QString, price);
        QTEST(fullPrice(price), "full");
        QTEST(priceInKopecks(price), "kopecks");
    }
};

REGISTER_TEST(TestPrice)
#include "test_price.moc"
