/*
 * Checks the text that the print journal keeps about a print. One test prepares a report from
 * sample rows and compares the lines of printJournalEntry with the codes that a range, a layout
 * and a number of copies should give. The other goes through writePrintJournal and checks when a
 * file is written at all and what is added to it.
 */
#include "print_journal.h"

#include "dates.h"
#include "label_layouts.h"
#include "label_samples.h"
#include "label_source.h"
#include "machine_settings.h"
#include "report_output.h"
#include "test_registry.h"
#include "test_state.h"
#include "text.h"

class TestLabelJournal : public QObject
{
    Q_OBJECT

    static PreparedReport report(int layout, const std::vector<GridModel::Row> &rows)
    {
        // The state, the layouts and the source are gone when the caller uses the report, so a
        // PreparedReport must not lean on them.
        TestState world;
        const auto state = world.start();
        LabelLayouts layouts(*state);
        LabelSource source(rows, codeLayout(TableContent::Codes), {});
        return {*layouts.load(nullptr, layout), source};
    }

    static QStringList lines(const QList<int> &numbers)
    {
        QStringList lines;
        // Numbers are padded to five places, so 50 gives "(№50   ) ".
        for (const int number : numbers)
            lines << "(№" + QString::number(number).leftJustified(5) + ") " +
                         labelRow(number).at(1);
        return lines;
    }

private slots:
    void theCodesThatWereSent_data()
    {
        QTest::addColumn<int>("layout");
        QTest::addColumn<QString>("range");
        QTest::addColumn<int>("copies");
        QTest::addColumn<QList<int>>("numbers");
        const int label = LabelLayouts::Label58x40;
        QTest::newRow("range") << label << "1-3" << 1 << QList<int>{1, 2, 3};
        // Copies repeat the range as a whole: 2, 3, 2, 3 and not 2, 2, 3, 3.
        QTest::newRow("copies") << label << "2-3" << 2 << QList<int>{2, 3, 2, 3};
        QTest::newRow("list with a range") << label << "1,3-5,7" << 1 << QList<int>{1, 3, 4, 5, 7};
        // A range counts pages. Page 2 of a layout with 36 labels starts at code 37, and the 38
        // rows end it after two.
        QTest::newRow("sheet") << int(LabelLayouts::Sheet36) << "2" << 1 << QList<int>{37, 38};
        QTest::newRow("numbered from 10 on") << label << "10-11" << 1 << QList<int>{10, 11};
    }
    void theCodesThatWereSent()
    {
        QFETCH(int, layout);
        QFETCH(QString, range);
        QFETCH(int, copies);
        QFETCH(QList<int>, numbers);
        std::vector<GridModel::Row> rows = labelRows(38);
        // Without the first nine rows, code 10 lies on page 1. The range "10-11" finds it only if
        // it is compared with the numbers in the rows and not with the pages.
        if (range == "10-11")
            rows.erase(rows.begin(), rows.begin() + 9);
        const PrintedReport printed{report(layout, rows), "Zebra", range, copies};
        const QStringList entry =
            printJournalEntry(printed, {"/a/коды.csv", "58х40"}).split("\r\n");
        QCOMPARE(entry.first(), copies == 1 ? QString("Коды отправлены на печать")
                                            : "ВНИМАНИЕ! Коды распечатаны в 2 экземплярах");
        QCOMPARE(entry.sliced(1, 3),
                 (QStringList{"Файл: /a/коды.csv", "Принтер: Zebra Этикетка: 58х40",
                              "Диапазон печати:  " + range}));
        // The comparison takes all that is left, so the entry has no line break after its last
        // code.
        QCOMPARE(entry.sliced(4), lines(numbers));
    }

    void entriesAreOnlyAdded()
    {
        const QTemporaryDir folder;
        const QString journal = folder.filePath("печать.log");
        MachineSettings settings(folder.filePath("machine.ini"));
        const PrintedReport printed{report(LabelLayouts::Label58x40, {labelRow(50)}), "Zebra", "",
                                    1};
        // Both entries get the same time, so one expected text serves for both.
        setClock([] { return QDateTime(QDate(2026, 12, 25), QTime(4, 41, 7)); });
        QVERIFY(settings.setPrintJournalPath(journal));
        writePrintJournal(nullptr, settings, printed, {});
        QVERIFY(!QFile::exists(journal)); // without a password there is no journal

        QVERIFY(settings.setPasswordAndPath("secret", journal));
        QFile file(journal);
        // The old text ends without a line break. The journal has to add one before its first
        // entry, but none before the second, as the first entry ends with its own.
        QVERIFY(file.open(QFile::WriteOnly) && file.write("older, cut") > 0);
        file.close();
        writePrintJournal(nullptr, settings, printed, {"коды.csv", "58х40"});
        writePrintJournal(nullptr, settings, printed, {"коды.csv", "58х40"});
        setClock({});

        // An empty range is written as "Все страницы".
        const QString entry = "[25.12.2026 04:41:07]\r\nInfo=Коды отправлены на печать\r\n"
                              "Файл: коды.csv\r\nПринтер: Zebra Этикетка: 58х40\r\n"
                              "Диапазон печати:  Все страницы\r\n(№50   ) " +
                              labelRow(50).at(1) + "\r\n";
        QVERIFY(file.open(QFile::ReadOnly));
        // The journal is kept in Windows-1251, so its bytes are decoded before they are compared.
        QCOMPARE(fromWindows1251(file.readAll()), "older, cut\r\n" + entry + entry);
    }
};

REGISTER_TEST(TestLabelJournal)

#include "test_label_journal.moc"
