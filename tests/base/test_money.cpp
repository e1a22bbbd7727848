/*
 * Checks how typed amounts are brought to a full form with two decimals, and how VAT is computed
 * from whole kopecks. A rate is first turned into a percentage by vatPercent(), which the two VAT
 * functions then take; an unknown rate gives no percentage at all, so it can't pass for zero.
 */
#include "money.h"

#include "test_registry.h"

class TestMoney : public QObject
{
    Q_OBJECT

private slots:
    void readsWhatPeopleType_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("full");
        // An empty second argument means that the text is refused. The empty text gets a name of
        // its own for the report.
        const auto row = [](const char *typed, const QString &full) {
            QTest::newRow(*typed ? typed : "nothing") << QString::fromUtf8(typed) << full;
        };
        row("4500", "4500,00");
        row("12.5", "12,50");
        row(" 12, ", "12,00");
        row("007", "7,00");
        row(",05", "0,05");
        row("1 250,50", "1250,50");
        row("12\u00A0345\u202F678.9", "12345678,90");
        row("999999999999,99", "999999999999,99");
        // Halves are rounded up on the decimal digits, and 99,995 carries over into the roubles.
        row("1,005", "1,01");
        row("0,994", "0,99");
        row("99,995", "100,00");
        row("99.98999999999999", "99,99"); // a binary fraction out of a workbook
        row("12 50", {});
        // With two kinds of separators the amount is refused, not guessed.
        row("1,250.00", {});
        row("1.250,00", {});
        row("-5", {});
        row("1e5", {});
        row("1000000000000", {});
        row("12 руб", {});
        row(",", {});
        row("", {});
    }
    void readsWhatPeopleType()
    {
        QFETCH(QString, typed);
        QTEST(fullAmount(typed), "full");
    }

    void countsVat_data()
    {
        QTest::addColumn<QString>("rate");
        QTest::addColumn<qint64>("amount");
        QTest::addColumn<qint64>("onTop");
        QTest::addColumn<qint64>("within");
        // On top: 12200 * 22 / 100 = 2684. Within: 12200 * 22 / 122 = 2200.
        QTest::newRow("22%") << "22%" << qint64(12200) << qint64(2684) << qint64(2200);
        QTest::newRow("half a kopeck") << "5 %" << qint64(10) << qint64(1) << qint64(0);
        // -0.5 becomes -1, so a return mirrors the sale above.
        QTest::newRow("of a return") << "5%" << qint64(-10) << qint64(-1) << qint64(0);
        QTest::newRow("0%") << "0%" << qint64(12200) << qint64(0) << qint64(0);
        QTest::newRow("none") << "Без НДС" << qint64(12200) << qint64(0) << qint64(0);
        // The exact results are 19999999999999.8 and 16666666666666.5; both are rounded up.
        QTest::newRow("the largest")
            << "20%" << qint64(99999999999999) << qint64(20000000000000) << qint64(16666666666667);
    }
    void countsVat()
    {
        QFETCH(QString, rate);
        QFETCH(qint64, amount);
        const std::optional<int> percent = vatPercent(rate);
        QVERIFY(percent);
        QTEST(vatOnTop(amount, *percent), "onTop");
        QTEST(vatWithin(amount, *percent), "within");
    }

    void unknownRatesAreNoZero()
    {
        for (const char *rate : {"", "20/120", "НДС", "%", "120%"})
            QVERIFY2(!vatPercent(QString::fromUtf8(rate)), rate);
    }
};

REGISTER_TEST(TestMoney)
#include "test_money.moc"
