/*
 * Checks how SSCC package codes are built and counted, from ssccCode() through the stored
 * numbering to the buttons of SsccPanel. The settings keep a prefix, an extension and a next
 * number for an INN. Several panels on one state play several copies of the program, or a restart,
 * and meet in those settings. The rule behind most tests is that a number once given out doesn't
 * come again unless the user agrees to it. So they take codes in different ways, by nextCode(),
 * generating or dividing, and then look at where the count stands.
 */
#include "sscc.h"

#include "scripted_dialogs.h"
#include "sending_company.h"
#include "sscc_panel.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QComboBox>
#include <QDir>
#include <QLineEdit>
#include <QPushButton>
#include <QSignalSpy>
#include <QToolButton>

class TestSscc : public QObject
{
    Q_OBJECT

    const QString Inn = "7707083893";
    const QString OtherInn = "7736050003";

    // Types as a user would: the old text is selected and so replaced, and the key events pass
    // through validators and emit textEdited, which setText() doesn't.
    static void type(QWidget &window, const QString &field, const QString &text)
    {
        auto *edit = window.findChild<QLineEdit *>(field);
        edit->selectAll();
        QTest::keyClicks(edit, text);
    }
    // Finds push buttons only; a QToolButton has to be fetched separately. click() does nothing on
    // a disabled button, so a test also fails when the button is wrongly unavailable.
    static void click(QWidget &window, const QString &button)
    {
        window.findChild<QPushButton *>(button)->click();
    }
    static QString text(QWidget &window, const QString &field)
    {
        return window.findChild<QLineEdit *>(field)->text();
    }

private slots:
    void codesAreValid()
    {
        // The parts are 00, the extension 1, the prefix 061414112, the number 3456789 and a check
        // digit. The 17 digits after 00, weighted 3, 1, 3 and so on, add up to 143, and 7 is
        // missing to the next ten.
        QCOMPARE(ssccCode("061414112", 1, 3456789), "00106141411234567897"); // GS1's own example
        // Shows the padding: number 1 becomes 0000001 after a nine-digit prefix. left(19) cuts off
        // the check digit.
        QCOMPARE(ssccCode("460123456", 0, 1).left(19), "0004601234560000001");
    }

    void noNumberIsGivenOutTwice()
    {
        TestState world;
        const auto state = world.start();
        state->participant.setInn(Inn);
        TestParts parts(*state);
        SsccPanel panel(parts);
        QVERIFY(!panel.nextCode()); // asks for the prefix instead
        QVERIFY(panel.showsParameters());
        type(panel, "edGCP", "460123456");
        type(panel, "edNmSSCC", "99");
        click(panel, "btnSaveSSCC");
        QVERIFY(!panel.showsParameters());

        // nextCode() hands out 99 and moves the count on, so the three generated codes run from
        // 100 to 102.
        QCOMPARE(panel.nextCode(), ssccCode("460123456", 0, 99));
        type(panel, "edKolSSCC", "3");
        {
            const ScriptedDialogs dialogs({{"успешно сохранены", QMessageBox::Ok}});
            click(panel, "sbGenerate");
        }
        QCOMPARE(state->codeTable.rows(), 3);
        QCOMPARE(state->codeTable.text(0, 1), ssccCode("460123456", 0, 100));
        QCOMPARE(state->codeTable.text(2, 1), ssccCode("460123456", 0, 102));

        // The codes also go to a text file with their count in its name and a line end after each
        // code. value(0) doesn't fail on an empty list, so a missing file is noticed by open().
        const QDir folder(state->folder.subfolder("SSCC"));
        QFile file(folder.filePath(folder.entryList({"SSCC_3шт_*.txt"}).value(0)));
        QVERIFY(file.open(QIODevice::ReadOnly));
        QCOMPARE(file.readAll().count("\r\n"), 3);

        // A new panel has the stored count to go by, so 103 shows that generating saved it without
        // a click on btnSaveSSCC.
        SsccPanel afterRestart(parts);
        QCOMPARE(afterRestart.nextCode(), ssccCode("460123456", 0, 103));
    }

    /// Each copy of the program shows the number that was next when it began.
    void copiesOfTheProgramShareTheNumbers()
    {
        TestState world;
        const auto state = world.start();
        writeSsccNumbering(state->settings, Inn, {"460123456", 0, 7});
        state->participant.setInn(Inn);
        TestParts parts(*state);
        SsccPanel one(parts);
        SsccPanel other(parts);
        for (SsccPanel *panel : {&one, &other})
            panel->open();
        // Both panels were opened at 7. The first takes 7 to 11. The second must look at the
        // stored count again when it generates and start from 12, whatever its field says.
        for (SsccPanel *panel : {&one, &other}) {
            type(*panel, "edKolSSCC", "5");
            const ScriptedDialogs dialogs({{"успешно сохранены", QMessageBox::Ok}});
            click(*panel, "sbGenerate");
        }
        QCOMPARE(state->codeTable.text(0, 1), ssccCode("460123456", 0, 12));
    }

    /// A lower number may be typed, but is asked about and doesn't stay.
    void numbersOnlyRise()
    {
        TestState world;
        const auto state = world.start();
        state->participant.setInn(Inn);
        writeSsccNumbering(state->settings, Inn, {"460123456", 0, 150});
        TestParts parts(*state);
        SsccPanel panel(parts);
        panel.open();
        type(panel, "edNmSSCC", "20");
        {
            // Saving a lower number changes nothing: the user is told that counting goes on from
            // 150.
            const ScriptedDialogs dialogs({{"продолжится с номера 150", QMessageBox::Ok}});
            click(panel, "btnSaveSSCC");
        }
        // This takes 150, so the stored next number is 151 from here on.
        QCOMPARE(panel.nextCode(), ssccCode("460123456", 0, 150));

        // Cancel gives out nothing and leaves the table empty. The second click, answered with Ok,
        // makes code 20 at the user's word, but the field then shows 151: the repeated number is
        // an exception and doesn't lower the count.
        type(panel, "edNmSSCC", "20");
        type(panel, "edKolSSCC", "1");
        {
            const ScriptedDialogs dialogs({{"до 150 с этим префиксом", QMessageBox::Cancel}});
            click(panel, "sbGenerate");
        }
        QVERIFY(state->codeTable.isEmpty());
        {
            const ScriptedDialogs dialogs(
                {{"начать с номера 20?", QMessageBox::Ok}, {"успешно сохранены", QMessageBox::Ok}});
            click(panel, "sbGenerate");
        }
        QCOMPARE(state->codeTable.text(0, 1), ssccCode("460123456", 0, 20));
        QCOMPARE(text(panel, "edNmSSCC"), "151");
    }

    void extensionsHaveTheirOwnNumbers()
    {
        TestState world;
        const auto state = world.start();
        state->participant.setInn(Inn);
        // Both extensions share one INN and one prefix. Reading the numbering returns the
        // extension written last, so the order of these two lines decides that 7 is read and not
        // 150.
        writeSsccNumbering(state->settings, Inn, {"460123456", 0, 150});
        writeSsccNumbering(state->settings, Inn, {"460123456", 3, 7});
        QCOMPARE(readSsccNumbering(state->settings, Inn).next, 7);
        TestParts parts(*state);
        SsccPanel panel(parts);
        panel.open();
        auto *extension = panel.findChild<QComboBox *>("cbRSScc");
        extension->setFocus();
        // A digit typed in the list selects the item that begins with it, and the number field
        // follows from 7 to 150. Saving then makes extension 0 the one that nextCode() uses.
        QTest::keyClick(extension, Qt::Key_0);
        QCOMPARE(extension->currentIndex(), 0);
        QCOMPARE(text(panel, "edNmSSCC"), "150");
        click(panel, "btnSaveSSCC");
        QCOMPARE(panel.nextCode(), ssccCode("460123456", 0, 150));
    }

    /// Another copy saves the parameters that it has shown since the morning.
    void savedParametersDontTurnNumbersBack()
    {
        TestState world;
        const auto state = world.start();
        state->participant.setInn(Inn);
        writeSsccNumbering(state->settings, Inn, {"460123456", 0, 7});
        TestParts parts(*state);
        SsccPanel one(parts);
        SsccPanel other(parts);
        // Fills the second panel's fields while the next number is still 7.
        other.open();
        QCOMPARE(one.nextCode(), ssccCode("460123456", 0, 7));
        // The field still says 7, but nobody typed it, so saving must neither ask nor set the
        // count back. Otherwise 7 would be given out a second time.
        click(other, "btnSaveSSCC");
        QCOMPARE(one.nextCode(), ssccCode("460123456", 0, 8));
    }

    void numbersCountWithoutAnInn()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        // Codes can be generated before an INN is known, and the count must pass from one panel to
        // the next: the first gives 1, the second 2.
        for (const int number : {1, 2}) {
            SsccPanel panel(parts); // as after a restart
            panel.open();
            type(panel, "edGCP", "460123456");
            type(panel, "edKolSSCC", "1");
            const ScriptedDialogs dialogs({{"успешно сохранены", QMessageBox::Ok}});
            click(panel, "sbGenerate");
            QCOMPARE(state->codeTable.text(0, 1), ssccCode("460123456", 0, number));
        }
    }

    void companiesHaveTheirOwnNumbers()
    {
        TestState world;
        const auto state = world.start();
        writeSsccNumbering(state->settings, Inn, {"460123456", 2, 10});
        writeSsccNumbering(state->settings, OtherInn, {"460999999", 0, 500});
        state->participant.setInn(Inn);
        TestParts parts(*state);
        SsccPanel panel(parts);
        panel.open();
        // Typed but not saved. The 77 must stay with the first company: it doesn't show under the
        // second INN, the settings keep their 10, and it is back in the field when the first INN
        // returns.
        type(panel, "edNmSSCC", "77");
        state->participant.setInn(OtherInn);
        QCOMPARE(text(panel, "edGCP"), "460999999");
        QCOMPARE(text(panel, "edNmSSCC"), "500");
        QCOMPARE(panel.nextCode(), ssccCode("460999999", 0, 500));
        QCOMPARE(readSsccNumbering(state->settings, Inn).next, 10);
        state->participant.setInn(Inn);
        QCOMPARE(text(panel, "edGCP"), "460123456");
        QCOMPARE(text(panel, "edNmSSCC"), "77");
    }

    void typedPrefixWaitsForTheInn()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        SsccPanel panel(parts);
        panel.open();
        type(panel, "edGCP", "460123456");
        {
            // Parameters are saved under an INN, so without one saving is refused, although
            // generating is not. The prefix must stay in its field when the INN arrives, because
            // the second click saves it without new typing.
            const ScriptedDialogs dialogs({{"необходимо указать ИНН", QMessageBox::Ok}});
            click(panel, "btnSaveSSCC");
        }
        state->participant.setInn(Inn);
        click(panel, "btnSaveSSCC");
        QCOMPARE(readSsccNumbering(state->settings, Inn).GCP, "460123456");
    }

    void dividesIntoNewPackages()
    {
        TestState world;
        const auto state = world.start();
        state->participant.setInn(Inn);
        writeSsccNumbering(state->settings, Inn, {"460123456", 0, 7});
        TestParts parts(*state);
        SsccPanel panel(parts);
        panel.open();
        std::vector<GridModel::Row> rows;
        for (int i = 0; i < 10; ++i)
            rows.push_back({"", "code " + QString::number(i), "check"});
        state->codeTable.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
        // Tells the panel that there are codes to divide, without which the click below could find
        // its button disabled.
        panel.showAvailability({.hasCodes = true});
        // Ten codes by four make 4 + 4 + 2. The last package is part full and still uses up a
        // number, so 7, 8 and 9 are taken and 10 is next.
        type(panel, "edDivSScc", "4");
        click(panel, "bDivSScc");

        QStringList packages;
        for (int row = 0; row < 10; ++row)
            packages << factsOf(state->codeTable, row).package;
        QCOMPARE(packages, QStringList(4, ssccCode("460123456", 0, 7)) +
                               QStringList(4, ssccCode("460123456", 0, 8)) +
                               QStringList(2, ssccCode("460123456", 0, 9)));
        // Dividing fills in the package and must leave the other columns as they were loaded.
        QCOMPARE(factsOf(state->codeTable, 9).checkPart, "check");
        QCOMPARE(panel.nextCode(), ssccCode("460123456", 0, 10));

        // With this source the panel prints by package: three labels for ten rows.
        panel.showAvailability({.hasCodes = true, .source = TableSource::Agregat});
        const QSignalSpy labels(&panel, &SsccPanel::labelsWanted);
        const QSignalSpy tasks(&panel, &SsccPanel::labelTaskWanted);
        click(panel, "sbPrintAllSSCC");
        QCOMPARE(labels.value(0).value(0).toStringList().size(), 3);
        // The first scripted answer is the path for the file dialog, the second closes the message
        // after saving.
        const ScriptedDialogs dialogs({{"", QStringList(world.folder.filePath("1.xlsx"))},
                                       {"Таблица сохранена", QMessageBox::Ok}});
        panel.findChild<QToolButton *>("sbSaveSsccExcel")->click();
        QCOMPARE(panel.findChild<QPushButton *>("sbPrintAllSSCC")->text(),
                 "Подготовить для печати");
        // Saving to Excel gives the button another role for one click: that click asks for a label
        // task, and the next one asks for labels again. Three clicks thus make two label signals
        // and one task.
        click(panel, "sbPrintAllSSCC");
        QCOMPARE(tasks.size(), 1);
        click(panel, "sbPrintAllSSCC");
        QCOMPARE(labels.size(), 2);
    }

    // Qt Test doesn't run a slot with this ending as a test. It calls it for the rows with which
    // labelsOfTables() is then repeated.
    void labelsOfTables_data()
    {
        QTest::addColumn<bool>("hasContents");
        QTest::addColumn<QStringList>("codes");
        QTest::addColumn<QStringList>("labels");
        const QString sscc = "146012345600000013";
        // The same package with and without the leading 00 gives one label of 18 digits. The blank
        // row and the text that is no code give none.
        QTest::newRow("packages") << true << QStringList{"00" + sscc, sscc, "", "group package"}
                                  << QStringList{sscc};
        // A plain list keeps repeats, one label for each row. The space in front is dropped along
        // with 00, and the 16 characters starting with 01 are passed over.
        QTest::newRow("plain list") << false << QStringList{" 00" + sscc, sscc, "0104601234567893"}
                                    << QStringList{sscc, sscc};
        // Twenty characters are not enough to cut the first two: these don't begin with 00, so the
        // label keeps the code whole.
        QTest::newRow("20 characters of another kind")
            << false << QStringList{"11" + sscc} << QStringList{"11" + sscc};
    }
    void labelsOfTables()
    {
        QFETCH(bool, hasContents);
        QFETCH(QStringList, codes);
        CodeTable table;
        std::vector<GridModel::Row> rows;
        // The code stands in column 2 of the Packages layout, after the goods, but in column 1 of
        // Codes.
        for (const QString &code : codes)
            rows.push_back(hasContents ? GridModel::Row{"", "goods", code}
                                       : GridModel::Row{"", code});
        table.load(std::move(rows),
                   codeLayout(hasContents ? TableContent::Packages : TableContent::Codes),
                   hasContents ? TableSource::Agregat : TableSource::CZ);
        QTEST(ssccLabels(table), "labels");
    }

    void checksWhetherCodesAreFree()
    {
        SendingCompany company;
        SsccPanel panel(company);
        panel.showAvailability(CanSend);
        const QString free = ssccCode("460123456", 0, 1);
        const auto load = [&](const QStringList &codes) {
            std::vector<GridModel::Row> rows;
            for (const QString &code : codes)
                rows.push_back({"", code});
            company.state.codeTable.load(std::move(rows), codeLayout(TableContent::PackageCodes),
                                         TableSource::CZ);
        };
        // The practice server has no record of this code, and unknown there means free to use.
        load({free});
        {
            const ScriptedDialogs dialogs({{"Все коды доступны", QMessageBox::Ok}});
            click(panel, "sbCheckSSCC");
        }
        // The second code was issued on the server, so one of the two is taken, and the message
        // counts that one.
        load({free, company.stand.books.emitCode("04601234567893", company.inn).cis});
        {
            const ScriptedDialogs dialogs({{"Всего 1 шт.", QMessageBox::Ok}});
            click(panel, "sbCheckSSCC");
        }
        // The operator may refuse the question because he doesn't know the codes.
        load({free});
        company.stand.server.rewordNext("/api/v3/true-api/cises/info", 404);
        {
            const ScriptedDialogs dialogs(
                {{"Ошибка 404", QMessageBox::Ok}, {"Все коды доступны", QMessageBox::Ok}});
            click(panel, "sbCheckSSCC");
        }
        // Nobody may conclude anything from no answer.
        company.stand.server.answerNext("/api/v3/true-api/cises/info", {500, "{}"});
        // The scripted entry names no wording, so the text is checked afterwards: a server error
        // may be reported, but not as codes in use.
        const ScriptedDialogs dialogs({{"", QMessageBox::Ok}});
        click(panel, "sbCheckSSCC");
        QVERIFY(!dialogs.messages().first().text.contains("использованы"));
    }

    void numbersEnd()
    {
        TestState world;
        const auto state = world.start();
        // Starts at the last number. A nine-digit prefix, the extension and the check digit leave
        // seven of the 18 digits for the number, so 9999999 is the end.
        writeSsccNumbering(state->settings, Inn, {"460123456", 0, lastSsccNumber});
        state->participant.setInn(Inn);
        TestParts parts(*state);
        SsccPanel panel(parts);
        QCOMPARE(panel.nextCode()->size(), 20);
        // Both ways of taking a number must refuse here. The count doesn't wrap round to numbers
        // used before, and the table stays empty.
        const ScriptedDialogs dialogs({{"не может быть больше 9999999", QMessageBox::Ok},
                                       {"не может быть больше 9999999", QMessageBox::Ok}});
        QVERIFY(!panel.nextCode());
        click(panel, "sbGenerate");
        QVERIFY(state->codeTable.isEmpty());
    }
};

REGISTER_TEST(TestSscc)
#include "test_sscc.moc"
