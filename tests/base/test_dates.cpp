/*
 * Pins down how dates are written and read. The strict readers, toDate and toDateTime, expect day,
 * month and four-digit year with dots, while toDateFromAnywhere also takes ISO order, short years
 * and some surrounding text. What cannot be read gives an empty optional. Unix seconds become text
 * by means of an offset in minutes.
 */
#include "dates.h"
#include "test_registry.h"

class TestDates : public QObject
{
    Q_OBJECT

private slots:
    void writing()
    {
        const QDateTime time(QDate(2026, 2, 5), QTime(4, 7, 9));
        QCOMPARE(dateText(time.date()), "05.02.2026");
        QCOMPARE(dateTimeText(time), "05.02.2026 04:07:09");
        // No blank and no colon is left, as Windows allows no colon in a file name.
        QCOMPARE(timestampName(time), "05.02.2026_04.07.09");
    }

    void dates_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<std::optional<QDate>>("date");
        QTest::newRow("full") << "25.12.2026" << std::optional(QDate(2026, 12, 25));
        QTest::newRow("one-digit") << "5.2.2026" << std::optional(QDate(2026, 2, 5));
        QTest::newRow("leap day") << "29.02.2028" << std::optional(QDate(2028, 2, 29));
        // Each text also names its row. 2026 has no 29 February, and the line feed row catches a
        // pattern ending in $, which also matches before a final line feed.
        for (const char *text : {"", "29.02.2026", "12.25.2026", "25.12.26", "2026-12-25",
                                 "25.12.2026 10:00", "25.12.2026\n"})
            QTest::newRow(text) << QString::fromLatin1(text) << std::optional<QDate>();
    }
    void dates()
    {
        QFETCH(QString, text);
        QTEST(toDate(text), "date");
    }

    void foreignDates_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<std::optional<QDate>>("date");
        for (const char *text : {"05.03.2023", "5.3.23", " 05.03.2023 г.", "05.03.2023 10:00:00",
                                 "2023-03-05", "2023.3.5", "2023-03-05T00:00:00Z"})
            QTest::newRow(text) << QString::fromUtf8(text) << std::optional(QDate(2023, 3, 5));
        // The century turns somewhere between 23 and 98: 23 became 2023 above, 98 becomes 1998.
        QTest::newRow("last century") << "5.3.98" << std::optional(QDate(1998, 3, 5));
        for (const char *text : {"", "05/03/2023", "05-03-2023", "31.02.2023", "март 2023", "2023",
                                 "05.03.2023 06.03.2023"})
            QTest::newRow(text) << QString::fromUtf8(text) << std::optional<QDate>();
    }
    void foreignDates()
    {
        QFETCH(QString, text);
        QTEST(toDateFromAnywhere(text), "date");
    }

    void times_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<std::optional<QDateTime>>("time");
        const auto at = [](int h, int m, int s) {
            return std::optional(QDateTime(QDate(2026, 12, 25), QTime(h, m, s)));
        };
        QTest::newRow("seconds") << "25.12.2026 14:37:52" << at(14, 37, 52);
        QTest::newRow("minutes, two blanks") << "25.12.2026  9:05" << at(9, 5, 0);
        QTest::newRow("date only") << "25.12.2026" << at(0, 0, 0);
        for (const char *text : {"", "25.12.2026 24:00", "25.12.2026 14", "14:37",
                                 "31.11.2026 1:00", "25.12.2026 14:37:52 x"})
            QTest::newRow(text) << QString::fromLatin1(text) << std::optional<QDateTime>();
    }
    void times()
    {
        QFETCH(QString, text);
        QTEST(toDateTime(text), "time");
    }

    void unixTime()
    {
        // The offset is subtracted as minutes: 0 - (-180 * 60) = 10800 seconds, which is 03:00.
        QCOMPARE(UnixTimeText(0, -180), "01.01.1970  03:00");
        QCOMPARE(UnixTimeText(1798232400, -180), "26.12.2026  00:00");
        // The largest unsigned 32-bit number, beyond what a signed one holds; its 15 seconds are
        // left out of the text.
        QCOMPARE(UnixTimeText(4294967295u, 0), "07.02.2106  06:28");
        // It stays the same moment for whoever compares it with the clock.
        QCOMPARE(UnixSecondsToDateTime(1798232400, 300).toSecsSinceEpoch(), 1798232400);
    }
};

REGISTER_TEST(TestDates)
#include "test_dates.moc"
