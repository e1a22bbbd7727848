/*
 * Checks the orders that lists are sorted by: plain texts by their bytes, table cells by
 * sortKey(), dates with times, and whole rows by sortedOrder(). The last one takes a key and a
 * text for each row and returns row numbers; the result must be the same as if key, "@" and text
 * were joined and compared as one string. Small examples fix the special cases, and a run over
 * random rows compares neighbours with that rule.
 */
#include "ordering.h"
#include "test_registry.h"

#include <QRandomGenerator>

#include <set>

class TestOrdering : public QObject
{
    Q_OBJECT

private slots:
    void textsAreComparedByTheirBytes()
    {
        QCOMPARE(CompareStringsAsc("Б", "а"), -1);
        // In Windows-1251 "ё" is B8 and "я" is FF.
        QCOMPARE(CompareStringsAsc("ё", "я"), -1); // in Unicode it is the other way round
        QCOMPARE(CompareStringsAsc("10", "9"), -1);
        QCOMPARE(CompareStringsAsc("9", "9"), 0);
        QCOMPARE(CompareStringsDesc("10", "9"), 1);
    }

    void cellsStandByWhatTheyMean()
    {
        // Empty cells come first, then numbers by value, dates by time and at last other texts.
        // Compared as texts, "10" would stand before "9" and "09.12.2026" before "14.11.2026".
        const QStringList sorted = {"",           "0,5",        "9",
                                    "10",         "1 234,50",   "12345.00",
                                    "05.11.2026", "14.11.2026", "09.12.2026  08:00",
                                    "13.12.2026", "205/55 R16", "Не известно"};
        // Starts from the reverse order, so that the sort has to move the cells.
        QStringList cells(sorted.rbegin(), sorted.rend());
        std::sort(cells.begin(), cells.end(),
                  [](const QString &a, const QString &b) { return sortKey(a) < sortKey(b); });
        QCOMPARE(cells, sorted);
    }

    void dateTimes()
    {
        // A date without a time counts as the start of its day, and what is no date goes to the
        // end.
        QStringList texts = {"?", "01.02.2026 10:00:00", "", "31.01.2026 23:59:59", "01.02.2026"};
        std::stable_sort(texts.begin(), texts.end(), [](const QString &a, const QString &b) {
            return CompareDateTimes(a, b) < 0;
        });
        QCOMPARE(texts, (QStringList{"31.01.2026 23:59:59", "01.02.2026", "01.02.2026 10:00:00",
                                     "?", ""}));
    }

    void rows_data()
    {
        QTest::addColumn<QStringList>("keys");
        QTest::addColumn<QStringList>("texts");
        QTest::addColumn<std::vector<int>>("order");
        QTest::newRow("nothing") << QStringList{} << QStringList{} << std::vector<int>{};
        // The joined texts are "A@1", "AB@1" and "A1@1". As "1" is below "@" and "B" above it, row
        // 2 comes first, then 0 and 1.
        QTest::newRow("a digit sorts below the end of the key, a letter above")
            << QStringList{"A", "AB", "A1"} << QStringList{"1", "1", "1"}
            << std::vector<int>{2, 0, 1};
        QTest::newRow("equal keys by the rows' texts")
            << QStringList{"б", "а", "б", "б"} << QStringList{"3", "9", "1", "2"}
            << std::vector<int>{1, 2, 3, 0};
        // Joined, the rows are "a@b@1", "a@c" and "a@a". The longer key falls between two rows
        // with equal keys, so sorting by key first and text second would be wrong.
        QTest::newRow("an address that another one begins")
            << QStringList{"a@b", "a", "a"} << QStringList{"1", "c", "a"}
            << std::vector<int>{2, 0, 1};
        QTest::newRow("equal rows keep their order")
            << QStringList{"a", "a", "a"} << QStringList{"", "", ""} << std::vector<int>{0, 1, 2};
    }
    void rows()
    {
        QFETCH(QStringList, keys);
        QFETCH(QStringList, texts);
        QTEST(sortedOrder(
                  int(keys.size()), [&](int row) { return keys[row]; },
                  [&](int row) { return texts[row]; }),
              "order");
    }

    void manyRowsStandAsTheirWholeTextsDo()
    {
        // The fixed seed gives the same rows in each run, so a failure can be repeated.
        QRandomGenerator random(1);
        const QStringList pieces = {"0104606203", "А", "я@", "ё", "1", "@", " ", "tires"};
        const auto someText = [&] {
            QString text;
            // Takes none to four pieces, so empty texts, equal keys and keys that begin others all
            // turn up.
            for (int i = random.bounded(5); i > 0; --i)
                text += pieces[random.bounded(pieces.size())];
            return text;
        };
        QStringList keys, texts;
        for (int i = 0; i < 3000; ++i) {
            keys << someText();
            texts << someText();
        }
        const std::vector<int> order = sortedOrder(
            int(keys.size()), [&](int row) { return keys[row]; },
            [&](int row) { return texts[row]; });

        // As many different row numbers as there are rows: none is left out.
        QCOMPARE(std::set<int>(order.begin(), order.end()).size(), size_t(keys.size()));
        // Comparing neighbours is enough, as the order carries on from one pair to the next.
        for (size_t i = 1; i < order.size(); ++i) {
            const QString above = keys[order[i - 1]] + '@' + texts[order[i - 1]];
            const QString below = keys[order[i]] + '@' + texts[order[i]];
            QVERIFY2(CompareStringsAsc(above, below) <= 0, qUtf8Printable(above + " > " + below));
        }
    }
};

REGISTER_TEST(TestOrdering)
#include "test_ordering.moc"
