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

    void aDocumentTellsHowItsPriceWasAgreed_data()
    {
        QTest::addColumn<int>("pieces");
        QTest::addColumn<qint64>("price");
        QTest::addColumn<PriceKind>("kind");
        QTest::addColumn<bool>("isCertain"); // else only the card tells
        QTest::newRow("with VAT") << 4 << qint64(450000) << PriceKind::WithVat << true;
        QTest::newRow("one piece") << 1 << qint64(100000) << PriceKind::WithVat << true;
        QTest::newRow("round without") << 1 << qint64(12200) << PriceKind::WithVat << false;
        QTest::newRow("without") << 3 << qint64(450000) << PriceKind::WithoutVat << true;
    }
    void aDocumentTellsHowItsPriceWasAgreed()
    {
        QFETCH(int, pieces);
        QFETCH(qint64, price);
        QFETCH(PriceKind, kind);
        QFETCH(bool, isCertain);
        UpdLine line;
        line.quantity = pieces * 1000;
        line.vatRate = "22%";
        setPrice(line, price, kind);
        const std::optional<qint64> agreed = std::exchange(line.priceWithVat, std::nullopt);
        QCOMPARE(agreedPriceWithVat(line, agreed), agreed);
        QCOMPARE(agreedPriceWithVat(line, 1), isCertain ? agreed : std::nullopt);

        ++*line.vat; // as other programs round it
        ++*line.sum;
        QCOMPARE(agreedPriceWithVat(line, 1), std::nullopt);
    }
};

REGISTER_TEST(TestUpdLines)
#include "test_upd_lines.moc"
