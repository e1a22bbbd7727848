/*
 * Drives the aggregation tab through its widgets, found by object name, and checks what came of it
 * in the practice server's books, its log of requests and the table of codes. Most tests use
 * World, which joins a signed-in company with a tab on the same state: codes go into the table,
 * the document and kind of package are chosen, then a button is pressed. ScriptedDialogs holds the
 * expected questions with their answers, so it must exist before the press that raises them. The
 * first tests check fields alone and build the tab on TestState and TestParts.
 */
#include "aggregation_tab.h"

#include "dates.h"
#include "document_checks.h"
#include "package_import.h"
#include "practice_tab.h"
#include "scripted_dialogs.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"
#include "whole_file.h"
#include "xlsx.h"

#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QElapsedTimer>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTimer>

namespace
{
// "00" and an SSCC of 18 digits, so box.sliced(2) is the bare number. The last digit is the check
// digit: for box 1*3 + 4 + 6*3 + 1*3 = 28, and 2 makes it 30.
const QString box = "00146000000000000012";
const QString otherBox = "00146000000000000029";

// Fixes the callback that the tab takes as its second argument to one that returns false, so that
// DocumentParts alone are enough to build it. A World converts to DocumentParts and can be passed
// as it is when a test needs a second tab on the same state.
struct TabWithoutLabels : AggregationTab {
    explicit TabWithoutLabels(const DocumentParts &parts)
        : AggregationTab(parts, [] { return false; })
    {
    }
};

// Adds what these tests repeat: a table of codes with packages, a choice in a combo box by its
// name and a look into a box in the operator's books.
struct World : PracticeTab<TabWithoutLabels> {
    /// Codes in circulation, each with the package that it is to be put into.
    QStringList loadPackages(const QStringList &packages)
    {
        // One status for each package gives as many codes as packages, so codes.at(i) belongs to
        // packages.at(i). {box, otherBox, box} makes three codes, the first and third of them for
        // box.
        const QStringList codes =
            SendingCompany::loadCodes(QStringList(packages.size(), "INTRODUCED"));
        std::vector<GridModel::Row> rows;
        for (qsizetype i = 0; i < codes.size(); ++i)
            rows.push_back({"", codes.at(i), packages.at(i)});
        // Takes the place of the plain list of codes that loadCodes() has just put into the table;
        // this layout has the package in the third column.
        state.codeTable.load(std::move(rows), codeLayout(TableContent::Packages),
                             TableSource::Agregat);
        // The tab is told the source separately from the table. Keep the two the same when
        // changing either.
        tab.showAvailability({true, true, TableSource::Agregat});
        return codes;
    }
    void choose(const QString &combo, int index)
    {
        // Qt emits no change for an index that is already current, so choosing the same entry
        // twice does nothing the second time.
        control<QComboBox>(combo)->setCurrentIndex(index);
    }
    QStringList contents(const QString &package) const
    {
        // A box that the operator has never heard of gives an empty list, just like one that was
        // broken up. An empty result therefore proves that nothing lies in the box, not that it
        // exists.
        return stand.books.unit(package).value_or(MarkedUnit()).children;
    }
};

/// Stops whatever can be stopped.
struct ImpatientUser : QTimer {
    ImpatientUser()
    {
        // press() doesn't return while the tab is sending or waiting, so the test itself can't
        // click in the meantime. A timer can, as long as an event loop runs during the wait.
        callOnTimeout([] {
            for (QWidget *window : QApplication::topLevelWidgets()) {
                for (auto *button : window->findChildren<QPushButton *>()) {
                    // The text must match exactly and the button must be visible, or buttons of
                    // hidden windows would be clicked too.
                    if (button->isVisible() && button->text() == "ПРЕРВАТЬ")
                        button->click();
                }
            }
        });
        // Runs from construction until the object goes out of scope, so where a test creates it
        // decides which steps can be interrupted.
        start(50);
    }
};

} // namespace

// Qt Test runs the private slots as tests and takes the rows for one from the slot of the same
// name with "_data". The static helper stands outside the slots so that it isn't run as a test.
class TestAggregationTab : public QObject
{
    Q_OBJECT

    static void loadPackages(ProgramState &state, AggregationTab &tab)
    {
        // The first package is "00" with 18 digits, the second isn't an SSCC at all;
        // takesThePackageOfARow() needs both kinds.
        state.codeTable.load({{"", "code 1", "00123456789012345675"}, {"", "code 2", "group code"}},
                             codeLayout(TableContent::Packages), TableSource::Agregat);
        tab.showAvailability({true, true, TableSource::Agregat});
    }

private slots:
    void fieldsFollowTheChoices_data()
    {
        // The document is the index in cbAgregat: 0 forms packages, 1 transforms one, 2 breaks up.
        // The package is the index in cbTypeUpak. The last column names those of the seven checked
        // fields that must be shown; the others must be hidden.
        QTest::addColumn<int>("document");
        QTest::addColumn<int>("package");
        QTest::addColumn<bool>("packageTable");
        QTest::addColumn<QStringList>("shown");
        QTest::newRow("SSCC") << 0 << 1 << false
                              << QStringList{"cbTypeUpak", "edSSCC", "btnSSCCRnd", "sbTsdAgr"};
        QTest::newRow("group package") << 0 << 0 << false << QStringList{"cbTypeUpak", "edSSCC"};
        // With packages in the table there is no single code to make up, so the button for a
        // random one goes and cbKillAll comes in.
        QTest::newRow("SSCC table")
            << 0 << 1 << true << QStringList{"cbTypeUpak", "edSSCC", "sbTsdAgr", "cbKillAll"};
        QTest::newRow("set table") << 0 << 3 << true << QStringList{"cbTypeUpak", "cbKillAll"};
        // An existing box is named in cbATK here, which takes the place of the kind of package and
        // of edSSCC.
        QTest::newRow("transformation")
            << 1 << 1 << false << QStringList{"cbATK", "cbTipOperaz", "sbTsdAgr"};
        QTest::newRow("disaggregation")
            << 2 << 1 << false << QStringList{"cbATK", "cbKillAll", "sbTsdAgr"};
    }
    void fieldsFollowTheChoices()
    {
        QFETCH(int, document);
        QFETCH(int, package);
        QFETCH(bool, packageTable);
        QFETCH(QStringList, shown);
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        AggregationTab tab(parts, [] { return false; });
        if (packageTable)
            loadPackages(*state, tab);
        tab.findChild<QComboBox *>("cbTypeUpak")->setCurrentIndex(package);
        tab.findChild<QComboBox *>("cbAgregat")->setCurrentIndex(document);
        // The tab itself is never shown, so isVisible() would be false for each field.
        // isVisibleTo() tells whether a field would appear if the tab did.
        for (const QString &name : QStringList{"cbTypeUpak", "edSSCC", "btnSSCCRnd", "sbTsdAgr",
                                               "cbATK", "cbTipOperaz", "cbKillAll"})
            QVERIFY2(tab.findChild<QWidget *>(name)->isVisibleTo(&tab) == shown.contains(name),
                     qPrintable(name));
    }

    // cbKillAll means one common document while packages are formed, but all packages of the table
    // while they are broken up. A tick made for the first must not carry over to the second, where
    // it would dissolve everything.
    void oneDocumentDoesNotBecomeDissolveAll()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        AggregationTab tab(parts, [] { return false; });
        loadPackages(*state, tab);
        auto *all = tab.findChild<QCheckBox *>("cbKillAll");
        all->setChecked(true);
        tab.findChild<QComboBox *>("cbAgregat")->setCurrentIndex(2);
        QVERIFY(!all->isChecked());
    }

    // Choosing a row fills in the field that the present document uses, and only with something
    // that can be an SSCC.
    void takesThePackageOfARow()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        AggregationTab tab(parts, [] { return false; });
        auto *package = tab.findChild<QLineEdit *>("edSSCC");
        loadPackages(*state, tab);
        tab.rowChosen(0);
        // The row has 00123456789012345675; the field gets the 18 digits without the leading "00".
        QCOMPARE(package->text(), "123456789012345675");
        tab.rowChosen(1);
        // "group code" is no SSCC. The field must be emptied, or the package of the row before
        // would seem to belong to this one.
        QCOMPARE(package->text(), "");

        // In this layout the code of the row is itself the package, so there is no third cell to
        // take it from.
        state->codeTable.load({{"", "123456789012345675"}}, codeLayout(TableContent::PackageCodes),
                              TableSource::CZ);
        tab.showAvailability({true, true, TableSource::CZ});
        package->setText("typed");
        // A scanned box goes into the one that is chosen for a transformation.
        auto *changed = tab.findChild<QComboBox *>("cbATK");
        tab.findChild<QComboBox *>("cbAgregat")->setCurrentIndex(1);
        changed->setEditText(box);
        tab.rowChosen(0);
        // In a transformation cbATK names the box that is changed, and choosing a row must not
        // swap it for another.
        QCOMPARE(changed->currentText(), box);
        tab.findChild<QComboBox *>("cbAgregat")->setCurrentIndex(2);
        tab.rowChosen(0);
        // For breaking up, the chosen row is the box that is meant, so here it does replace the
        // text. edSSCC keeps "typed" through both, as neither document uses it.
        QCOMPARE(changed->currentText(), "123456789012345675");
        QCOMPARE(package->text(), "typed");
    }

    void packageIsFormedChangedAndBrokenUp()
    {
        // Takes one box through its whole life, each step building on the books as the step before
        // left them: formed with three codes, read back, one code out, the same code in again,
        // broken up.
        World world;
        world.loadCodes({"INTRODUCED", "INTRODUCED", "INTRODUCED"});
        const QStringList codes = identifiers(world.state.codeTable);
        world.control<QLineEdit>("edSSCC")->setText(box);
        {
            ScriptedDialogs dialogs(
                {{"отправить документ агрегации в ГИС МТ?", QMessageBox::Ok}, Created});
            world.press("btnAgregat");
        }
        QCOMPARE(world.contents(box), codes);

        // The operator's list of packages brings the contents into the table.
        world.state.codeTable.clearCodes();
        world.choose("cbAgregat", 1);
        // Entry 1 of cbTipOperaz takes codes out of the box, entry 0 puts them in.
        world.choose("cbTipOperaz", 1);
        world.press("btnSSCCGet");
        QCOMPARE(world.control<QComboBox>("cbATK")->currentText(), box);
        QCOMPARE(identifiers(world.state.codeTable), codes);

        const ScriptedDialogs::Answer agreed = {"отправить документ трансформации",
                                                QMessageBox::Ok};
        // Leaves only the first code in the table. What stands in the table is what the document
        // moves, not what is to remain in the box.
        world.state.codeTable.deleteRows(1, 2);
        {
            ScriptedDialogs dialogs({agreed, Created});
            world.press("btnAgregat");
        }
        // Of a, b and c the code a went out, which leaves b and c.
        QCOMPARE(world.contents(box), codes.sliced(1));
        world.choose("cbTipOperaz", 0);
        {
            ScriptedDialogs dialogs({agreed, Created});
            world.press("btnAgregat");
        }
        // The table still holds a, which now goes in behind the others: b, c, a.
        QCOMPARE(world.contents(box), codes.sliced(1) << codes.first());

        world.choose("cbAgregat", 2);
        ScriptedDialogs dialogs({Sends, Created});
        world.press("btnAgregat");
        QCOMPARE(world.contents(box), QStringList());
        // The books link both ways, so the code must have lost its box as well as the box its
        // codes.
        QCOMPARE(world.stand.books.unit(codes.first())->parent, "");
    }

    /// As people copy it from a label, a sheet or a page.
    void aPackageIsPasted_data()
    {
        // The second column is the code that must stand in the document; empty means that the tab
        // must refuse the text and send nothing.
        QTest::addColumn<QString>("copied");
        QTest::addColumn<QString>("sent");
        const QString sscc = "046070430000000123";
        QTest::newRow("of a label") << "(00)" + sscc << sscc;
        // The bracketed prefix and the spaces go: 0, 4607043, 000000012 and 3 join to
        // 046070430000000123.
        QTest::newRow("in groups") << "(00) 0 4607043 000000012 3" << sscc;
        // The row number before the tab and the line end go, but a "00" without brackets stays, so
        // 20 digits are sent here and 18 in the rows above.
        QTest::newRow("with its row's number") << "7\t00" + sscc + "\r\n"
                                               << "00" + sscc;
        // Two codes on two lines can't be one package, and neither may be picked silently.
        QTest::newRow("two") << sscc + '\n' + box << "";
    }
    void aPackageIsPasted()
    {
        QFETCH(QString, copied);
        QFETCH(QString, sent);
        World world;
        world.loadCodes({"INTRODUCED"});
        QGuiApplication::clipboard()->setText(copied);
        const auto send = [&](QLineEdit *field, const ScriptedDialogs::Answer &question) {
            // Pastes with the keys as a user does; setText() would put the text in without any
            // pasting.
            QTest::keyClick(field, Qt::Key_V, Qt::ControlModifier);
            const ScriptedDialogs dialogs(
                sent.isEmpty() ? QList<ScriptedDialogs::Answer>{{"только одной", QMessageBox::Ok}}
                               : QList<ScriptedDialogs::Answer>{question, Created});
            world.press("btnAgregat");
            return QString::fromUtf8(world.lastDocument().content);
        };
        const QString formed = send(world.control<QLineEdit>("edSSCC"), Sends);
        // Takes what stands between the marker and the next quotation mark. Without the marker
        // section() gives an empty string, which is just what the refused row expects.
        QCOMPARE(formed.section("\"unitSerialNumber\":\"", 1).section('"', 0, 0), sent);
        world.choose("cbAgregat", 2);
        // The clipboard still holds the same text, so the field for breaking up has to read it in
        // the same way. Its document names the package "uitu".
        const QString brokenUp = send(world.control<QComboBox>("cbATK")->lineEdit(), Sends);
        QCOMPARE(brokenUp.section("\"uitu\":\"", 1).section('"', 0, 0), sent);
    }

    /// The program's own codes have "00" in front, their labels "(00)".
    void aBoxIsKnownByItsLabel()
    {
        World world;
        world.loadCodes({"INTRODUCED"});
        world.control<QLineEdit>("edSSCC")->setText(box);
        {
            const ScriptedDialogs dialogs({Sends, Created});
            world.press("btnAgregat");
        }
        const QStringList codes = identifiers(world.state.codeTable);
        world.state.codeTable.clearCodes();
        world.choose("cbAgregat", 2);
        auto *field = world.control<QComboBox>("cbATK")->lineEdit();
        // Typed as 22 characters, "(00)" and the 18 digits, while the box was formed under 20.
        QTest::keyClicks(field, "(00)" + box.sliced(2));
        // No button was pressed: typing a box that is known brings its contents into the table.
        QCOMPARE(identifiers(world.state.codeTable), codes);
        const ScriptedDialogs dialogs({Sends, Created});
        world.press("btnAgregat");
        // The books have the box under "00", so it is empty only if the document named it that way
        // and not as it was typed.
        QCOMPARE(world.contents(box), QStringList());
    }

    /// The box must not bring everything that it holds in place of what is to be taken out of it.
    void codesForATransformationStay()
    {
        World world;
        world.loadCodes({"INTRODUCED", "INTRODUCED"});
        const QStringList codes = identifiers(world.state.codeTable);
        world.control<QLineEdit>("edSSCC")->setText(box);
        {
            ScriptedDialogs dialogs(
                {{"отправить документ агрегации в ГИС МТ?", QMessageBox::Ok}, Created});
            world.press("btnAgregat");
        }
        world.choose("cbAgregat", 1);
        // Types the box anew each time, since the table reacts to typing, and gives back the codes
        // that the table then has.
        const auto typeBox = [&](int operation, const QString &code) {
            world.choose("cbTipOperaz", operation);
            world.control<QComboBox>("cbATK")->clearEditText();
            QTest::keyClicks(world.control<QComboBox>("cbATK")->lineEdit(), code);
            return identifiers(world.state.codeTable);
        };
        const auto load = [&](const QStringList &loaded) {
            std::vector<GridModel::Row> rows;
            for (const QString &code : loaded)
                rows.push_back(codeRow(code));
            world.state.codeTable.load(std::move(rows), codeLayout(TableContent::Codes),
                                       TableSource::CZ);
        };
        load({codes.first()});
        // The user's own code stays, although the box holds two.
        QCOMPARE(typeBox(1, box), QStringList(codes.first()));
        load({});
        // For putting in, the contents of the box are of no use, as they lie there already; the
        // empty table stays empty.
        QCOMPARE(typeBox(0, box), QStringList());
        // For taking out, an empty table is filled with all that the box holds.
        QCOMPARE(typeBox(1, box), codes);
        {
            // Nothing is known of this box. The codes shown for the former one must go, or they
            // would seem to lie in this one.
            ScriptedDialogs dialogs({{"Не удалось просмотреть коды", QMessageBox::No}});
            QCOMPARE(typeBox(1, otherBox), QStringList()); // in place of what the program has shown
        }
        QCOMPARE(typeBox(1, box), codes);
        load({codes.last()}); // a file with one of them
        // The table had been filled by the program, but the load makes it the user's again, so the
        // box must not bring back both codes.
        QCOMPARE(typeBox(1, box), QStringList(codes.last()));
    }

    /// Nobody may be told that all went, and nothing may go twice.
    void packagesThatFailedAreSentAgain()
    {
        World world;
        // Three codes in two packages, so two documents; the rows of box aren't next to each
        // other.
        const QStringList codes = world.loadPackages({box, otherBox, box});
        const QString create = "/api/v3/true-api/lk/documents/create";
        // Only the next request is refused. That is the document for box; the one for otherBox
        // goes through after the question whether to continue.
        world.stand.server.answerNext(create, {400, R"({"error_message":"Занято"})"});
        {
            ScriptedDialogs dialogs(
                {{"хотите создать 2шт. документов агрегация", QMessageBox::Ok},
                 {"Занято\r\nПродолжить дальнейшее создание?", QMessageBox::Ok},
                 {"Отправлено документов агрегации: 1 из 2", QMessageBox::Cancel}});
            world.press("btnAgregat");
        }
        QCOMPARE(world.contents(box), QStringList());
        QCOMPARE(world.contents(otherBox), QStringList(codes.at(1)));
        {
            ScriptedDialogs dialogs(
                {{"Уже есть в ГИС МТ: " + otherBox + "\r\nОтправлены будут только остальные",
                  QMessageBox::Ok},
                 {"хотите создать 1шт. документов агрегация", QMessageBox::Ok},
                 {"Все документы агрегации yспешно отправлены", QMessageBox::Cancel}});
            world.press("btnAgregat");
        }
        // The second attempt carries both codes of box, the first and the third row.
        QCOMPARE(world.contents(box), QStringList({codes.at(0), codes.at(2)}));
        // Requests are counted, refused ones too: two in the first round and one in the second. A
        // fourth would mean that otherBox went twice.
        QCOMPARE(world.documentsSent(), 3);
    }

    /// After a restart only the operator knows what has gone; a lost answer is doubt until then.
    void operatorKnowsWhatWasSent()
    {
        World world;
        world.loadPackages({box, otherBox});
        world.state.codeTable.markPacked();
        // The document for box arrives and is carried out, but the connection breaks before the
        // answer, so the program can't tell.
        world.stand.server.disturbNext("/api/v3/true-api/lk/documents/create",
                                       PracticeServer::Trouble::HangUp);
        {
            // Cancel stops the round after box, so otherBox isn't sent at all.
            ScriptedDialogs dialogs(
                {{"хотите создать 2шт.", QMessageBox::Ok},
                 {"Упаковка " + box, QMessageBox::Cancel},
                 {"Неизвестно, созданы ли документы для упаковок: " + box, QMessageBox::Ok}});
            world.press("btnAgregat");
        }
        // One row is in doubt and one was never sent, so both still count as unsaved.
        QCOMPARE(world.state.codeTable.unsavedRows().size(), 2);
        // Shares the table with the first tab but has none of its memory of what was sent.
        TabWithoutLabels afterRestart(world);
        afterRestart.showAvailability({true, true, TableSource::Agregat});
        const auto send = [&] { afterRestart.findChild<QPushButton *>("btnAgregat")->click(); };
        {
            ScriptedDialogs dialogs({{"Уже есть в ГИС МТ: " + box, QMessageBox::Ok},
                                     {"хотите создать 1шт.", QMessageBox::Ok},
                                     {"Все документы агрегации", QMessageBox::Cancel}});
            send();
        }
        {
            ScriptedDialogs dialogs({{"Отправлять нечего", QMessageBox::Ok}});
            send();
        }
        // The one that lost its answer and the one for otherBox; pressing again with nothing left
        // made no request.
        QCOMPARE(world.documentsSent(), 2);

        // The code of a box that was used before.
        world.loadPackages({box});
        // loadPackages() emits a fresh code, while the operator has box with the old one. Same
        // package and other contents is refused instead of being taken for already sent.
        ScriptedDialogs dialogs({{"с другим составом", QMessageBox::Ok}});
        send();
        QCOMPARE(world.documentsSent(), 2);
    }

    /// Each time by a program that was started anew, so that it knows nothing but its notes.
    void documentsUnderWayAreNotSentAgain()
    {
        World world;
        world.loadPackages({box});
        const auto send = [&](const QList<ScriptedDialogs::Answer> &answers) {
            // A new exchange and a new tab for each call: what one run knows of another must have
            // come through the shared state or from the operator.
            OperatorExchange exchange(world.state);
            TabWithoutLabels tab({world.state, exchange, world.companies, world.machine});
            tab.showAvailability({true, true, TableSource::Agregat});
            const ScriptedDialogs dialogs(answers);
            tab.findChild<QPushButton *>("btnAgregat")->click();
        };
        const QList<ScriptedDialogs::Answer> sending = {
            {"хотите создать 1шт.", QMessageBox::Ok},
            {"Все документы агрегации", QMessageBox::Cancel}};
        // The next document will be refused with this error, but Cancel to the question about
        // results means that this run never learns it.
        world.stand.monitoring.findErrorsInNext({"Код не найден"});
        send(sending);
        world.stand.monitoring.setProcessing(60'000);
        // The document is still being processed, so its outcome is open: the box is named and
        // nothing is sent.
        send({{"обрабатываются: " + box, QMessageBox::Ok}});
        QCOMPARE(world.documentsSent(), 1);
        // Refused by now: the box has still to be reported.
        world.stand.monitoring.setProcessing(0);
        send(sending);
        QCOMPARE(world.contents(box).size(), 1);

        // The answer is lost while the operator has the document.
        world.loadPackages({otherBox});
        world.stand.monitoring.findErrorsInNext({"Код не найден"});
        world.stand.monitoring.setProcessing(60'000);
        // Three troubles at once: the document will be refused, is still being processed, and its
        // answer never reaches the program.
        world.stand.server.disturbNext("/api/v3/true-api/lk/documents/create",
                                       PracticeServer::Trouble::HangUp);
        send({{"хотите создать 1шт.", QMessageBox::Ok},
              {"Упаковка " + otherBox, QMessageBox::Cancel},
              {"Неизвестно, созданы ли", QMessageBox::Ok}});
        const qsizetype sent = world.documentsSent();
        const QList<ScriptedDialogs::Answer> inDoubt = {
            {"Повторите через 5 минут: " + otherBox, QMessageBox::Ok}};
        send(inDoubt);
        // Six minutes are more than the five that the message asks for. Time alone must not allow
        // a second document while the first is still being processed.
        setClock([] { return QDateTime::currentDateTime().addSecs(6 * 60); });
        // A failed QCOMPARE leaves the function at once; the guard puts the clock back even then,
        // so later tests don't run six minutes ahead.
        const auto restoreClock = qScopeGuard([] { setClock({}); });
        send(inDoubt); // he is still at it
        QCOMPARE(world.documentsSent(), sent);
        // The operator is done and has refused the document, so now the same package may be sent
        // again.
        world.stand.monitoring.setProcessing(0);
        send(sending);
        QCOMPARE(world.contents(otherBox).size(), 1);
    }

    void whatBecameOfADocumentDecides_data()
    {
        // The first two columns are the operator's answer about the document, the third how many
        // minutes after sending he is asked. Then come the message to be shown, if there is one,
        // and whether the user is asked to send again.
        QTest::addColumn<int>("code");
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<int>("minutes");
        QTest::addColumn<QString>("told");
        QTest::addColumn<bool>("asksToSend");
        QTest::newRow("on its way")
            << 404 << QByteArray("{}") << 0 << "обрабатываются: " + box << false;
        // The same 404 as in the row above, but six minutes later. At first it may only mean that
        // the document isn't registered yet; after the waiting time it counts as lost.
        QTest::newRow("never arrived") << 404 << QByteArray("{}") << 6 << "" << true;
        // An error of the service says nothing about the document, so the doubt is told and the
        // decision left to the user.
        QTest::newRow("not told") << 500 << QByteArray("{}") << 6 << "приняты ли они: " + box
                                  << true;
        QTest::newRow("unknown status") << 200 << QByteArray(R"([{"status":"NEW_WORD"}])") << 0
                                        << "Неизвестный статус документа: NEW_WORD" << true;
        // The document was accepted, yet the operator doesn't have the box, so it may be formed
        // anew.
        QTest::newRow("broken up since")
            << 200 << QByteArray(R"([{"status":"CHECKED_OK"}])") << 0 << "" << true;
    }
    void whatBecameOfADocumentDecides()
    {
        QFETCH(int, code);
        QFETCH(QByteArray, answer);
        QFETCH(int, minutes);
        QFETCH(QString, told);
        QFETCH(bool, asksToSend);
        World world;
        world.loadPackages({box});
        world.stand.monitoring.findErrorsInNext({"Код не найден"}); // so that it isn't formed
        {
            ScriptedDialogs dialogs({{"хотите создать 1шт.", QMessageBox::Ok},
                                     {"Все документы агрегации", QMessageBox::Cancel}});
            world.press("btnAgregat");
        }
        world.stand.server.answerNext("/api/v4/true-api/doc", {code, answer});
        // The clock outlives this statement, hence the capture by value.
        setClock([=] { return QDateTime::currentDateTime().addSecs(minutes * 60); });
        const auto restoreClock = qScopeGuard([] { setClock({}); });
        QList<ScriptedDialogs::Answer> answers;
        if (!told.isEmpty())
            answers.append({told, QMessageBox::Ok});
        // Cancel ends it here: the rows test the question, not a second document.
        if (asksToSend)
            answers.append({"Отправить ещё раз?", QMessageBox::Cancel});
        ScriptedDialogs dialogs(answers);
        world.press("btnAgregat");
    }

    /// What lies in a refused box stands nowhere but in the table.
    void refusedPackagesCountAsUnsaved()
    {
        World world;
        // The error hits only the first document, so box is refused and otherBox accepted.
        world.loadPackages({box, otherBox});
        const CodeTable &table = world.state.codeTable;
        world.state.codeTable.markPacked();
        world.stand.monitoring.findErrorsInNext({"Код не найден"});
        {
            ScriptedDialogs dialogs({{"хотите создать 2шт.", QMessageBox::Ok},
                                     {"Все документы агрегации", QMessageBox::Cancel},
                                     {"Уже есть в ГИС МТ: " + otherBox, QMessageBox::Ok},
                                     {"хотите создать 1шт.", QMessageBox::Cancel},
                                     {"отклонены ГИС МТ: " + box, QMessageBox::Cancel}});
            world.press("btnAgregat");
            // The first press ended without asking for results, so nothing is known to be refused
            // yet.
            QCOMPARE(table.unsavedRows(), QSet<int>());
            world.press("btnAgregat");
            // The second press asked the operator first and so learned of the refusal. Row 0 is
            // unsaved again even though the user then cancelled the sending.
            QCOMPARE(table.unsavedRows(), QSet<int>{0});
            // Raises the last of the scripted questions; its Cancel keeps the program open.
            QVERIFY(!world.tab.mayClose());
        }
        world.stand.monitoring.findErrorsInNext({"Код не найден"});
        // This time the user waits for the result, and a refusal learned that way must mark the
        // row just the same.
        ScriptedDialogs dialogs(
            {{"Уже есть в ГИС МТ: " + otherBox, QMessageBox::Ok},
             {"хотите создать 1шт.", QMessageBox::Ok},
             {"yспешно отправлены\r\nВы хотите узнать результат", QMessageBox::Ok},
             {"Обработано успешно: 0 из 1\r\nУпаковка " + box +
                  ": Статус обработки документа Обработан с ошибками\r\nКод не найден",
              QMessageBox::Ok}});
        world.press("btnAgregat");
        QCOMPARE(table.unsavedRows(), QSet<int>{0});
    }

    /// Whoever doesn't wait for the results learns them before the program is gone.
    void closingTellsWhatIsNotAccepted()
    {
        World world;
        world.loadPackages({box, otherBox});
        world.state.codeTable.markPacked();
        world.stand.monitoring.findErrorsInNext({"Код не найден"});
        {
            ScriptedDialogs dialogs({{"хотите создать 2шт.", QMessageBox::Ok},
                                     {"Все документы агрегации", QMessageBox::Cancel}});
            world.press("btnAgregat");
        }
        {
            ScriptedDialogs dialogs(
                {{"отклонены ГИС МТ: " + box + "\r\nВсё равно закрыть программу?",
                  QMessageBox::Cancel}});
            // The tab asks the operator about its document before it lets the program go, and so
            // finds the refusal that the user hadn't waited for.
            QVERIFY(!world.tab.mayClose());
        }
        QCOMPARE(world.state.codeTable.unsavedRows(), QSet<int>{0});
        // The refusal has been told and row 0 is marked unsaved, so the tab doesn't raise it a
        // second time.
        QVERIFY(world.tab.mayClose()); // the table asks now

        world.stand.monitoring.findErrorsInNext({"Код не найден"});
        // The last two questions belong to the two calls of mayClose() below: one while the
        // document is processed, one after it was refused.
        ScriptedDialogs dialogs({{"Уже есть в ГИС МТ: " + otherBox, QMessageBox::Ok},
                                 {"хотите создать 1шт.", QMessageBox::Ok},
                                 {"Все документы агрегации", QMessageBox::Cancel},
                                 {"ещё не подтверждены ГИС МТ: " + box, QMessageBox::Ok},
                                 {"отклонены ГИС МТ: " + box, QMessageBox::Ok}});
        world.press("btnAgregat");
        world.stand.monitoring.setProcessing(60'000);
        QVERIFY(world.tab.mayClose());
        // Sending again took the mark off row 0, and an open outcome doesn't bring it back.
        QCOMPARE(world.state.codeTable.unsavedRows(), QSet<int>());
        world.stand.monitoring.setProcessing(0);
        // With the table empty there is no row left to mark as unsaved, so the tab has to save the
        // contents of the refused box itself.
        world.state.codeTable.clearCodes();
        QVERIFY(world.tab.mayClose());
        // The message names the workbook: the path is what follows "в файл " up to the end of the
        // line.
        const QString saved =
            dialogs.messages().last().text.section("в файл ", 1).section("\r\n", 0, 0);
        QCOMPARE(Xlsx::read(saved)->value(0).rows.value(0).value(1), box);
    }

    /// After a day with hundreds of packages.
    void closingNeedNotAskAboutEach()
    {
        World world;
        world.loadPackages({box, otherBox});
        ScriptedDialogs dialogs(
            {{"хотите создать 2шт.", QMessageBox::Ok},
             {"Все документы агрегации", QMessageBox::Cancel},
             {"ещё не подтверждены ГИС МТ: " + box + ", " + otherBox, QMessageBox::Ok}});
        world.press("btnAgregat");
        // An empty answer about the codes confirms neither box, so the documents themselves have
        // to be asked about.
        world.stand.server.answerNext("/api/v3/true-api/cises/info", {200, "[]"});
        const QString documents = "/api/v4/true-api/doc";
        world.stand.server.disturbNext(documents, PracticeServer::Trouble::Stall);
        // Created only after the sending, which it would otherwise interrupt as well.
        const ImpatientUser user;
        QVERIFY(world.tab.mayClose());
        // One request stalled and was stopped, and no other followed; both boxes are named as not
        // confirmed.
        QCOMPARE(world.stand.server.requests(documents).size(), 1);
    }

    void waitsAsLongAsTheServiceAsks()
    {
        World world;
        world.loadPackages({box});
        // The service is busy and names one second. The tab has to wait and repeat the request by
        // itself, without a question to the user.
        world.stand.server.answerNext("/api/v3/true-api/lk/documents/create",
                                      {429, "{}", {"Retry-After: 1"}});
        ScriptedDialogs dialogs({{"хотите создать 1шт.", QMessageBox::Ok},
                                 {"Все документы агрегации", QMessageBox::Cancel}});
        QElapsedTimer waited;
        waited.start();
        world.press("btnAgregat");
        // Only the lower limit is checked, as a slow machine may take longer.
        QVERIFY(waited.elapsed() >= 1000);
        QCOMPARE(world.contents(box).size(), 1);
    }

    void sendingStopsBetweenTwoPackages()
    {
        World world;
        world.loadPackages({box, otherBox});
        // A minute of waiting, which the test must not sit through: the impatient user stops it.
        world.stand.server.answerNext("/api/v3/true-api/lk/documents/create",
                                      {429, "{}", {"Retry-After: 60"}});
        const ImpatientUser user;
        ScriptedDialogs dialogs(
            {{"хотите создать 2шт.", QMessageBox::Ok}, {"агрегации: 0 из 2", QMessageBox::Ok}});
        world.press("btnAgregat");
        // Only the request that was put off. Neither its repetition nor the second package may
        // follow the stop.
        QCOMPARE(world.documentsSent(), 1);
    }

    void repeatedCodeLiesInOnePackage()
    {
        World world;
        world.loadPackages({box, otherBox});
        CodeTable &table = world.state.codeTable;
        // The code of row 0 once more, now for the other box. The message counts rows from one,
        // hence 1 and 3.
        table.addRow({"3", table.text(0, 1), otherBox});
        {
            ScriptedDialogs dialogs({{"В строках 1 и 3", QMessageBox::No}});
            world.press("btnAgregat");
        }
        QCOMPARE(world.documentsSent(), 0);
        ScriptedDialogs dialogs({{"В строках 1 и 3", QMessageBox::Yes},
                                 {"хотите создать 2шт.", QMessageBox::Ok},
                                 {"Все документы агрегации", QMessageBox::Cancel}});
        world.press("btnAgregat");
        // The first row wins: the repeated code went into box, and otherBox has only its own.
        QCOMPARE(world.contents(otherBox).size(), 1);
    }

    /// The next box must not go under the code of the one before.
    void codeOfTheLastBoxGoesWithIt()
    {
        World world;
        auto *code = world.control<QLineEdit>("edSSCC");
        code->setText(box);
        world.loadCodes({"INTRODUCED"});
        QCOMPARE(code->text(), box); // typed before there were any codes
        world.loadCodes({"INTRODUCED"});
        // The table had codes already when this load came, so the typed box belonged to those and
        // must not wait for the new ones.
        QCOMPARE(code->text(), "");

        code->setText(box);
        const ScriptedDialogs dialogs({Sends, Created});
        world.press("btnAgregat");
        // The field now has 146... where 00146... was sent, and the next load must still empty it.
        world.control<QAbstractButton>("sbPrintSSCC")->click(); // takes its "00" away
        world.loadCodes({"INTRODUCED"});
        QCOMPARE(code->text(), "");
    }

    /// The workbook has what a list of codes would lose.
    void packagesAreSavedBeforeTheyGo()
    {
        World world;
        const QStringList codes = world.loadPackages({box, otherBox});
        world.state.codeTable.markPacked();
        const QString file = world.folder.filePath("packages.xlsx");
        const QString question = "в какой упаковке лежат коды: 2 шт.";
        ScriptedDialogs dialogs({{question, QMessageBox::Cancel},
                                 {question, QMessageBox::Yes},
                                 {"", QStringList(file)},
                                 {"Таблица сохранена", QMessageBox::Ok}});
        world.press("sbStartPrint");
        // Cancel leaves the button without effect, and both rows stay unsaved.
        QCOMPARE(world.state.codeTable.unsavedRows().size(), 2);
        world.press("sbStartPrint");
        QCOMPARE(world.state.codeTable.unsavedRows().size(), 0);
        // Read back by the import itself, so the saved workbook is also one that the program can
        // load again.
        const std::vector<GridModel::Row> rows = packagesOfWorkbook(file).rows;
        QCOMPARE(rows.size(), 2U);
        // Columns 1 and 2 are the code and its package.
        QCOMPARE(rows.at(1).sliced(1, 2), QStringList({codes.at(1), otherBox}));
    }

    void aListOfPackagesThatIsCutOffSaysSo()
    {
        World world;
        world.loadPackages({box});
        world.choose("cbAgregat", 1);
        // The single result isn't a transport package and more pages would follow. Nothing is
        // found, but the message must also say that only the first one was seen.
        world.stand.server.answerNext(
            "/api/v4/true-api/cises/search",
            {200, R"({"result":[{"cis":"x","generalPackageType":"LEVEL1"}],"isLastPage":false})"});
        ScriptedDialogs dialogs(
            {{"Не найдено ни одной транспортной упаковки\r\nЧестный знак назвал "
              "только первые 1 упаковок",
              QMessageBox::Ok}});
        world.press("btnSSCCGet");
    }

    void oneDocumentForAllPackages()
    {
        World world;
        world.loadPackages({box, otherBox});
        world.control<QCheckBox>("cbKillAll")->setChecked(true);
        {
            ScriptedDialogs dialogs({{"один общий документ агрегации", QMessageBox::Ok}, Created});
            world.press("btnAgregat");
        }
        // Both boxes went in one request, where packagesThatFailedAreSentAgain() has one for each.
        QCOMPARE(world.documentsSent(), 1);
        QCOMPARE(world.contents(otherBox).size(), 1);

        // The same table of codes that are packages themselves.
        world.state.codeTable.load({{"", box}, {"", otherBox}},
                                   codeLayout(TableContent::PackageCodes), TableSource::CZ);
        world.choose("cbAgregat", 2);
        // Changing the document takes the tick away, so it has to be set again.
        world.control<QCheckBox>("cbKillAll")->setChecked(true);
        ScriptedDialogs dialogs({{"расформированы ВСЕ!!! агрегаты", QMessageBox::Ok}, Created});
        world.press("btnAgregat");
        QCOMPARE(world.contents(box) + world.contents(otherBox), QStringList());
    }

    /// Not what lies in them, which may be packages as well.
    void packagesOfATableAreBrokenUp()
    {
        World world;
        // Four codes but two packages: the second box counts once and the row without a package
        // not at all.
        const QStringList codes = world.loadPackages({box, otherBox, box, ""});
        world.choose("cbAgregat", 2);
        world.control<QCheckBox>("cbKillAll")->setChecked(true);
        const QString target = world.folder.filePath("packages.xml");
        {
            ScriptedDialogs dialogs({{"2 кода, Расформирование агрегата, " + box + ", " + otherBox,
                                      QMessageBox::Cancel},
                                     {"", QStringList(target)},
                                     {"успешно записан", QMessageBox::Ok}});
            world.press("btnAgregat");
            world.press("cbtnAgregatXML");
        }
        const QByteArray file = readWholeFile(target).value_or(QByteArray());
        QCOMPARE(file.count("<kitu>"), 2);
        // The packages keep the order in which the table first names them.
        QVERIFY(file.indexOf(box.toLatin1()) < file.indexOf(otherBox.toLatin1()));
        QVERIFY(!file.contains(codes.first().toUtf8()));

        // A table without a single package must be refused, not turned into an empty document.
        world.loadPackages({""});
        ScriptedDialogs dialogs({{"нет ни одной упаковки", QMessageBox::Ok}});
        world.press("btnAgregat");
    }

    void wrongPackagesAreRefused_data()
    {
        QTest::addColumn<int>("kind");
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("message");
        QTest::addColumn<QString>("tableMessage");
        // The codes below miss the permitted lengths: 26 is one more than 25, 30 one less than 31,
        // 17 one less than 18, and 19 lies between an SSCC of 18 digits and one with "00". A
        // single blank counts as no code at all.
        const QString group = "Код групповой упаковки должен состоять из 31, 24 или 25 символов";
        const QString groupRow = group + "\r\nПервая строка с неверной длинной 2\r\n";
        QTest::newRow("group") << 0 << QString(26, '1') << group << groupRow;
        QTest::newRow("SSCC") << 1 << QString(19, '1')
                              << "SSCC-код для агрегации транспортной упаковки должен содержать"
                              << "(00 в начале) цифр\r\nПервая строка с неверной длиной  2\r\n";
        QTest::newRow("transport") << 2 << QString(17, '1') << "должна быть от 18 до 74 символов"
                                   << "до 74 символов\r\nПервая строка с неверной длиной 2\r\n";
        QTest::newRow("set") << 3 << QString(30, '1') << group << groupRow;
        QTest::newRow("none") << 2 << " "
                              << "Вы не указали код упаковки"
                              << "Первая строка с неверной длиной 2\r\n";
    }
    void wrongPackagesAreRefused()
    {
        QFETCH(int, kind);
        QFETCH(QString, code);
        QFETCH(QString, message);
        QFETCH(QString, tableMessage);
        World world;
        world.loadCodes({"INTRODUCED"});
        world.choose("cbTypeUpak", kind);
        world.control<QLineEdit>("edSSCC")->setText(code);
        {
            ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
            world.press("btnAgregat");
        }
        // A code of the right length for the chosen kind, so that the first row passes and the
        // second is the one reported.
        const QString right = kind == 1 || kind == 2 ? box : QString(24, '1');
        world.loadPackages({right, code});
        QSignalSpy shown(&world.state.codeTable, &CodeTable::rowWanted);
        // Sending and writing a file check the table in the same way, so each raises the message.
        ScriptedDialogs dialogs({{tableMessage, QMessageBox::Ok}, {tableMessage, QMessageBox::Ok}});
        world.press("btnAgregat");
        world.press("cbtnAgregatXML");
        // The signal counts rows from zero, the message from one: row 1 here is "2" there.
        QCOMPARE(shown.value(0).value(0).toInt(), 1);
        QCOMPARE(world.documentsSent(), 0);
    }

    void packagesComeFromFiles()
    {
        World world;
        const QString goods = "0104601234567893215abcdefghijkl";
        Xlsx::Sheet sheet;
        // The workbook names the code and its package side by side, the package without "00".
        sheet.rows = {{goods, box.sliced(2)}};
        const QString workbook = world.folder.filePath("packages.xlsx");
        QVERIFY(Xlsx::write(workbook, {sheet}));
        const QString scans = world.folder.filePath("scans.txt");
        // In the scans the package stands on its own line ahead of the codes that lie in it.
        QVERIFY(writeWholeFile(scans, box.toLatin1() + "\n" + goods.toLatin1() + "\n"));
        const QString empty = world.folder.filePath("empty.txt");
        QVERIFY(writeWholeFile(empty, "\n"));
        for (const auto &[button, file] :
             {std::pair{u"sbManyAgr"_qs, workbook}, std::pair{u"sbTsdAgr"_qs, scans}}) {
            // Without this the second file could pass on what the first one loaded.
            world.state.codeTable.clearCodes();
            ScriptedDialogs dialogs({{"Файл", QStringList(file)}});
            world.control<QAbstractButton>(button)->click();
            QCOMPARE(world.state.codeTable.SourceKind(), TableSource::Agregat);
            // Both files end in the same form: the table has the package with "00", whether or not
            // the file had it, and the field has the 18 digits.
            QCOMPARE(factsOf(world.state.codeTable, 0).package, box);
            QCOMPARE(world.control<QLineEdit>("edSSCC")->text(), box.sliced(2));
            QVERIFY(world.control("cbKillAll")->isVisibleTo(&world.tab));
            QVERIFY(world.control("pParamPrint")->isVisibleTo(&world.tab));
        }
        ScriptedDialogs dialogs({{"Файл", QStringList(empty)},
                                 {"Не удалось открыть файл выгрузки из ТСД", QMessageBox::Ok},
                                 {"Файл", QStringList(empty)},
                                 {"не соответствующую формату", QMessageBox::Ok}});
        world.control<QAbstractButton>("sbTsdAgr")->click();
        world.control<QAbstractButton>("sbManyAgr")->click();
        // Neither refused file may touch the table; its one row is from the scans loaded before.
        QCOMPARE(world.state.codeTable.rows(), 1);
    }

    void uploadFileIsWritten()
    {
        World world;
        world.loadCodes({"INTRODUCED"});
        world.control<QLineEdit>("edSSCC")->setText(box);
        const QString target = world.folder.filePath("packages.xml");
        ScriptedDialogs dialogs(
            {{"Сохранение файла агрегации", QStringList(target)},
             {"Документ агрегации успешно записан в файл  " + target, QMessageBox::Ok}});
        world.press("cbtnAgregatXML");
        // The file keeps the full code with "00".
        QVERIFY(readWholeFile(target)->contains("<pack_code><![CDATA[" + box.toLatin1()));
        // The suggested name is made from the package, but the file goes where the user chose.
        QCOMPARE(dialogs.fileQuestions().first().fileName, "Агрегация " + box + ".xml");
    }
};

// A class with Q_OBJECT in a .cpp file needs its generated .moc included after the class, or its
// meta-object would be missing when linking.
REGISTER_TEST(TestAggregationTab)
#include "test_aggregation_tab.moc"
