/*
 * Tests how the next invoice number is formed, how it is stored in the settings for an INN, and
 * how a number is claimed and given up. The stored value is the next free number, so tests read it
 * back to see what a call did. Those that depend on the year set the clock themselves and clear it
 * at their end.
 */
#include "invoice_number.h"

#include "dates.h"
#include "test_registry.h"
#include "test_state.h"

class TestInvoiceNumber : public QObject
{
    Q_OBJECT

private slots:
    void nextInvoiceNumber_data()
    {
        QTest::addColumn<QString>("number");
        QTest::addColumn<QString>("next");
        // Only digits at the end are counted up, keeping leading zeros and growing when needed;
        // without them a 1 is appended. The number of twenty digits doesn't fit 64 bits, so the
        // counting can't go through an integer of that size.
        const QList<std::pair<QString, QString>> cases = {
            {"12", "13"},
            {"9", "10"},
            {"СФ-0009", "СФ-0010"},
            {"A99", "A100"},
            {"СФ", "СФ1"},
            {"", "1"},
            {"99999999999999999999", "100000000000000000000"},
            {"1/25-А", "1/25-А1"}};
        for (const auto &[number, next] : cases)
            QTest::newRow(qPrintable(number)) << number << next;
    }
    void nextInvoiceNumber()
    {
        QFETCH(QString, number);
        QTEST(::nextInvoiceNumber(number), "next");
    }

    /// A number typed by hand must not bring back those that invoices already have.
    void storedNumberOnlyRises()
    {
        TestState world;
        const auto state = world.start();
        const auto use = [&](const QString &number) {
            return NewNamberSF(state->settings, "7707083893", number);
        };
        setClock([] { return QDateTime({2026, 12, 25}, {12, 0}); });
        QCOMPARE(use("СФ-105"), "СФ-106");
        // 9 is below the stored 106, so the stored number is returned instead of СФ-0010.
        QCOMPARE(use("СФ-0009"), "СФ-106");
        QVERIFY(isUsedInvoiceNumber(state->settings, "7707083893", "СФ-105"));
        QVERIFY(!isUsedInvoiceNumber(state->settings, "7707083893", "СФ-106"));
        // 5 is below 106 as well, but with another prefix it doesn't count as used.
        QVERIFY(!isUsedInvoiceNumber(state->settings, "7707083893", "А-5"));
        setClock([] { return QDateTime({2027, 1, 9}, {12, 0}); });
        QCOMPARE(use("СФ-1"), "СФ-2"); // a new year begins anew
        setClock({});
    }

    /// Older versions have not stored whose year the number is.
    void aConfirmedNumberBeginsTheYear()
    {
        TestState world;
        const auto state = world.start();
        const QString inn = "7707083893";
        setClock([] { return QDateTime({2027, 1, 9}, {12, 0}); });
        // Written directly, so that no year is stored with the number.
        state->settings.WriteString(inn, "NumberSF", "1500");
        {
            // The inner scope ends the claim without keep(). A claim given up must not settle the
            // year, or the next check would find 1 unused.
            ClaimedInvoiceNumber givenUp(state->settings, inn);
            QVERIFY(givenUp.claim("1500"));
        }
        QVERIFY(isUsedInvoiceNumber(state->settings, inn, "1")); // the user is asked
        // The confirmed 1 replaces 1500, as the first number of the year. The second call shows
        // that the year is now settled and the result stays 2.
        QCOMPARE(NewNamberSF(state->settings, inn, "1"), "2");
        QCOMPARE(NewNamberSF(state->settings, inn, "1"), "2");
        setClock({});
    }

    void aNumberThatCantBeStoredIsNotClaimed()
    {
        TestState world;
        const auto state = world.start();
        const QString file = state->folder.settingsFile();
        QFile::remove(file);
        // A folder in the place of the settings file makes writing fail; the file has to be
        // removed first, or the folder could not be made.
        QVERIFY(QDir().mkpath(file)); // no file to be written
        ClaimedInvoiceNumber number(state->settings, "7707083893");
        QVERIFY(!number.claim("12"));
        QVERIFY(!number.failure().isEmpty());
        QVERIFY(QDir().rmdir(file));
        // The same object can try again once writing works, and the old failure text is gone.
        QVERIFY(number.claim("12"));
        QCOMPARE(number.failure(), "");
    }

    void claimedNumberIsNobodyElses()
    {
        TestState world;
        const auto state = world.start();
        const QString inn = "7707083893";
        const auto next = [&] { return state->settings.ReadString(inn, "NumberSF"); };
        // Makes 12 the next free number.
        NewNamberSF(state->settings, inn, "11");
        {
            ClaimedInvoiceNumber mine(state->settings, inn);
            QVERIFY(mine.claim("12"));
            QVERIFY(mine.claim("12")); // a second try of the same invoice
            ClaimedInvoiceNumber others(state->settings, inn);
            QVERIFY(!others.claim("12"));
            QVERIFY(others.claim("13"));
            others.keep();
        }
        // 12 was given up at the end of the scope, but the kept 13 is higher, so the stored number
        // doesn't fall back.
        QCOMPARE(next(), "14");
        {
            ClaimedInvoiceNumber unused(state->settings, inn);
            QVERIFY(unused.claim("14"));
            // The claim moves the stored number at once; without keep() the end of the scope moves
            // it back to 14.
            QCOMPARE(next(), "15");
        }
        QCOMPARE(next(), "14");
    }
};

REGISTER_TEST(TestInvoiceNumber)
#include "test_invoice_number.moc"
