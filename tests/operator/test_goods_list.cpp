/*
 * Checks the list of product cards on its way from the service's JSON to the journal: which cards
 * become rows, how the list is saved and read back, and what a request does when the server fails
 * or answers in part. A request first takes the GTINs and then asks for their descriptions in
 * batches. The network tests use a PracticeCompany, whose server answers from its books unless
 * answerNext() has queued other replies, so these have to be queued before the request that is to
 * meet them. Questions to the user are answered by a ScriptedDialogs object, which must exist
 * before the call that asks.
 */
#include "test_registry.h"

#include "card_query_panel.h"
#include "file_faults.h"
#include "goods_request.h"
#include "gtin_list.h"
#include "journal.h"
#include "order_table.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "text.h"

#include <QElapsedTimer>
#include <QLabel>
#include <QPushButton>
#include <QSignalSpy>

namespace
{
const QString gtinPath = "/api/v4/true-api/product/gtin";
const QString infoPath = "/api/v4/true-api/product/info";
const QString cardSearchPath = "/api/v3/product/search";

// Pads to 14 digits: 1001 becomes 00000000001001, the text that cardsComeInBatches() expects in
// the last batch.
QString gtinOf(int number)
{
    return QString::number(number).rightJustified(14, '0');
}

// The result refers into what productGroups() returns, so that container has to outlive the call.
const ProductGroup &groupOf(const QString &word)
{
    for (const ProductGroup &group : productGroups()) {
        if (word == group.key)
            return group;
    }
    // qFatal() ends the whole run, so a mistyped key can't pass for a group that lists nothing.
    qFatal("There is no such group");
}

// Takes the GTIN from column 1; column 0 is kept for the row number, which goodsRows() leaves
// empty.
QStringList listed(const std::vector<GridModel::Row> &rows)
{
    QStringList gtins;
    for (const GridModel::Row &row : rows)
        gtins << row.value(1);
    return gtins;
}
} // namespace

class TestGoodsList : public QObject
{
    Q_OBJECT

private slots:
    void tyresHaveTheirColumns()
    {
        // One card for each status that matters: published, draft and archived. The first mixes
        // JSON numbers (205, 55, 5) with strings, and both kinds must come out as plain text.
        const Json answer = *parseJson(R"({"results":[
            {"gtin":"1","name":"Шина","brand":"Б","model":"М","tireSectionWidth":205,
             "heightWidthRatio":55,"rimDiameter":"R16","seasonality":"ЛЕТО",
             "frameConstructionType":"РАДИАЛЬНАЯ","frameSealingType":"БЕСКАМЕРНАЯ",
             "speedCategory":"V","tireLoadIndex":"91","inn":"77","tnVedCode":"4011",
             "tnVedCode10":"4011100009","goodStatus":"published","id":5,
             "isTechGtin":true,"isSet":true},
            {"gtin":"2","goodStatus":"draft"}, {"gtin":"3","goodStatus":"archived"}]})");
        const ProductGroup &tyres = groupOf("tires");
        const auto rows = goodsRows(answer, tyres, Cards::Published);
        QCOMPARE(rows.size(), 1u);
        // Cells are compared by position, so a column that is added or moved has to change here
        // and in the titles below alike: both have 19 entries. The card is marked both as
        // technical and as a set, and the last cell names the technical mark alone.
        QCOMPARE(rows.front().join('|'),
                 "|1|Шина|Б|М|205|55|R16|ЛЕТО|РАДИАЛЬНАЯ|БЕСКАМЕРНАЯ|V|91|77|4011|4011100009|"
                 "published|5|Техническая карточка");
        QCOMPARE(goodsTitles(tyres).join('|'),
                 "№|GTIN|Наименование товара|Товарный знак|Модель|Ширина профиля|"
                 "% высоты к ширине|D обода|Сезонность|Конструкция|Герметизация|"
                 "Категория скорости|Индекс нагрузки|ИНН произв.|ТН ВЭД|ТН ВЭД 10|Статус|"
                 "Id товара|Признак");
        // Cards::All adds the draft to the published card, but the archived one stays out.
        QCOMPARE(listed(goodsRows(answer, tyres, Cards::All)), QStringList({"1", "2"}));
    }

    // Each row gives one card's group number, its four-digit code and its ten-digit code, and
    // whether the group may list it. Some groups share a number (lp and lp3v are both 1), so the
    // codes have to tell their goods apart.
    void groupsListOnlyTheirGoods_data()
    {
        QTest::addColumn<QString>("group");
        QTest::addColumn<QString>("productGroupId");
        QTest::addColumn<QString>("customsGroup");
        QTest::addColumn<QString>("customsCode");
        QTest::addColumn<bool>("isListed");
        QTest::newRow("clothes") << "lp"
                                 << "1"
                                 << "6101"
                                 << "" << true;
        QTest::newRow("clothes by code") << "lp"
                                         << "1"
                                         << ""
                                         << "6302100001" << true;
        // When both codes are given, the short one decides here: 6109 is refused although the long
        // code begins with 6101.
        QTest::newRow("no clothes") << "lp"
                                    << "1"
                                    << "6109"
                                    << "6101000000" << false;
        // The customs code fits, but the group number 2 is not that of lp, and that is enough to
        // refuse the card.
        QTest::newRow("clothes of another group") << "lp"
                                                  << "2"
                                                  << "6101"
                                                  << "" << false;
        QTest::newRow("underwear") << "lp3v"
                                   << "1"
                                   << ""
                                   << "6109100000" << true;
        QTest::newRow("work gloves") << "lp3v"
                                     << "1"
                                     << ""
                                     << "4203210000" << true;
        QTest::newRow("belts") << "lp3v"
                               << "1"
                               << ""
                               << "4203100009" << false;
        // Unlike lp, this group doesn't accept the four-digit code alone: 6109 without a ten-digit
        // code is refused, while 6109100000 above is listed.
        QTest::newRow("underwear without code") << "lp3v"
                                                << "1"
                                                << "6109"
                                                << "" << false;
        QTest::newRow("toys") << "toys"
                              << "27"
                              << ""
                              << "9503002100" << true;
        // Shares its first five digits with the toys above, so a comparison by the four digits
        // 9503 would wrongly let it in.
        QTest::newRow("no toys") << "toys"
                                 << "27"
                                 << ""
                                 << "9503001009" << false;
        QTest::newRow("oil") << "autofluids"
                             << "43"
                             << ""
                             << "2710198200" << true;
        QTest::newRow("car parts") << "autofluids"
                                   << "43"
                                   << ""
                                   << "8708000000" << false;
        // The code "1" begins no real customs heading that the group could ask for, so the group
        // number alone must be enough here.
        QTest::newRow("any supplement") << "bio"
                                        << "9"
                                        << ""
                                        << "1" << true;
        QTest::newRow("shoes") << "shoes"
                               << "2"
                               << ""
                               << "6403" << true;
        QTest::newRow("shampoo") << "chemistry"
                                 << "35"
                                 << ""
                                 << "3305100000" << true;
        QTest::newRow("antiseptics are no cosmetics") << "chemistry"
                                                      << "35"
                                                      << ""
                                                      << "3304990000" << false;
    }
    void groupsListOnlyTheirGoods()
    {
        QFETCH(QString, group);
        QFETCH(QString, productGroupId);
        QFETCH(QString, customsGroup);
        QFETCH(QString, customsCode);
        // The card is published, so a refusal can come from the group number or the codes but not
        // from the status.
        const Json card = {{"gtin", "1"},
                           {"goodStatus", "published"},
                           {"productGroupId", productGroupId},
                           {"tnVedCode", customsGroup},
                           {"tnVedCode10", customsCode}};
        const auto rows =
            goodsRows({{"results", Json::array({card})}}, groupOf(group), Cards::Published);
        QTEST(rows.size() == 1, "isListed");
    }

    void savedListComesBack()
    {
        const QTemporaryDir folder;
        const QString name = folder.filePath("Gtin_tires_1.txt");
        // A callable, because the same save is run twice: by FileFaults, which needs to start it
        // itself, and then once more for the file that is read below.
        const auto save = [&] {
            return writeGtinList(
                name, {"№", "GTIN", "Наименование товара"},
                {{"", "1", "Шина \"Лето\"; 16\nдюймов", ""}, {"", "2", "R16", "a"}});
        };
        QCOMPARE(FileFaults::whatGetsLost(name, save), "");
        QVERIFY(save());
        QFile file(name);
        // Opened without QIODevice::Text, so that the \r\n line ends are compared as they were
        // written.
        QVERIFY(file.open(QIODevice::ReadOnly));
        // Saving fills the empty first column with 1 and 2, writes an inner quote as &quot; and
        // turns the line break into a space. Cells with spaces are put in quotes, while R16 stays
        // bare. The quotes also keep the semicolon after Лето from starting a new cell.
        QCOMPARE(fromWindows1251(file.readAll()),
                 "№;GTIN;\"Наименование товара\"\r\n"
                 "1;1;\"Шина &quot;Лето&quot;; 16 дюймов\";\r\n2;2;R16;a\r\n");
        const auto rows = readGtinList(name);
        // The titles come back as row 0, so two goods make three rows. The quotes are restored on
        // reading, but the line break remains a space.
        QCOMPARE(rows.size(), 3u);
        QCOMPARE(rows.at(1), GridModel::Row({"1", "1", "Шина \"Лето\"; 16 дюймов", ""}));
        // There is no folder "none", and the failure has to be reported by the result.
        QVERIFY(!writeGtinList(folder.filePath("none/list.txt"), {}, {}));
    }

    void cardsComeInBatches()
    {
        PracticeCompany company;
        company.signIn();
        // One card more than a batch of 1000 holds, so the descriptions need a second batch with a
        // single GTIN.
        for (int i = 1; i <= 1001; ++i)
            company.stand.books.addCard({.gtin = gtinOf(i), .name = "Шина"});
        company.stand.server.answerNext(infoPath, {500, ""}, 2); // a part is asked for three times
        const GoodsList list = requestGoods(nullptr, company.exchange, Cards::Published);
        QCOMPARE(list.message, "");
        QCOMPARE(list.rows.size(), 1001u);
        const QList<PracticeRequest> batches = company.stand.server.requests(infoPath);
        // The first batch takes three requests, two refused with 500 and one answered, and the
        // second batch takes one.
        QCOMPARE(batches.size(), 4);
        QCOMPARE(batches.last().body, R"({"gtins":["00000000001001"]})");
        // The last request for GTINs asks for page 0 with a limit equal to the number of cards,
        // 1001.
        QCOMPARE(company.stand.server.requests(gtinPath).last().target,
                 gtinPath.toLatin1() + "?includeSubaccount=false&limit=1001&page=0&pg=tires");

        // Half a list must not take the place of a whole one, nor one that was found otherwise.
        const QString file = gtinListFile(company.state);
        // A server error and an unreadable answer while descriptions are asked for, then a server
        // error at the first step. Each reply is queued three times, as often as a part is asked
        // for, so that a retry can't bring the list through.
        const std::pair<QString, PracticeReply> failures[] = {
            {infoPath, {500, ""}}, {infoPath, {200, "<html>"}}, {gtinPath, {500, ""}}};
        for (const auto &[path, reply] : failures) {
            company.stand.server.answerNext(path, reply, 3);
            const GoodsList none = requestGoods(nullptr, company.exchange, Cards::Published);
            QVERIFY(none.rows.empty());
            QVERIFY(!none.message.isEmpty());
            // The saved file still has its 1001 goods and the row of titles.
            QCOMPARE(readGtinList(file).size(), 1002u);
        }

        // What has come is shown all the same.
        company.stand.server.answerNext(
            infoPath, {200, R"({"results":[{"gtin":"1","goodStatus":"published"}]})"});
        // The first batch was answered with one card of its 1000, and this refuses the second. It
        // is queued once and must not be retried: a second attempt would be answered from the
        // books and add card 1001, making two rows.
        company.stand.server.answerNext(infoPath, {403, ""});
        const GoodsList part = requestGoods(nullptr, company.exchange, Cards::Published);
        QCOMPARE(part.rows.size(), 1u);
        QVERIFY(
            part.message.endsWith("Это не всё: получено 1. Повторите запрос. Список не сохранён"));
        QCOMPARE(readGtinList(file).size(), 1002u);

        // Whoever asks again too early is refused again.
        company.stand.server.answerNext(gtinPath, {429, "", {"Retry-After: 1"}});
        // Retry-After is in seconds, so the request has to wait at least 1000 ms before it asks
        // again and gets the whole list.
        QElapsedTimer time;
        time.start();
        QCOMPARE(requestGoods(nullptr, company.exchange, Cards::Published).rows.size(), 1001u);
        QVERIFY(time.elapsed() >= 1000);
    }

    void aCardThatIsNotDescribedStaysInTheSavedList()
    {
        PracticeCompany company;
        company.signIn();
        for (int i = 1; i <= 3; ++i)
            company.stand.books.addCard({.gtin = gtinOf(i), .name = "Шина"});
        QCOMPARE(requestGoods(nullptr, company.exchange, Cards::Published).rows.size(), 3u);

        // Queues an answer that describes one card, whatever was asked for. A few GTINs fit in one
        // batch, so one reply is enough.
        const auto describeOnly = [&](const QString &gtin) {
            const Json card = {{"gtin", gtin}, {"goodStatus", "published"}, {"name", "Новая"}};
            company.stand.server.answerNext(infoPath,
                                            {200, toBytes({{"results", Json::array({card})}})});
            return requestGoods(nullptr, company.exchange, Cards::Published);
        };
        const QString file = gtinListFile(company.state);
        // Cards 1 and 3 are missing from the answer but are in the saved file, and are taken from
        // there. The list counts as complete: three rows, no message, and four rows in the file
        // with the titles.
        const GoodsList list = describeOnly(gtinOf(2));
        QCOMPARE(list.message, "");
        QCOMPARE(list.rows.size(), 3u);
        QCOMPARE(readGtinList(file).size(), 4u);

        company.stand.books.addCard({.gtin = gtinOf(4), .name = "Шина"});
        // Card 4 is neither described nor saved before, so it is the one card that the remark
        // counts. Cards 1 and 3 again come from the file.
        const QString remark = describeOnly(gtinOf(2)).message;
        QVERIFY(remark.contains("не описал карточек: 1. Это не всё"));
        QCOMPARE(readGtinList(file).size(), 4u);

        // Tomorrow the list doesn't look complete either, nor when cards are added to it.
        std::vector<GridModel::Row> rows = readGtinList(file);
        // A copy, not a reference, because the row is erased before the titles are written.
        // Without the erasure the titles would be saved a second time as goods.
        const QStringList titles = rows.front();
        QCOMPARE(titles, list.titles);
        rows.erase(rows.begin());
        QVERIFY(writeGtinList(file, titles, rows));
        // This journal had no part in the request, yet it must show the same remark after the file
        // was written anew.
        Journal journal(company.state);
        journal.showSavedGoods();
        QCOMPARE(journal.findChild<QLabel *>("lbRemark")->text(), remark);
        // Now the books describe all four cards, so the request has nothing to remark on, and the
        // remark at the saved list must go as well.
        QCOMPARE(requestGoods(nullptr, company.exchange, Cards::Published).message, "");
        journal.showSavedGoods();
        QCOMPARE(journal.findChild<QLabel *>("lbRemark")->text(), "");
    }

    void tensOfThousandsAreAskedAbout()
    {
        PracticeCompany company;
        company.signIn();
        const PracticeReply total{200, R"({"total":25000,"results":[{"gtin":"1"}]})"};
        company.stand.books.addCard({.gtin = "1", .name = "Шина"});
        const QString question = "У Вас описано более 10 000 GTIN ( Всего 25000 )";
        // The first request tells the total. Yes then fetches 25000 in pages of 10000, three more
        // requests and so 4; No fetches one page, so 2; Cancel stops after the first.
        const std::pair<QMessageBox::StandardButton, int> cases[] = {
            {QMessageBox::Yes, 4}, {QMessageBox::No, 2}, {QMessageBox::Cancel, 1}};
        for (const auto &[answer, requests] : cases) {
            company.stand.server.forgetRequests();
            company.stand.server.answerNext(gtinPath, total, requests);
            const ScriptedDialogs dialogs({{question, answer}});
            const GoodsList list = requestGoods(nullptr, company.exchange, Cards::Published);
            QCOMPARE(company.stand.server.requests(gtinPath).size(), requests);
            // Each page holds the same single card, and repeats aren't merged, so there are as
            // many rows as pages: 3, 1 or 0.
            QCOMPARE(int(list.rows.size()), requests - 1);
            // Only the answer No leaves a list that is knowingly cut short; Cancel gives no list
            // that could be called incomplete.
            QCOMPARE(list.message.contains("Это не всё"), answer == QMessageBox::No);
            QVERIFY(company.stand.server.requests(cardSearchPath).isEmpty());
        }
    }

    void draftsComeBySearch()
    {
        PracticeCompany company;
        company.signIn();
        // The same draft is asked for twice: a request for published cards reports that there are
        // none, and one for all cards finds it.
        company.stand.books.addCard({.gtin = "1", .name = "Шина", .status = "draft"});
        QCOMPARE(requestGoods(nullptr, company.exchange, Cards::Published).message,
                 "У Вас нет опубликованных карточек для товарной группы ШИНЫ И ПОКРЫШКИ");
        QCOMPARE(requestGoods(nullptr, company.exchange, Cards::All).rows.size(), 1u);
    }

    void buttonShowsAndKeepsTheList()
    {
        PracticeCompany company;
        // The journal and the order table are declared before the panel that is given them, so
        // they are destroyed after it.
        Journal journal(company.state);
        OrderTable orders;
        CardQueryPanel panel({company.exchange, journal, orders});
        auto *button = panel.findChild<QPushButton *>("sbGetGtin");
        {
            // Nobody has signed in yet, so the click must end with this message. The block ends
            // the script before the next click, which should ask nothing.
            const ScriptedDialogs dialogs(
                {{"Для получения списка GTIN нужен ИНН собственника.", QMessageBox::Ok}});
            button->click();
        }
        company.signIn();
        company.stand.books.addCard({.gtin = "04601234567893", .name = "Шина \"Лето\""});
        button->click();
        QCOMPARE(journal.mode(), ZakazGridMode::GTIN);
        QCOMPARE(journal.list().text(0, 2), "Шина \"Лето\"");

        // The table is emptied and the requests are forgotten, so that what is checked below comes
        // from the second click alone.
        journal.ClearZakazGrid();
        company.stand.server.forgetRequests();
        // No declines a new request: the list has to come back from the saved file without a
        // single call to the server.
        const ScriptedDialogs dialogs(
            {{"Для Вашего ИНН уже есть сохраненные GTIN", QMessageBox::No}});
        button->click();
        QCOMPARE(journal.list().text(0, 2), "Шина \"Лето\"");
        QVERIFY(company.stand.server.requests().isEmpty());
    }
};

// The class has Q_OBJECT in a .cpp file, so its .moc has to be included after the class.
REGISTER_TEST(TestGoodsList)
#include "test_goods_list.moc"
