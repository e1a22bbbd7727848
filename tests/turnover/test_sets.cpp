/*
 * Follows sets of goods from the codes in a file to the documents that form and dissolve them. The
 * first tests check the parts without a tab: the documents, the distribution of goods among sets,
 * the numbering and the checks of statuses. The others press the tab's buttons in a World, where
 * set codes have to be opened and goods loaded before sets can be formed, and formed before they
 * are sent. Forming replaces the goods in the code table by labels, so the tests note the codes
 * they need beforehand.
 */
#include "sets_tab.h"

#include "code_table.h"
#include "dates.h"
#include "practice_tab.h"
#include "quoted.h"
#include "scripted_dialogs.h"
#include "set_checks.h"
#include "set_document.h"
#include "set_filling.h"
#include "string_grid.h"
#include "test_registry.h"
#include "whole_file.h"
#include "xlsx.h"

#include <QAction>
#include <QDir>
#include <QSignalSpy>
#include <QTest>

namespace
{
const QString pencil = "04601234567893";
const QString rubber = "04601234567909";
const QString catalogue = "/v3/product";
// Tests that refuse the check reuse the text of this question with another answer.
const ScriptedDialogs::Answer checks = {"Проверить коды в таблице?", QMessageBox::Ok};
const ScriptedDialogs::Answer labelsSaved = {"Коды с готовыми наборами сохранены", QMessageBox::Ok};

MarkingCode codeOf(const QString &gtin, int serial)
{
    // The GTIN inside the identifier tells which goods a code is for. The serial is padded to 13
    // characters: 1 becomes twelve x and a 1.
    return {"01" + gtin + "21" + QString::number(serial).rightJustified(13, 'x'), "+"};
}

Json answerOn(const QString &packageType, const QString &status, bool hasGoods = false)
{
    // The code itself is not set here; codesOfSetsAreNew() adds it to tie each answer to its
    // place. A "child" entry marks a set that already contains goods.
    Json code = {{"packageType", packageType}, {"status", status}};
    if (hasGoods)
        code["child"] = {"A"};
    return {{"cisInfo", code}};
}
} // namespace

class TestSets : public QObject
{
    Q_OBJECT

    /// A company with cards of pencils and rubbers, and of a set with two pencils and a rubber.
    struct World : PracticeTab<SetsTab> {
        const QString boxed = "04601234567916";

        World()
        {
            stand.books.addCard({.gtin = pencil, .name = "Карандаш"});
            stand.books.addCard({.gtin = rubber, .name = "Ластик"});
            stand.books.addCard(
                {.gtin = boxed,
                 .name = "Набор",
                 .attachments = {{.gtin = pencil, .quantity = 2}, {.gtin = rubber}}});
            // What the tab may do depends on the table, so each change of content passes on the
            // current state anew. The tab is the context object, so the connection ends with it.
            QObject::connect(&state.codeTable, &GridModel::contentChanged, &tab, [this] {
                tab.showAvailability({.hasCodes = !state.codeTable.isEmpty(),
                                      .tokenValid = state.session.TokenValid(),
                                      .source = state.codeTable.SourceKind()});
            });
        }

        MarkedUnit emitCode(const QString &gtin, const QString &status, const QString &packageType)
        {
            // The unit is a copy, so it has to be entered in the books again after the changes, or
            // the server would answer with the old status and package type.
            MarkedUnit unit = stand.books.emitCode(gtin, inn);
            unit.status = status;
            unit.packageType = packageType;
            stand.books.enter(unit);
            return unit;
        }
        /// New codes of sets, opened from a file; returns their identifiers.
        QStringList openSets(const QStringList &gtins)
        {
            // Identifiers are returned in the order of the file, so sets.at(1) belongs to row 1 of
            // the set grid. The file stays in the folder under the same name, and some tests open
            // it a second time.
            QStringList sets;
            QByteArray file;
            for (const QString &gtin : gtins) {
                const MarkedUnit unit = emitCode(gtin, "APPLIED", "SET");
                sets << unit.cis;
                file += unit.wholeCode().toUtf8() + "\r\n";
            }
            const QString name = folder.filePath("наборы.csv");
            writeWholeFile(name, file);
            ScriptedDialogs dialogs({{"Файл с кодами маркировки наборов", QStringList(name)}});
            press("sbOpenKIN");
            return sets;
        }
        void loadGoods(const QStringList &gtins, const QString &status = "INTRODUCED")
        {
            // New units are emitted on each call, so loading the same GTINs twice gives different
            // codes.
            std::vector<GridModel::Row> rows;
            for (const QString &gtin : gtins) {
                const MarkedUnit unit = emitCode(gtin, status, "UNIT");
                rows.push_back({QString(), unit.cis, unit.checkPart});
            }
            state.codeTable.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
        }
        GridModel &sets() { return control<StringGrid>("sgNabor")->grid(); }
        QStringList column(const GridModel &table, int column) const
        {
            QStringList texts;
            for (int row = 0; row < table.rows(); ++row)
                texts << table.text(row, column);
            return texts;
        }
        QStringList logs() const { return QDir(folder.filePath("Logs")).entryList(QDir::Files); }
    };

private slots:
    void documents()
    {
        // Just S1 and S4 may get into either document: S2 is marked as an error and S3 has no
        // goods. The quote in S1 is escaped in the JSON but stands as it is in the CDATA of the
        // file.
        const SetsAggregation sets = {
            .inn = "7700000016",
            .sets = {{.code = {"S\"<1", "+"}, .state = "НАБОР", .goods = {"A\"<", "B"}},
                     {.code = {"S2", "+"}, .state = "ОШИБКА", .goods = {"C"}},
                     {.code = {"S3", "+"}, .state = "НАБОР"}, // its card names no goods
                     {.code = {"S4", "+"}, .state = "НАБОР", .goods = {"D"}}}};
        QCOMPARE(turnoverDocument(sets).bytes,
                 quoted("{'participantId':'7700000016','aggregationUnits':["
                        "{'aggregationType':'SETS_AGGREGATION','unitSerialNumber':'S\\'<1',"
                        "'sntins':['A\\'<','B']},"
                        "{'aggregationType':'SETS_AGGREGATION','unitSerialNumber':'S4',"
                        "'sntins':['D']}]}"));
        QCOMPARE(uploadFile(sets), quoted("<?xml version='1.0' encoding='UTF-8'?>\r\n"
                                          "<unit_pack action_id='30' version='1'>\r\n"
                                          "  <organisation>\r\n"
                                          "    <id_info>\r\n"
                                          "      <LP_info LP_TIN='7700000016'/>\r\n"
                                          "    </id_info>\r\n"
                                          "  </organisation>\r\n"
                                          "  <pack_content>\r\n"
                                          "    <pack_code><![CDATA[S'<1]]></pack_code>\r\n"
                                          "    <cis><![CDATA[A'<]]></cis>\r\n"
                                          "    <cis><![CDATA[B]]></cis>\r\n"
                                          "  </pack_content>\r\n"
                                          "  <pack_content>\r\n"
                                          "    <pack_code><![CDATA[S4]]></pack_code>\r\n"
                                          "    <cis><![CDATA[D]]></cis>\r\n"
                                          "  </pack_content>\r\n"
                                          "</unit_pack>\r\n"));
    }

    void incompleteSetsTakeNoCodes()
    {
        const MarkingCode p1 = codeOf(pencil, 1), p2 = codeOf(pencil, 2), p3 = codeOf(pencil, 3);
        const MarkingCode r1 = codeOf(rubber, 1);
        const MarkingCode first{"S1", "+"}, second{"S2", "+"}, third{"S3", "+"};
        QList<GoodsSet> sets = {{.code = first, .goods = {pencil, rubber, rubber}},
                                {.code = second, .goods = {pencil, rubber}},
                                {.code = third, .goods = {pencil}}};
        // The first set needs two rubbers, and there is one, so it takes nothing. That leaves p1
        // and r1 for the second set and p2 for the third. The repeated p1 counts once, which
        // leaves p3 unused.
        FilledSets filled = fillSets(sets, {p1, r1, p2, p1, p3});
        QCOMPARE(filled.count, 2);
        QCOMPARE(filled.toPrint, QList<MarkingCode>({second, p1, r1, third, p2}));
        QCOMPARE(filled.unused, QList<MarkingCode>({p3}));
        QCOMPARE(sets.at(0).state, "ОШИБКА");
        // A set that failed keeps the GTINs it asks for, while in a formed one the identifiers
        // have taken their place.
        QCOMPARE(sets.at(0).goods, QStringList({pencil, rubber, rubber}));
        QCOMPARE(sets.at(1).goods, QStringList({p1.identifier, r1.identifier}));

        // The operator refused the first pencil, and the user has taken it out.
        filled = fillSets(sets, {r1, p2, p3});
        // The sets filled before now hold identifiers, yet they are filled again by the goods they
        // need. With p1 gone, p2 moves up to the second set and p3 goes to the third. Within a set
        // the order is that of its goods, though r1 is first in the list of codes.
        QCOMPARE(filled.toPrint, QList<MarkingCode>({second, p2, r1, third, p3}));
        QVERIFY(filled.unused.isEmpty());
    }

    void labelsCountSetsAndGoods()
    {
        // A set's package type starts the next number, and whatever follows is counted inside that
        // set until another one comes.
        QCOMPARE(setNumbers({SetPackageType, "", "", SetPackageType, ""}),
                 QStringList({"Набор 1", "1/1", "1/2", "Набор 2", "2/1"}));
    }

    void codesOfSetsAreNew_data()
    {
        QTest::addColumn<Json>("answers");
        QTest::addColumn<QString>("fault");
        // Most faulty rows put one bad answer beside this good one, so the count in the message
        // must be 1. When no good code is left, another wording is expected.
        const Json ready = answerOn("SET", "APPLIED");
        const auto row = [&](const char *name, const Json &answers, const QString &fault) {
            QTest::newRow(name) << answers << fault;
        };
        row("ready", {ready, ready}, "");
        row("no answer", Json::array(), "Не удалось получить информацию по наборам");
        row("unit", {ready, answerOn("UNIT", "EMITTED")}, "коды единиц (всего 1 шт.)");
        row("not yet known", {ready, answerOn("SET", "EMITTED")}, "(всего 1 шт.) готовы");
        row("one sold", {ready, answerOn("SET", "INTRODUCED")}, "(всего 1 шт.) уже в обороте");
        // Json::array spells out that a single answer is still a list.
        row("all sold", Json::array({answerOn("SET", "INTRODUCED")}),
            "Все коды в таблице наборов уже в обороте");
        row("one formed", {ready, answerOn("SET", "APPLIED", true)},
            "Часть кодов наборов (всего 1 шт.) уже сформирована");
        row("all formed", Json::array({answerOn("SET", "APPLIED", true)}),
            "Все коды наборов уже сформированы");
    }
    void codesOfSetsAreNew()
    {
        QFETCH(Json, answers);
        QFETCH(QString, fault);
        // One code is there from the start, so that the row without answers still asks about
        // something. Otherwise the list grows to the number of answers: two of them give the codes
        // "0" and "1".
        QStringList codes = {"0"};
        for (std::size_t i = 0; i < answers.size(); ++i) {
            codes.resize(qsizetype(i) + 1);
            codes[qsizetype(i)] = QString::number(i);
            answers[i]["cisInfo"]["cis"] = std::to_string(i);
        }
        const QString found = CheckSetCodes(codes, answers);
        // An empty fault has to be compared apart, because contains() is true for an empty text,
        // and any message would pass.
        QVERIFY2(fault.isEmpty() ? found.isEmpty() : found.contains(fault), qPrintable(found));
    }

    void goodsCirculate_data()
    {
        QTest::addColumn<QStringList>("statuses");
        QTest::addColumn<QString>("extendedStatus");
        QTest::addColumn<QString>("packageType");
        QTest::addColumn<QString>("fault");
        const QString on = "В ОБОРОТЕ";
        QTest::newRow("ready") << QStringList{on, on} << ""
                               << ""
                               << "";
        QTest::newRow("new") << QStringList{on, "ЭМИТИРОВАН"} << ""
                             << ""
                             << "Подождите минуту";
        // When all goods are merely applied, the user can help himself by introducing them. As
        // soon as another status is mixed in, as in the next row, the statuses are listed instead.
        QTest::newRow("applied") << QStringList{"НАНЕСЕН", "НАНЕСЕН"} << ""
                                 << ""
                                 << "Введите коды в оборот";
        // Each offending status is named once and in alphabetical order, although "ВЫБЫЛ" occurs
        // twice and after "НАНЕСЕН". Goods in circulation are not mentioned.
        QTest::newRow("others") << QStringList{"НАНЕСЕН", "ВЫБЫЛ", on, "ВЫБЫЛ"} << ""
                                << ""
                                << "в статусе ВЫБЫЛ, НАНЕСЕН\r\n";
        // The status alone would pass here; it is the extended one that shows the goods are inside
        // a package.
        QTest::newRow("packed") << QStringList{on} << "УПАКОВАН! КИТУ=1"
                                << ""
                                << "уже состоящие";
        QTest::newRow("set") << QStringList{on} << "" << SetPackageType << "найдены коды наборов";
    }
    void goodsCirculate()
    {
        QFETCH(QStringList, statuses);
        QFETCH(QString, extendedStatus);
        QFETCH(QString, packageType);
        QFETCH(QString, fault);
        // Facts are written and later read through the same layout, so the test doesn't depend on
        // column numbers.
        const CodeLayout &layout = codeLayout(TableContent::Statuses);
        std::vector<GridModel::Row> rows;
        for (const QString &status : std::as_const(statuses)) {
            GridModel::Row row;
            CodeFacts facts;
            facts.identifier = "A";
            facts.status = status;
            facts.extendedStatus = extendedStatus;
            facts.packageType = packageType;
            setFacts(row, layout, facts);
            rows.push_back(row);
        }
        CodeTable table;
        table.load(std::move(rows), layout, TableSource::CZ);
        const GoodsFault found = goodsFault(table);
        QVERIFY2(fault.isEmpty() ? found.text.isEmpty() : found.text.contains(fault),
                 qPrintable(found.text));
        // The flag is expected just where the message starts by telling the user to introduce the
        // codes, which is the "applied" row.
        QCOMPARE(found.needsIntroduction, fault.startsWith("Введите"));
    }

    void setsAreFormedSentAndDissolved()
    {
        World world;
        const QStringList sets = world.openSets({world.boxed, world.boxed});
        // Both sets have the same GTIN, so its card is requested once.
        QCOMPARE(world.stand.server.requests(catalogue).size(), 1);
        // From column 3 on a row has the state, the name and then the goods, one cell for each
        // piece: the quantity 2 gives the pencil twice.
        QCOMPARE(world.sets().row(1).mid(3),
                 QStringList({"НАБОР", "Набор", pencil, pencil, rubber}));
        // Two sets need four pencils and two rubbers, and five pencils are loaded. The last one,
        // in row 6, is left over, so its code is noted before forming replaces the table.
        world.loadGoods({rubber, pencil, pencil, pencil, rubber, pencil, pencil});
        const QString unused = world.state.codeTable.text(6, 1);
        const QString unusedCheckPart = world.state.codeTable.text(6, 2);
        {
            ScriptedDialogs dialogs(
                {{"использованы не все коды", QMessageBox::Ok}, checks, labelsSaved});
            world.press("sbCreateNabor");
        }
        // One of the files holds the unused code with its check part, in a form that can be loaded
        // again as a list of codes.
        const QStringList files = world.logs();
        QCOMPARE(files.size(), 2);
        const QString unusedFile = world.folder.filePath("Logs/" + files.filter("Не исп").value(0));
        QCOMPARE(readWholeFile(unusedFile), (unused + unusedCheckPart + "\r\n").toUtf8());

        const CodeTable &labels = world.state.codeTable;
        QCOMPARE(labels.SourceKind(), TableSource::NABOR);
        // Each set is followed by its three goods: rows 0 to 3 are the first set, row 4 is the
        // second and rows 5 to 7 are its goods. The set grid must name the same goods in place of
        // the GTINs.
        const QStringList printed = world.column(labels, CodeTable::Identifier);
        const QStringList goods = printed.mid(5, 3);
        QCOMPARE(printed.at(4), sets.at(1));
        QCOMPARE(world.sets().row(1).mid(5), goods);
        // The set numbers stand in the last column, whose title is made from its index less 2.
        const int numbers = labels.columns() - 1;
        QCOMPARE(labels.title(numbers), "[Pr" + QString::number(numbers - 2) + "]");
        QCOMPARE(world.column(labels, numbers),
                 QStringList({"Набор 1", "1/1", "1/2", "1/3", "Набор 2", "2/1", "2/2", "2/3"}));

        const QString workbook = world.folder.filePath("наборы.xlsx");
        const QString upload = world.folder.filePath("наборы.xml");
        QSignalSpy labelsWanted(&world.tab, &SetsTab::labelsWanted);
        {
            world.stand.server.answerNext("/api/v3/true-api/lk/documents/create", {500, "{}"});
            ScriptedDialogs dialogs({Sends, {"Ошибка создания документа", QMessageBox::Ok}});
            world.press("sbSaveGIS"); // no labels of sets that don't exist
        }
        {
            // A failed request doesn't prove that no document was created. Pressing again straight
            // away is therefore answered with a request to wait, and nothing is sent.
            ScriptedDialogs dialogs({{"документ ещё может появиться", QMessageBox::Ok}});
            world.press("sbSaveGIS");
        }
        // Six minutes later sending is possible again, after a question. The clock is moved
        // instead of waiting.
        setClock([] { return QDateTime::currentDateTime().addSecs(6 * 60); });
        // A failed comparison leaves the function at once, so the clock is put back by a guard and
        // not by a last line that might be skipped.
        const auto restoreClock = qScopeGuard([] { setClock({}); });
        {
            // One script for the three presses below, in their order: the workbook asks for a
            // path, the upload file for a path and a confirmation, and the rest belongs to
            // sending.
            ScriptedDialogs dialogs({{"xlsx", QStringList(workbook)},
                                     {"Сохранение файла формирования", QStringList(upload)},
                                     {"успешно записан в файл  " + upload, QMessageBox::Ok},
                                     {"Отправить ещё раз?", QMessageBox::Ok},
                                     Sends,
                                     Created,
                                     {"распечатать этикетки?", QMessageBox::Ok}});
            world.press("sbSaveNaborXlsx");
            world.press("sbSaveNaborXml");
            world.press("sbSaveGIS");
        }
        QCOMPARE(Xlsx::read(workbook)->value(0).rows.value(1).mid(3), world.sets().row(1).mid(3));
        // Counted from before the first attempt to send, so this also shows that neither the error
        // nor the wait has asked for labels.
        QCOMPARE(labelsWanted.size(), 1);
        QCOMPARE(world.column(labels, numbers).value(7), "2/3");
        QCOMPARE(world.lastDocument().type, "SETS_AGGREGATION");
        QCOMPARE(world.stand.books.unit(sets.at(1))->children, goods);

        // The action works on the current row, so the second set is chosen first. Its goods then
        // have no parent in the books.
        world.control<StringGrid>("sgNabor")->setCurrentRow(1);
        ScriptedDialogs dialogs({{"расформировать набор " + sets.at(1), QMessageBox::Ok}, Created});
        world.control<QAction>("nClearNabor")->trigger();
        QCOMPARE(world.lastDocument().type, "DISAGGREGATION_DOCUMENT");
        QCOMPARE(world.stand.books.unit(goods.at(0))->parent, "");
    }

    void unsentSetsAreAskedAbout()
    {
        World world;
        const QStringList sets = world.openSets({world.boxed, world.boxed});
        // Exactly enough for both sets, so there is no question about unused codes in the script
        // below.
        world.loadGoods({rubber, pencil, pencil, rubber, pencil, pencil});
        const QString upload = world.folder.filePath("наборы.xml");
        {
            ScriptedDialogs dialogs({{checks.expected, QMessageBox::Cancel}, labelsSaved});
            world.press("sbCreateNabor");
        }
        // A spoiled pencil: its set has to do without it, and so can't be formed.
        world.state.codeTable.deleteRows(2, 2);
        // Row 0 was the first set and row 1 its first pencil, so the code taken out in row 2 was
        // its second pencil. No spare is left to replace it, so the set becomes an error and its
        // cells show GTINs again instead of codes.
        QCOMPARE(world.sets().text(0, 3), "ОШИБКА");
        QCOMPARE(world.sets().text(0, 6), pencil);
        // One and not two, because the set that has become an error isn't counted.
        const QString unsent = "Наборы сформированы, но не отправлены: 1 шт.";
        {
            // Cancel keeps the tab open and Discard lets it close. The last answer is for opening
            // another file: after Cancel the formed sets must still be there, since they are sent
            // below.
            ScriptedDialogs dialogs({{unsent, QMessageBox::Cancel},
                                     {unsent, QMessageBox::Discard},
                                     {unsent, QMessageBox::Cancel}});
            QVERIFY(!world.tab.mayClose());
            QVERIFY(world.tab.mayClose());
            world.tab.openSetCodes({world.folder.filePath("наборы.csv")});
        }
        world.stand.monitoring.findErrorsInNext({"Код не найден"});
        {
            // A created document can still be rejected, and its set then counts as unsent again.
            // That is why closing asks once more after sending, and Save leads on to the file
            // dialog.
            ScriptedDialogs dialogs({Sends,
                                     Created,
                                     {"распечатать этикетки?", QMessageBox::Cancel},
                                     {"отклонены ГИС МТ: " + sets.at(1), QMessageBox::Ok},
                                     {unsent, QMessageBox::Save},
                                     {"Сохранение файла формирования", QStringList(upload)},
                                     {"успешно записан", QMessageBox::Ok}});
            world.press("sbSaveGIS");
            QVERIFY(world.tab.mayClose());
        }
        // Only the set that could be formed is in the document; the one without its second pencil
        // is left out.
        const QByteArray document = world.lastDocument().content;
        QVERIFY(document.contains(sets.at(1).toLatin1()));
        QVERIFY(!document.contains(sets.at(0).toLatin1()));
        // Writing the upload file settles the matter, so closing asks nothing now and no script is
        // needed.
        QVERIFY(world.tab.mayClose());
    }

    void usedSetCodesGetNoOtherGoods()
    {
        World world;
        const QStringList sets = world.openSets({world.boxed});
        // Each call loads newly emitted goods, so the second one puts other pencils and another
        // rubber into the same set code.
        const auto form = [&] {
            world.loadGoods({rubber, pencil, pencil});
            ScriptedDialogs dialogs({{checks.expected, QMessageBox::Cancel}, labelsSaved});
            world.press("sbCreateNabor");
        };
        form();
        {
            ScriptedDialogs dialogs(
                {Sends, Created, {"распечатать этикетки?", QMessageBox::Cancel}});
            world.press("sbSaveGIS");
        }
        const QStringList goods = world.stand.books.unit(sets.first())->children;
        QCOMPARE(goods.size(), 3);

        // The set has been sent, so opening the file again needs no answer about unsent sets.
        world.tab.openSetCodes({world.folder.filePath("наборы.csv")});
        form();
        // The set code was sent with other contents before, and no other set remains to be sent.
        // The books must therefore keep the first goods, and the count of documents stays at 1.
        ScriptedDialogs dialogs({{"с другим составом, нужен другой код упаковки: " + sets.first() +
                                      "\r\nОтправлять нечего",
                                  QMessageBox::Ok}});
        world.press("sbSaveGIS");
        QCOMPARE(world.stand.books.unit(sets.first())->children, goods);
        QCOMPARE(world.documentsSent(), 1);
    }

    /// Whoever wants the check learns in time what the operator would refuse.
    void uncheckedCodesFormNoSets()
    {
        World world;
        world.state.group.select("ОДЕЖДА ( 1 СЛОЙ, ДЕТСКАЯ)");
        const QStringList sets = world.openSets({world.boxed});
        // The goods are applied but not in circulation. Besides the message, the tab then asks for
        // the introduction and names the kind wanted.
        world.loadGoods({rubber, pencil, pencil}, "APPLIED");
        QSignalSpy introduction(&world.tab, &SetsTab::introductionWanted);
        {
            ScriptedDialogs dialogs({checks, {"Введите коды в оборот", QMessageBox::Ok}});
            world.press("sbCreateNabor");
        }
        QCOMPARE(introduction.value(0), QVariantList{"Маркировка остатков"});
        world.loadGoods({rubber, pencil, pencil});
        // "answered" is the number of requests that get through before one fails with 500. At 0
        // the first request fails; at 1 the first is let through and the second fails, which gives
        // a different message. Sets must not be formed on half an answer.
        for (const int answered : {0, 1}) {
            if (answered > 0)
                world.stand.server.disturbNext("/api/v3/true-api/cises/info",
                                               PracticeServer::Trouble::None);
            world.stand.server.answerNext("/api/v3/true-api/cises/info", {500, "{}"});
            ScriptedDialogs dialogs(
                {checks, {answered ? u"ОШИБКА (500)"_qs : u"500"_qs, QMessageBox::Ok}});
            world.press("sbCreateNabor");
        }
        // The goods are fine by now, so it is the status of the set itself that makes the user
        // wait.
        world.stand.books.setStatus(sets.first(), "EMITTED");
        {
            ScriptedDialogs dialogs({checks, {"Подождите пару минут", QMessageBox::Ok}});
            world.press("sbCreateNabor");
        }
        // None of the attempts has formed anything: the table still holds the loaded goods and not
        // labels, and there is no button for sending.
        QCOMPARE(world.state.codeTable.SourceKind(), TableSource::CZ);
        QVERIFY(world.control("sbSaveGIS")->isHidden());
    }

    void unusedCodesAreNeverLost()
    {
        World world;
        world.openSets({world.boxed});
        world.loadGoods({rubber, pencil, pencil, pencil});
        // A file in place of the folder makes it impossible to write there. One pencil is left
        // over from the set, and as its code can't be saved, forming stops before the table is
        // replaced: all four rows remain.
        QVERIFY(writeWholeFile(world.folder.filePath("Logs"), "no folder"));
        ScriptedDialogs dialogs({{"Не удалось сохранить коды", QMessageBox::Ok}});
        world.press("sbCreateNabor");
        QCOMPARE(world.state.codeTable.rows(), 4);
    }

    void catalogueTellsWhatIsNoSet()
    {
        World world;
        // The messages differ by call, but each time the file holds one code, written without its
        // check part.
        const auto open = [&world](const QList<ScriptedDialogs::Answer> &messages,
                                   const QString &gtin) {
            const QString name = world.folder.filePath("коды.txt");
            writeWholeFile(name, codeOf(gtin, 1).identifier.toUtf8());
            ScriptedDialogs dialogs(messages);
            world.tab.openSetCodes({name});
        };
        // The catalogue knows the pencil but not as a set, so its code doesn't get into the grid.
        open({{"отсутствуют КИН", QMessageBox::Ok}}, pencil);
        QVERIFY(world.sets().isEmpty());
        // The server's prepared answer takes the place of the stored card: it is a set, but names
        // no goods to put in.
        world.stand.server.answerNext(
            catalogue,
            {200, quoted("{'result':[{'is_set':true,'good_name':'N','set_gtins':[]}]}")});
        open({{"в карточках которых не указаны вложенные", QMessageBox::Ok}}, world.boxed);
        // Without an answer from the catalogue the code does stay in the grid, marked as an error,
        // and the button for forming sets is hidden.
        world.stand.server.disturbNext(catalogue, PracticeServer::Trouble::HangUp);
        open({{"каталог", QMessageBox::Ok}}, world.boxed);
        QCOMPARE(world.sets().row(0).mid(3), QStringList({"ОШИБКА", "Не найден"}));
        QVERIFY(world.control("sbNaborCode")->isHidden());
        // Without a session the cards can't be requested, which has a message of its own,
        // different from that of a broken connection.
        world.state.session.drop();
        open({{"Невозможно получить информацию по КИН", QMessageBox::Ok}}, world.boxed);
        ScriptedDialogs dialogs({{"Не удалось открыть файл", QMessageBox::Ok}});
        world.tab.openSetCodes({world.folder.filePath("нет.csv")});
    }
};

REGISTER_TEST(TestSets)
#include "test_sets.moc"
