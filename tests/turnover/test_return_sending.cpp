/*
 * Checks returns of goods into circulation, first as plain documents and then through the tab. The
 * document tests compare the JSON and the upload file as a whole, so the order of members, the
 * escaping and the line ends count too. The tab tests run against a practice company: codes are
 * loaded, buttons pressed, dialogs answered by a script, and the result is read from the last
 * document, the code statuses or the table.
 */
#include "return_tab.h"

#include "practice_tab.h"
#include "quoted.h"
#include "return_document.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFile>
#include <QLineEdit>
#include <QTest>

namespace
{
const ScriptedDialogs::Answer agreedReturn = {"Все коды из таблицы будут возвращены в оборот",
                                              QMessageBox::Ok};
const QString soldPath = "/api/v4/true-api/receipt/list";
} // namespace

class TestReturnSending : public QObject
{
    Q_OBJECT

    struct World : PracticeTab<ReturnTab> {
        // Index 1 is the return of a remote sale. Whether the goods were paid for decides if a
        // primary document belongs to it, as the rows of documents_data() show.
        void returnRemoteSale(bool isPaid)
        {
            control<QComboBox>("cbTipDokReturn")->setCurrentIndex(1);
            control<QCheckBox>("cbCostRet")->setChecked(isPaid);
        }
    };

private slots:
    void documents_data()
    {
        QTest::addColumn<bool>("isRetail");
        QTest::addColumn<bool>("isPaid");
        QTest::addColumn<QString>("kind");
        QTest::addColumn<QString>("members");
        QTest::addColumn<QStringList>("lines");
        // quoted() turns single quotes into double ones, so this reads as JSON with an escaped
        // quote in the number. The file spells the same values otherwise: &quot; and &lt; in the
        // number, and 05.03.2026 instead of 2026-03-05.
        const QString paper = "'primary_document_date':'2026-03-05',"
                              "'primary_document_number':'7\\'<'";
        const QStringList paperLines = {
            "<primary_document_number>7&quot;&lt;</primary_document_number>",
            "<primary_document_date>05.03.2026</primary_document_date>"};
        QTest::newRow("shop")
            << true << true << "Кассовый чек" << paper + ",'primary_document_type':'RECEIPT'"
            << paperLines + QStringList{"<primary_document_type>RECEIPT</primary_document_type>"};
        // "Прочее" is the kind that carries a name of its own. The two formats order their members
        // differently: the JSON has the date before the number and the name before the type, the
        // file the reverse.
        QTest::newRow("remote, paid")
            << false << true << "Прочее"
            << "'paid':true," + paper +
                   ",'primary_document_custom_name':'Акт','primary_document_type':'OTHER'"
            << QStringList{"<paid>true</paid>"} + paperLines +
                   QStringList{"<primary_document_type>OTHER</primary_document_type>",
                               "<primary_document_custom_name>Акт</primary_document_custom_name>"};
        // The goods built in documents() do have a number, a date and a name here. None of them
        // may appear once the sale is unpaid.
        QTest::newRow("remote, not paid") << false << false << "Товарный чек"
                                          << "'paid':false" << QStringList{"<paid>false</paid>"};
    }
    void documents()
    {
        QFETCH(bool, isRetail);
        QFETCH(bool, isPaid);
        QFETCH(QString, kind);
        QFETCH(QString, members);
        QFETCH(QStringList, lines);
        const GoodsReturn goods = {
            .inn = "7700000016",
            .sale = isRetail ? GoodsReturn::Sale::Retail : GoodsReturn::Sale::Remote,
            .isPaid = isPaid,
            .document = {.kind = kind, .number = "7\"<", .date = {2026, 3, 5}, .name = "Акт"},
            .codes = {"A\"<", "B"}};
        const QString type = isRetail ? QString("RETAIL_RETURN") : QString("REMOTE_SALE_RETURN");
        // The members of the return are repeated in each product, not given once for the whole
        // document.
        const QString expected = "{'products_list':[{'ki':'A\\'<'," + members + "},{'ki':'B'," +
                                 members + "}],'return_type':'" + type +
                                 "','trade_participant_inn':'7700000016'}";
        QCOMPARE(turnoverDocument(goods).bytes, quoted(expected.toUtf8()));

        QStringList file = {"<return version=\"1\">",
                            "    <trade_participant_inn>7700000016</trade_participant_inn>",
                            "    <return_type>" + type + "</return_type>", "    <products_list>"};
        // A code goes into a CDATA section with its quote and angle bracket unescaped, while the
        // values in the other lines are escaped.
        for (const QString &code : goods.codes) {
            file << "        <product>"
                 << "            <ki><![CDATA[" + code + "]]></ki>";
            for (const QString &line : lines)
                file << "            " + line;
            file << "        </product>";
        }
        // The empty last entry makes join() end the file with a line break.
        file << "    </products_list>"
             << "</return>"
             << "";
        QCOMPARE(QString::fromUtf8(uploadFile(goods)), file.join("\r\n"));
    }

    void returnedGoodsCirculateAgain()
    {
        World world;
        world.loadCodes({"RETIRED"});
        {
            ScriptedDialogs dialogs({{"Вы не указали номер", QMessageBox::Ok}});
            world.press("sbReturn");
        }
        // The number sign and the blank are not part of the number: the document sent below holds
        // "7".
        world.control<QLineEdit>("edDokNumberReturn")->setText("№ 7");
        world.control<QComboBox>("cbVidDokReturn")->setCurrentText("Прочее");
        {
            ScriptedDialogs dialogs({{"Вы не указали наименование", QMessageBox::Ok}});
            world.press("sbReturn");
        }
        // Neither of the refused presses has sent anything: first the number was lacking, then the
        // name that "Прочее" requires.
        QVERIFY(world.lastDocument().id.isEmpty());
        world.control<QLineEdit>("edNameDokRet")->setText("Акт");
        ScriptedDialogs dialogs({agreedReturn, {"успешно создан", QMessageBox::Cancel}});
        world.press("sbReturn");
        QCOMPARE(world.lastDocument().type, "LP_RETURN");
        QVERIFY(world.lastDocument().content.contains(R"("primary_document_number":"7")"));
        QCOMPARE(world.statuses(), QStringList("INTRODUCED"));
    }

    void unpaidGoodsNeedNoDocument()
    {
        World world;
        world.loadCodes({"RETIRED"});
        world.returnRemoteSale(false);
        const QString path = world.folder.filePath("возврат.xml");
        // One script serves both buttons in the order of their dialogs. No number has been
        // entered, and for an unpaid remote sale none is asked for.
        ScriptedDialogs dialogs({agreedReturn,
                                 {"успешно создан", QMessageBox::Cancel},
                                 {"Сохранение файла для возврата", QStringList(path)},
                                 {"успешно записан в файл  " + path, QMessageBox::Ok}});
        world.press("sbReturn");
        QCOMPARE(world.statuses(), QStringList("INTRODUCED"));
        world.press("sbReturnXML");
        QVERIFY(QFile::exists(path));
    }

    void soldCodesComeIntoTheTable()
    {
        World world;
        // The first item is complete: its status is translated and its time cut to the day. The
        // second has an empty 'uit', so 'uitu' supplies the code, and its date can't be read, so
        // the text is kept as it came.
        world.stand.server.answerNext(
            soldPath,
            {200, quoted("{'results':["
                         "{'uit':'A','status':'RETIRED','productName':'Шина','ownerName':'Колесо',"
                         "'ownerInn':'7700000016','lastStatusChangeDate':'2026-03-05T10:00:00Z'},"
                         "{'uit':'','uitu':'B','lastStatusChangeDate':'вчера'}]}")});
        world.loadCodes({"EMITTED"});
        world.press("sbSale");
        // A reference, so the checks further down see what the later presses do to the same table.
        const CodeTable &table = world.state.codeTable;
        QCOMPARE(table.row(0), GridModel::Row({"1", "A", "", "ВЫБЫЛ", "", "Шина", "Колесо",
                                               "7700000016", "05.03.2026"}));
        QCOMPARE(table.text(1, CodeTable::Identifier), "B");
        QCOMPARE(factsOf(table, 1).receiptDate, "вчера");
        QCOMPARE(world.stand.server.requests(soldPath).value(0).target,
                 "/api/v4/true-api/receipt/list?limit=10000&order=DESC&orderColumn=docDate&"
                 "pageDir=NEXT&pg=tires");

        // Only an answer takes the codes away.
        world.stand.server.answerNext(soldPath, {500, "{}"});
        // The queued answers are used up one per press. The error 500 and the page that isn't JSON
        // leave both rows in place, while the valid answer with an empty list clears the table.
        world.stand.server.answerNext(soldPath, {200, "<html>"});
        world.stand.server.answerNext(soldPath, {200, quoted("{'results':[]}")});
        world.returnRemoteSale(true);
        {
            ScriptedDialogs dialogs({{"Ошибка получения кодов маркировки (500)", QMessageBox::Ok},
                                     {"", QMessageBox::Ok}});
            world.press("sbSale");
            world.press("sbSale");
        }
        QCOMPARE(table.rows(), 2);
        ScriptedDialogs dialogs(
            {{"Коды маркировки проданные дистанционно отсутствуют", QMessageBox::Ok}});
        world.press("sbSale");
        QVERIFY(table.isEmpty());
    }
};

REGISTER_TEST(TestReturnSending)
#include "test_return_sending.moc"
