#include "test_registry.h"
#include "upd_lines.h"

#include <QTest>

class TestUpdLines : public QObject
{
    Q_OBJECT

private slots:
    void vatIsAddedOrTakenOut()
    {
        UpdLine line;
        line.quantity = 3000;
        line.price = 10000;
        line.vatRate = "22%";
        computeLine(line);
        QCOMPARE(line.cost.value(), 30000);
        QCOMPARE(line.vat.value(), 6600);
        QCOMPARE(line.sum.value(), 36600);

        line.priceWithVat = 10000;
        // A second time must not take VAT out again.
        for (int i = 0; i < 2; ++i)
            computeLine(line);
        QCOMPARE(line.sum.value(), 30000);
        QCOMPARE(line.vat.value(), 5410);
        QCOMPARE(line.cost.value(), 24590);
        QCOMPARE(line.price.value(), 8197);
    }
};

REGISTER_TEST(TestUpdLines)
#include "test_upd_lines.moc"
