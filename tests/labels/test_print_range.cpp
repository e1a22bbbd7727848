/*
 * Checks which rows PrintTab prints when the user names a range of label numbers, and when it asks
 * about numbers that have shifted. The tests fill the fields of the tab, script the dialogs that a
 * save should raise, and click the button for PDF. The tab works on the table in the shared
 * program state, so loading or deleting rows there changes what the numbers in its fields refer
 * to.
 */
#include "print_tab.h"

#include "label_samples.h"
#include "marking_code.h"
#include "pdf_codes.h"
#include "scripted_dialogs.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>

class TestPrintRange : public QObject
{
    Q_OBJECT

    static bool mayPrint(CodeTable::RowRange) { return true; }

    static void load(ProgramState &state, int count)
    {
        state.codeTable.load(labelRows(count), codeLayout(TableContent::Codes), TableSource::CZ);
    }

private slots:
    void onlyTheNamedCodesGetLabels_data()
    {
        QTest::addColumn<int>("layout");
        QTest::addColumn<QString>("first");
        QTest::addColumn<QString>("last");
        QTest::addColumn<QList<int>>("rows");
        const int label = LabelLayouts::Label58x40;
        // Numbering starts at 10, so row 1 has the number 10 and the numbers 12 and 13 are rows 3
        // and 4. Expected rows count from 1.
        QTest::newRow("labels") << label << "12"
                                << "13" << QList<int>{3, 4};
        QTest::newRow("a sheet") << int(LabelLayouts::Sheet36) << "12"
                                 << "13" << QList<int>{3, 4};
        // The 40 rows end with number 49, so 1000 is cut down to the last row.
        QTest::newRow("to the end") << label << "48"
                                    << "1000" << QList<int>{39, 40};
        // An empty first number means the start of the table.
        QTest::newRow("from the first") << label << ""
                                        << "11" << QList<int>{1, 2};
        QTest::newRow("none") << label << "1"
                              << "9" << QList<int>{};
        QTest::newRow("turned round") << label << "13"
                                      << "12" << QList<int>{};
    }
    void onlyTheNamedCodesGetLabels()
    {
        QFETCH(int, layout);
        QFETCH(QString, first);
        QFETCH(QString, last);
        QFETCH(QList<int>, rows);
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        QList<int> checked;
        PrintTab tab(parts, [&checked](CodeTable::RowRange range) {
            // The tab passes a range of indexes from 0 with both ends included, hence the added 1.
            for (int row = range.first; row <= range.last; ++row)
                checked << row + 1;
            return true;
        });
        load(*state, 40);
        tab.findChild<QComboBox *>("cbRazm")->setCurrentIndex(layout);
        tab.findChild<QCheckBox *>("cbView")->setChecked(false);
        auto *start = tab.findChild<QLineEdit *>("edFirstNMB");
        start->setText("10");
        // Setting the text from code doesn't emit editingFinished, so the test emits it as if the
        // user had left the field.
        emit start->editingFinished();
        tab.findChild<QLineEdit *>("edN")->setText(first);
        tab.findChild<QLineEdit *>("edK")->setText(last);

        const QString pdf = world.folder.filePath("Этикетки.pdf");
        const ScriptedDialogs dialogs(
            {rows.isEmpty() ? ScriptedDialogs::Answer("номера от 10 до 49", QMessageBox::Ok)
                            : ScriptedDialogs::Answer("PDF", QStringList(pdf))});
        tab.findChild<QPushButton *>("sbPrintPdf")->click();
        QStringList texts;
        // The symbol begins with FNC1, and the reader is expected to return it as GS.
        for (const int row : rows)
            texts << GS + labelRow(row).at(1) + labelRow(row).at(2);
        QCOMPARE(rows.isEmpty() ? QStringList() : readPdfCodes(pdf).texts, texts);
        // For an empty range this also proves that the check before printing was never called.
        QCOMPARE(checked, rows);
    }

    void aRangeOfFormerNumbersIsAskedAbout()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        load(*state, 6);
        tab.findChild<QCheckBox *>("cbView")->setChecked(false);
        auto *first = tab.findChild<QLineEdit *>("edN");
        auto *last = tab.findChild<QLineEdit *>("edK");
        // The list holds the dialogs expected from one save, in their order, so a save with only
        // the file must raise no question.
        const auto save = [&](const QList<ScriptedDialogs::Answer> &answers) {
            const ScriptedDialogs dialogs(answers);
            tab.findChild<QPushButton *>("sbPrintPdf")->click();
        };
        const ScriptedDialogs::Answer file("PDF", QStringList(world.folder.filePath("1.pdf")));
        const auto asked = [](QMessageBox::StandardButton answer) {
            return ScriptedDialogs::Answer("получили другие номера", answer);
        };

        state->codeTable.deleteRow(5); // no code has another number now
        state->codeTable.deleteRow(0); // but the user has yet to name any
        first->setText("1");
        last->setText("2");
        save({file});
        // The fields already name 1 and 2, and deleting the first row gives those numbers to other
        // codes. From here on a save has to ask, even for a range that covers the whole table.
        state->codeTable.deleteRow(0);
        first->setText("1");
        last->setText("3"); // all there are
        // Cancelling settles nothing, so the next save asks again. Once that is confirmed, the
        // third goes straight to the file.
        save({asked(QMessageBox::Cancel)});
        save({asked(QMessageBox::Ok), file});
        save({file});
        state->codeTable.deleteRow(0);
        // A newly loaded table drops the question raised by the deletion just before it. The last
        // number is still 3 with two rows left, which doesn't stop the save.
        load(*state, 2);
        save({file});
    }
};

REGISTER_TEST(TestPrintRange)
#include "test_print_range.moc"
