/*
 * Runs the download and the restoring of codes against a practice operator, checking that what the
 * station hands out ends in a file or is reported as unanswered. World holds the server side and a
 * temporary program folder; Program is the asking side built over that folder, so a later Program
 * or a call of restoreCodes finds what an earlier one left on disk. A typical test places an
 * order, loads the list into the grid, upsets the server or the disk, downloads, and compares
 * files, row and notes. Orders must be loaded first, because a download works on grid rows. One
 * test starts this executable again as a child and kills it; the constructor of the test class is
 * where that child does its work.
 */
#include "test_registry.h"

#include "code_download.h"
#include "code_file.h"
#include "dates.h"
#include "operator_exchange.h"
#include "order_list.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "restored_codes.h"
#include "station_orders.h"
#include "test_state.h"
#include "unsaved_orders.h"

#include <QDirIterator>
#include <QProcess>
#include <QStorageInfo>

#include <cstdlib>
#include <numeric>

namespace
{
// Its presence in the environment tells a process that it is the child to be killed, and its value
// is the client token the child works with.
constexpr const char *tokenKey = "GONDAVEL_TEST_TOKEN";

using Trouble = PracticeServer::Trouble;

/// The program as far as it downloads codes.
struct Program {
    Program(const QString &folder, const QString &clientToken)
        : signer(folder, [](auto...) { return std::nullopt; })
        , state(ProgramFolder(folder), signer)
        , exchange(state)
    {
        exchange.station().setOmsId(StationService::omsId(PracticeInn));
        exchange.station().setClientToken(clientToken);
    }

    // Replaces every row with what the station says now, so a status set locally is lost and
    // markUnsaved has to run again afterwards. An answer that can't be parsed counts as an empty
    // Json.
    void loadOrders()
    {
        const Json answer = parseJson(askOrderList(exchange).body).value_or(Json());
        orders.replaceRows(orderRows(answer, "tires"), OrderColumn::Count);
    }
    // Takes the rows as they stand in the grid, not as the station knows them: with three rows
    // loaded it asks for 0, 1 and 2, and with none loaded the list is empty.
    DownloadReport downloadAll(const QString &folder)
    {
        std::vector<int> rows(orders.rows());
        std::iota(rows.begin(), rows.end(), 0);
        return downloadOrders(exchange, orders, rows, {folder, {}});
    }

    // The order of these members matters: state is built with signer and exchange with state, and
    // C++ initialises members in the order of declaration, whatever the constructor's list says.
    CadesSigner signer;
    ProgramState state;
    OperatorExchange exchange;
    GridModel orders;
};

// Expects a line end after the last code too: "a\r\nb\r\n" splits into "a", "b" and an empty
// piece, which is dropped. A file without that final line end would lose its last code here and so
// fail the comparison. A file that can't be opened gives an empty list, just as an empty one does.
QStringList codesIn(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    // Latin-1 turns each byte into one character, so a 0x1D separator inside a code can be
    // compared as it was written.
    QStringList codes = QString::fromLatin1(file.readAll()).split("\r\n");
    codes.removeLast();
    return codes;
}

QStringList filesIn(const QString &folder)
{
    QStringList files;
    QDirIterator all(folder, QDir::Files, QDirIterator::Subdirectories);
    while (all.hasNext())
        files << all.next();
    // The settings file lies in the same folder and is no result of a download. The check looks at
    // the whole path and minds the case, so a folder named "gondavel-..." hides nothing.
    files.removeIf([](const QString &name) { return name.contains("Gondavel."); });
    // QDirIterator promises no order, and the tests compare whole lists.
    files.sort();
    return files;
}
} // namespace

// Qt Test runs a slot once for each row that the slot of the same name ending in _data has filled
// in; QFETCH and QTEST read the columns of the current row by their names.
class TestCodeDownload : public QObject
{
    Q_OBJECT

    struct World {
        World()
        {
            // The hosts must be in this file before a Program on the folder asks for anything, as
            // they are what leads it to the practice server.
            IniFile settings(folder.filePath("Gondavel.ini"));
            stand.server.writeHosts(settings);
            token = stand.signIn.giveClientToken(PracticeInn);
        }

        /// An order of several goods, so many codes of each.
        QString order(int goods, int codes)
        {
            StationOrder order;
            order.inn = PracticeInn;
            for (int i = 0; i < goods; ++i) {
                StationOrder::Buffer buffer;
                // Gives each of the goods its own 14 digits: number 0 becomes 04600000000000 and
                // number 12 becomes 04600000000012. Tests look for these numbers in file names and
                // rows.
                buffer.gtin = "0460" + QString::number(i).rightJustified(10, '0');
                buffer.total = codes;
                order.buffers << buffer;
            }
            return stand.station.addOrder(order);
        }
        /// What the station has handed out, each block once.
        QStringList handedOut() const
        {
            // The codes come in the order of orders, goods and blocks. A test that gathers files
            // in another order has to sort both sides before comparing.
            QStringList codes;
            for (const StationOrder &order : stand.station.orders()) {
                for (const StationOrder::Buffer &buffer : order.buffers) {
                    for (const StationOrder::Block &block : buffer.blocks)
                        codes << block.codes;
                }
            }
            return codes;
        }

        // A Program declared after its World in a test is destroyed before it, so the folder and
        // the server outlive whatever still uses them.
        QTemporaryDir folder;
        PracticeOperator stand;
        QString token;
    };

public:
    /// The program that is killed is this one, started again.
    TestCodeDownload()
    {
        // In an ordinary run the variable is missing and the constructor does nothing. In the
        // child it downloads everything into the folder of the parent's World.
        if (!qEnvironmentVariableIsSet(tokenKey))
            return;
        const QString folder = qEnvironmentVariable("GONDAVEL_TEST_FOLDER");
        Program program(folder, qEnvironmentVariable(tokenKey));
        program.loadOrders();
        program.downloadAll(program.state.folder.subfolder("KIZ"));
        // Ends the child at once, without destructors and before any test slot could run in it;
        // otherwise the child would go on to run the tests itself.
        std::_Exit(0);
    }

private slots:
    void savesTheCodesAsTheyCome()
    {
        World world;
        const QString id = world.order(1, 3);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        const DownloadReport report = program.downloadAll(program.state.folder.subfolder("KIZ"));

        QVERIFY(report.failures.isEmpty());
        // The name is made up of the order, the GTIN and the number of codes, here the one kind of
        // goods with number 0 and its 3 codes.
        const QString file =
            world.folder.path() + "/KIZ/order_" + id + "_gtin_04600000000000_quantity_3.csv";
        QCOMPARE(report.files, QStringList(file));
        QCOMPARE(codesIn(file), world.handedOut());
        // Guards the practice data as well: without a separator in the codes, the comparison above
        // would not show that separators survive the way into the file.
        QVERIFY(codesIn(file).first().contains(QChar(0x1D)));
        QCOMPARE(filesIn(world.folder.path()), QStringList(file)); // nothing left behind
        const GridModel::Row row = program.orders.row(0);
        // The orders were not loaded again, so the download itself must have brought the row up to
        // date: 3 codes ordered, 3 passed, 0 still available.
        QCOMPARE(row.mid(OrderColumn::Status, 4), QStringList({"Получен", "3", "3", "0"}));
    }

    void readsWrittenSeparators()
    {
        // The doubled backslash puts the six characters of a written-out escape into the value,
        // with a capital D and with a small one, while the last code holds the real 0x1D
        // character. All of them must come out as that one byte.
        const Json answer = {{"codes", {"a\\u001Db\\u001dc", "d\x1D"}}};
        // The literal is cut after \x1D because a hex escape swallows every hex digit that
        // follows, and b and c are such digits.
        QCOMPARE(codeFileContent(receivedCodes(answer)), QByteArray("a\x1D"
                                                                    "b\x1D"
                                                                    "c\r\nd\x1D\r\n"));
    }

    void losesNothingWhenSomethingFails_data()
    {
        QTest::addColumn<Trouble>("trouble");
        QTest::newRow("no answer") << Trouble::HangUp;
        QTest::newRow("half an answer") << Trouble::HangUpHalfway;
        QTest::newRow("rubbish") << Trouble::Rubbish;
    }
    void losesNothingWhenSomethingFails()
    {
        QFETCH(Trouble, trouble);
        World world;
        world.order(2, 3);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        // Only the next request for codes is disturbed. The later downloadAgain gets a proper
        // answer.
        world.stand.server.disturbNext("/api/v3/codes", trouble);
        const QString folder = program.state.folder.subfolder("KIZ");
        const DownloadReport report = program.downloadAll(folder);

        // Nobody knows what the station has handed out, so no more is asked for.
        QCOMPARE(report.failures.size(), 2);
        // Two failures from a single request: the second kind of goods is reported as failed
        // without having been asked for.
        QCOMPARE(world.stand.server.requests("/api/v3/codes").size(), 1);
        QCOMPARE(filesIn(folder), QStringList());
        // The row tells the truth, so that the codes can be taken again; another start knows it
        // too.
        const GridModel::Row row = program.orders.row(0);
        QVERIFY(subOrderActions(row).downloadAgain);
        QCOMPARE(row.value(OrderColumn::Status), unsavedStatus);
        QCOMPARE(restoreCodes(program.state.folder, {}).unanswered.size(), 1);
        // Asked a second time on purpose: reporting an unanswered question must not use up its
        // note, or the next start would know nothing of it.
        QCOMPARE(restoreCodes(program.state.folder, {}).unanswered.size(), 1);
        // Loading puts the station's own status into the row, and markUnsaved then has to find the
        // loss again from the note on disk alone.
        program.loadOrders();
        markUnsaved(program.orders, program.state.folder);
        QCOMPARE(program.orders.text(0, OrderColumn::Status), unsavedStatus);
        // The second kind of goods was never asked for, so no note exists and the station's status
        // stands.
        QCOMPARE(program.orders.text(1, OrderColumn::Status), "Активен");
        QVERIFY(codesLostByClosing(program.orders, {0}).contains("04600000000000"));
        const RepeatedDownload again = downloadAgain(program.exchange, row, folder);
        QCOMPARE(again.message, "");
        // The station has handed out just the block whose answer was lost, so the repeated
        // download has to bring exactly these codes.
        QCOMPARE(codesIn(again.files.value(0)), world.handedOut());
        QVERIFY(again.files.value(0).endsWith("_quantity_3duble.csv"));
        // Saving the codes clears the note, which is why markUnsaved below leaves the station's
        // "Получен" alone.
        QVERIFY(unsavedCodes(program.state.folder).isEmpty());
        program.loadOrders();
        markUnsaved(program.orders, program.state.folder);
        QCOMPARE(program.orders.text(0, OrderColumn::Status), "Получен");
    }

    void repeatedFilesTellTheirOwnNumbers()
    {
        World world;
        world.order(1, 5);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        // The order is for 5 codes, but they come in two blocks of 3 and 2. Each file must be
        // named after what it holds, so neither name may say 5.
        world.stand.server.answerNext("/api/v3/order/codes/blocks",
                                      {200, R"({"blocks":[{"blockId":"a"},{"blockId":"b"}]})"});
        // Answers prepared for the same path are used up in the order given here, so the first
        // file gets 3 codes and the second 2.
        for (const char *codes : {R"({"codes":["1","2","3"]})", R"({"codes":["4","5"]})"})
            world.stand.server.answerNext("/api/v3/order/codes/retry", {200, codes});
        const RepeatedDownload again = downloadAgain(program.exchange, program.orders.row(0),
                                                     program.state.folder.subfolder("KIZ"));
        QCOMPARE(again.files.size(), 2);
        QVERIFY(again.files.at(0).endsWith("_quantity_3duble.csv"));
        QVERIFY(again.files.at(1).endsWith("_quantity_2duble.csv"));
    }

    /// A question that never reached the station must not mark the order for ever.
    void noteIsForgottenWhenNothingWasHandedOut()
    {
        World world;
        world.order(1, 3);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        // The temporary object is gone at the end of this statement and only its note remains, as
        // if a program had ended right after asking. The station itself was not asked for any
        // codes.
        KeptAnswer(program.state.folder,
                   {program.orders.text(0, OrderColumn::OrderId), "04600000000000", 3})
            .leaveNote();
        markUnsaved(program.orders, program.state.folder);
        // The station may still be at it.
        QCOMPARE(program.orders.text(0, OrderColumn::Status), unsavedStatus);
        // An hour later the note is old enough to be judged by what the station says, and the
        // station has passed no codes. Both the clock and the freshly loaded row are needed for
        // the note to go.
        setClock([] { return QDateTime::currentDateTime().addSecs(3600); });
        program.loadOrders();
        markUnsaved(program.orders, program.state.folder);
        // Reset before the checks, because a failing QCOMPARE leaves the function and later tests
        // would then run with the shifted clock.
        setClock({});
        QCOMPARE(program.orders.text(0, OrderColumn::Status), "Активен");
        QVERIFY(unsavedCodes(program.state.folder).isEmpty());
    }

    void tellsWhatIsMissing_data()
    {
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<int>("passed"); // as the station says afterwards, of 5
        QTest::addColumn<QString>("file");
        QTest::addColumn<QString>("status");
        const QByteArray two = R"({"codes":["one","two"]})";
        // Two codes came and the station counts 2 as passed, so nothing is lost and the order
        // stays active. In the next row it counts 5, so three codes went missing on the way.
        QTest::newRow("a part") << two << 2 << "_quantity_2.csv"
                                << "Активен";
        QTest::newRow("a part, the rest lost") << two << 5 << "_quantity_2.csv" << unsavedStatus;
        QTest::newRow("a page") << QByteArray("<html>") << 5 << "" << unsavedStatus;
        QTest::newRow("nothing") << QByteArray(R"({"codes":[]})") << 5 << "" << unsavedStatus;
        // Entries that are no strings are passed over, and so is the string with a line break,
        // which would make two lines of one code in the file.
        QTest::newRow("no codes") << QByteArray(R"({"codes":[{},7,"a\nb",null]})") << 5 << ""
                                  << unsavedStatus;
    }
    void tellsWhatIsMissing()
    {
        QFETCH(QByteArray, answer);
        QFETCH(int, passed);
        QFETCH(QString, file);
        World world;
        world.order(1, 5);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        world.stand.server.answerNext("/api/v3/codes", {200, answer});
        // Keeps the figures consistent: 5 passed means exhausted with 0 available, 2 passed means
        // active with 3 available.
        const Json status = {{"bufferStatus", passed == 5 ? "EXHAUSTED" : "ACTIVE"},
                             {"totalCodes", 5},
                             {"totalPassed", passed},
                             {"availableCodes", 5 - passed}};
        // Prepared for the question that the download asks after the codes; the difference between
        // this count and the codes received shows what is missing.
        world.stand.server.answerNext("/api/v3/order/status", {200, toBytes(status)});
        const DownloadReport report = program.downloadAll(program.state.folder.subfolder("KIZ"));

        QCOMPARE(report.saved(), int(!file.isEmpty()));
        QVERIFY(file.isEmpty() || report.files.first().endsWith(file));
        // Each row is reported exactly once, either as a failure or as a shortfall, never as both
        // and never silently.
        QCOMPARE(report.failures.size() + report.shortfalls.size(), 1);
        QTEST(program.orders.text(0, OrderColumn::Status), "status");
        QCOMPARE(unsavedCodes(program.state.folder).isEmpty(), passed == 2);
        // Holds for the mere part as well: three of the five codes are still at the station, so
        // closing the order has to warn about them.
        QVERIFY(!codesLostByClosing(program.orders, {0}).isEmpty());
    }

    void oneSubOrderIsTakenOnce()
    {
        const QTemporaryDir temporary;
        const ProgramFolder folder(temporary.path());
        const SubOrder subOrder{"a-1", "046", 2};
        {
            // While this object lives, a second one for the same sub-order is not ready, so two
            // downloads can't ask for the same codes at once. Another GTIN of the same order is
            // not held up.
            KeptAnswer first(folder, subOrder);
            QVERIFY(first.isReady());
            QVERIFY(!KeptAnswer(folder, subOrder).isReady());
            QVERIFY(KeptAnswer(folder, {"a-1", "047", 2}).isReady());
            first.leaveNote();
        }
        KeptAnswer second(folder, subOrder); // in the same minute
        QVERIFY(second.isReady());
        second.leaveNote();
        // The names of notes carry the time only down to the minute, so the second note needs a
        // name of its own. Were the first overwritten, one unanswered question would be forgotten.
        QCOMPARE(filesIn(folder.path()).size(), 2);
    }

    /// As after an answer that got lost together with the question for the status.
    void offersAgainWhatTheRowDoesNotKnowAsTaken()
    {
        World world;
        world.order(1, 3);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        const GridModel::Row before = program.orders.row(0);
        const QString folder = program.state.folder.subfolder("KIZ");
        program.downloadAll(folder);
        // Puts back the row from before the download, so that the grid offers codes which the
        // station has already handed out.
        program.orders.replaceRows({before}, OrderColumn::Count);

        // The attempt has to fail once and leave the row offering the repeated download, as an
        // ordinary one can't bring these codes any more.
        QCOMPARE(program.downloadAll(folder).failures.size(), 1);
        QVERIFY(subOrderActions(program.orders.row(0)).downloadAgain);
    }

    void savesElsewhereWhenTheFolderIsGone()
    {
        World world;
        world.order(1, 2);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        const QString stick = world.folder.filePath("stick");
        QDir().mkdir(stick);
        // Takes the place of the station's own answer. The folder vanishes while the request is
        // being served, so it still existed when the download began and the codes are already on
        // their way when saving fails.
        world.stand.server.handle("GET", "/api/v3/codes", [&](const PracticeRequest &) {
            QDir(stick).removeRecursively();
            return PracticeReply{200, R"({"codes":["one","two"]})"};
        });
        const DownloadReport report = program.downloadAll(stick);
        QCOMPARE(codesIn(report.files.value(0)), QStringList({"one", "two"}));
        // The codes go to the KIZ folder of the program instead, and the report names that place.
        QVERIFY(report.files.value(0).startsWith(world.folder.filePath("KIZ/")));
    }

    void keepsTheAnswerWhenNoFileTakesTheCodes()
    {
        World world;
        world.order(1, 2);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        const QString stick = world.folder.filePath("stick");
        const QString kiz = world.folder.filePath("KIZ");
        QDir().mkdir(stick);
        world.stand.server.handle("GET", "/api/v3/codes", [&](const PracticeRequest &) {
            QDir(stick).removeRecursively();
            // Blocks the fallback too: as long as a file has this name, no folder KIZ can be made.
            QFile(kiz).open(QIODevice::WriteOnly); // a file where the folder should be
            return PracticeReply{200, R"({"codes":["one","two"]})"};
        });
        const DownloadReport report = program.downloadAll(stick);
        QCOMPARE(report.saved(), 0);
        QCOMPARE(report.failures.size(), 1);

        QVERIFY(QFile::remove(kiz));
        // With the way clear again, the codes can come only from the answer kept in the program's
        // folder, since the station is not asked here.
        const RestoredCodes restored = restoreCodes(program.state.folder, {});
        QCOMPARE(restored.files.size(), 1);
        QCOMPARE(codesIn(restored.files.first()), QStringList({"one", "two"}));
        // Once the codes are in a file the answer is done with; a second start must not write them
        // again.
        QVERIFY(restoreCodes(program.state.folder, {}).files.isEmpty());
    }

    void asksForNothingThatCantBeSaved()
    {
        World world;
        world.order(1, 2);
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        // This folder was never made, and the request count at the end shows that the station was
        // not asked on its account.
        const DownloadReport gone = program.downloadAll(world.folder.filePath("gone"));
        QCOMPARE(gone.failures.size(), 1);

        // A small disk of its own, which really is too full for the codes.
        const QTemporaryDir memory("/dev/shm/gondavel-XXXXXX");
        const qint64 room = QStorageInfo(memory.path()).bytesTotal();
        // Skips this part where the folder can't be made. The bound keeps the number written into
        // the row within an int.
        if (memory.isValid() && room > 0 && room / 100 < std::numeric_limits<int>::max()) {
            Program onSmallDisk(memory.path(), world.token);
            // This Program has a folder of its own, without the settings that World wrote, so it
            // has to be given the hosts separately.
            world.stand.server.writeHosts(onSmallDisk.state.settings);
            onSmallDisk.loadOrders();
            // Claims one code for every 100 bytes of the whole disk: 64 MiB are 67108864 bytes and
            // give 671088 codes. The refusal thus depends on the program reckoning with about 100
            // bytes a code or more.
            onSmallDisk.orders.setText(0, OrderColumn::Available, QString::number(room / 100));
            const DownloadReport full = onSmallDisk.downloadAll(memory.path());
            QVERIFY(full.failures.value(0).reason.contains("не хватает места"));
            // A refusal before asking must leave no note either, or the order would later be taken
            // for one with lost codes.
            QCOMPARE(filesIn(memory.path()), QStringList());
        }
        QVERIFY(world.stand.server.requests("/api/v3/codes").isEmpty());
        QVERIFY(subOrderActions(program.orders.row(0)).download);
    }

    void makesGoodWhatADeadProgramLeft_data()
    {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<QString>("savedAs"); // by the dead program, in KIZ
        QTest::addColumn<QString>("restored");
        QTest::addColumn<int>("unanswered");
        // The end of the name is day, month, two-digit year and time: 251226_1200 is 25.12.2026,
        // 12:00, and the restored file bears that date.
        const QString name = "order_a-1_gtin_046_quantity_2_251226_1200.txt";
        const QByteArray answer = R"({"codes":["one","two"]})";
        QTest::newRow("the answer") << name << answer << ""
                                    << "order_a-1_gtin_046_quantity_2_от_25.12.2026.csv" << 0;
        // The codes already stand in a file with a name of the user's choosing, so that file is
        // reported and no second one is written.
        QTest::newRow("the answer, its codes saved") << name << answer << "Шины.csv"
                                                     << "Шины.csv" << 0;
        QTest::newRow("a question") << name + ".part" << QByteArray() << ""
                                    << "" << 1;
        // Qt by default reads a two-digit year as 19xx, and in Moscow the clocks skipped 00:30 on
        // 21 June 1930. A date checked before its century is put right would be invalid, and the
        // answer would be passed over.
        QTest::newRow("an hour that 1930 lacked")
            << "order_a-1_gtin_046_quantity_2_210630_0030.txt" << answer << ""
            << "order_a-1_gtin_046_quantity_2_от_21.06.2030.csv" << 0;
        // The first 16 bytes end after "one" and its comma. One code could be read, yet the answer
        // as a whole is incomplete and still counts as unanswered.
        QTest::newRow("a half-written answer") << name + ".part" << answer.first(16) << ""
                                               << "" << 1;
        QTest::newRow("an answer without codes") << name << QByteArray(R"({"codes":[]})") << ""
                                                 << "" << 1;
    }
    void makesGoodWhatADeadProgramLeft()
    {
        setClock([] { return QDateTime({2026, 12, 26}, {12, 0}); });
        // A guard, because a failing check leaves the function early and the fixed clock would
        // stay for the tests that follow.
        const auto restoreClock = qScopeGuard([] { setClock({}); });
        QFETCH(QString, name);
        QFETCH(QByteArray, content);
        QFETCH(QString, savedAs);
        const QTemporaryDir temporary;
        const ProgramFolder folder(temporary.path());
        QFile left(folder.file(name));
        QVERIFY(left.open(QIODevice::WriteOnly) && left.write(content) == content.size());
        left.close();
        const QString kiz = folder.subfolder("KIZ");
        if (!savedAs.isEmpty())
            saveCodes(kiz, savedAs, {"one", "two"});

        const RestoredCodes restored = restoreCodes(folder, {});
        QTEST(QFileInfo(restored.files.value(0)).fileName(), "restored");
        QTEST(int(restored.unanswered.size()), "unanswered");
        // The file may go only when its codes are accounted for; an unanswered question keeps it
        // for the next start.
        QCOMPARE(left.exists(), !restored.unanswered.isEmpty());
        // Counts the files really in KIZ, so a duplicate written beside "Шины.csv" would show.
        QCOMPARE(QDir(kiz).entryList(QDir::Files).size(), restored.files.size());
    }

    void strangeFilesHideNoCodes()
    {
        setClock([] { return QDateTime({2026, 12, 26}, {12, 0}); });
        const auto restoreClock = qScopeGuard([] { setClock({}); });
        const QTemporaryDir temporary;
        const ProgramFolder folder(temporary.path());
        const QByteArray answer = R"({"codes":["one"]})";
        // None of these holds a usable list of codes: empty or truncated text, other JSON types,
        // deep nesting, zero bytes, invalid UTF-8, wrong element types, a number out of range and
        // half a surrogate pair. Reading them must neither stop the search nor yield a file.
        const QByteArray contents[] = {"",
                                       "null",
                                       "[]",
                                       "7",
                                       QByteArray(200, '['),
                                       QByteArray(52000, '\0'),
                                       "\xff\xfe{",
                                       R"({"codes":{"codes":[1]}})",
                                       R"({"codes":[[[]],{},-1e999,"\ud800"]})",
                                       answer.chopped(1)};
        int number = 0;
        // The running number gives each file its own name: the contents above get 1 to 10, the two
        // odd names 11 and 12, and the good answer 13. QVERIFY inside the lambda leaves only the
        // lambda, so the test itself goes on.
        const auto write = [&](const QByteArray &content, const QString &name) {
            QFile file(folder.file(name.arg(++number)));
            QVERIFY(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
        };
        const QString name = "order_%1_gtin_046_quantity_2_251226_1200.txt";
        for (const QByteArray &content : contents)
            write(content, name);
        // Good content under a difficult name: the GTIN is empty and the quantity is beyond 32
        // bits. The next name lacks these parts altogether.
        write(answer, "order_%1_gtin__quantity_99999999999_251226_1200.txt");
        write(answer, "order_%1.txt");
        QDir(folder.path()).mkdir(name.arg("folder"));
        // This link has the name of an answer but never ends when read, so reading it whole would
        // hang the program.
        QVERIFY(QFile::link("/dev/zero", folder.file(name.arg("device"))));
        write(answer, name);

        // The other folders to search are an empty name and one that does not exist; neither may
        // keep the good answer from being restored.
        const RestoredCodes restored = restoreCodes(folder, {"", "/nowhere"});
        QCOMPARE(restored.files.size(), 1);
        QCOMPARE(codesIn(restored.files.first()), QStringList("one"));
    }

    void leavesADownloadUnderWayAlone()
    {
        const QTemporaryDir temporary;
        const ProgramFolder folder(temporary.path());
        // Stays alive through the whole test, which marks the answer as belonging to a running
        // download. Restoring it now would save the codes a second time beside that download.
        KeptAnswer answer(folder, {"a", "046", 1});
        answer.keep(R"({"codes":["one"]})");
        QVERIFY(restoreCodes(folder, {}).files.isEmpty());
        QCOMPARE(filesIn(folder.path()).size(), 1);
    }

    void survivesBeingKilled()
    {
        World world;
        constexpr int goods = 60;
        world.order(goods, 5);
        const QString kiz = world.folder.filePath("KIZ");
        QDir().mkdir(kiz);
        const auto savedFiles = [&] { return QDir(kiz).entryList({"*.csv"}).size(); };
        int kills = 0;
        QStringList lost;

        // Each round is one start of the program, ended by a kill or by itself, until the station
        // has given out all 60 times 5, that is 300 codes.
        while (world.handedOut().size() < goods * 5) {
            QProcess program;
            QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
            environment.insert(QLatin1String(tokenKey), world.token);
            environment.insert("GONDAVEL_TEST_FOLDER", world.folder.path());
            program.setProcessEnvironment(environment);
            // Seven more files before each kill let every round get on, while 60 goods still last
            // for the five kills demanded below.
            const qsizetype enough = savedFiles() + 7;
            program.start(QCoreApplication::applicationFilePath(), {"TestCodeDownload"});
            QVERIFY(program.waitForStarted());
            // Also ends when the child finishes by itself, as in a last round with fewer than
            // seven goods left.
            while (savedFiles() < enough && !program.waitForFinished(0)) {
            }
            // A moment that is another one each time: between any two steps of a download.
            QThread::usleep(700 * kills);
            if (program.state() == QProcess::Running) {
                program.kill();
                ++kills;
            }
            // The child must be gone before anything is restored, since an answer held by a living
            // download is left alone.
            program.waitForFinished();

            // Does what the next start would do and remembers the goods that the user would be
            // told about.
            for (const SubOrder &subOrder :
                 restoreCodes(ProgramFolder(world.folder.path()), {}).unanswered)
                lost << subOrder.gtin;
        }
        QVERIFY(kills >= 5);

        // What the station has handed out stands in one file, or the user was told where it is.
        Program program(world.folder.path(), world.token);
        program.loadOrders();
        for (int row = 0; row < program.orders.rows(); ++row) {
            // Goods once reported as lost may have got their file in the meantime. Fetching them
            // again would put their codes into two files and upset the comparison below.
            if (lost.contains(program.orders.text(row, OrderColumn::Gtin)) &&
                QDir(kiz)
                    .entryList({"*" + program.orders.text(row, OrderColumn::Gtin) + "*"})
                    .isEmpty())
                downloadAgain(program.exchange, program.orders.row(row), kiz);
        }
        QStringList saved;
        for (const QString &file : filesIn(world.folder.path()))
            saved << codesIn(file);
        QStringList handedOut = world.handedOut();
        saved.sort();
        handedOut.sort();
        // Compares sorted lists rather than sets, so a code saved twice fails just as a missing
        // one does.
        QCOMPARE(saved, handedOut);
    }
};

REGISTER_TEST(TestCodeDownload)
#include "test_code_download.moc"
