#include "test_registry.h"

#include "code_grid.h"
#include "code_information.h"
#include "code_status.h"
#include "code_status_check.h"
#include "operator_exchange.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "scripted_dialogs.h"
#include "test_state.h"

namespace
{
const QString gtin = "04601234567893";
const QString infoPath = "/api/v3/true-api/cises/info";

QString identifier(int number)
{
    return "01" + gtin + "21" + QString::number(number).rightJustified(13, '0');
}
} // namespace

class TestCodeStatus : public QObject
{
    Q_OBJECT

    struct World {
        World()
        {
            stand.server.writeHosts(state->settings);
            state->session.accept(stand.signIn.giveBearerToken(PracticeInn));
            grid.setTable(table);
        }

        void load(const QStringList &identifiers, TableSource source = TableSource::CZ)
        {
            std::vector<GridModel::Row> rows;
            for (const QString &text : identifiers)
                rows.push_back({"", text, "check"});
            table.load(
                std::move(rows),
                codeLayout(isMarketplace(source) ? TableContent::Sales : TableContent::Codes),
                source);
        }
        /// That many codes in circulation.
        void load(int count)
        {
            QStringList identifiers;
            for (int i = 0; i < count; ++i) {
                identifiers << identifier(i);
                stand.books.enter({.cis = identifier(i),
                                   .checkPart = {},
                                   .gtin = gtin,
                                   .ownerInn = PracticeInn,
                                   .producerInn = PracticeInn,
                                   .status = "INTRODUCED"});
            }
            load(identifiers);
        }
        bool check() { return checkCodeStatus(nullptr, exchange); }
        /// The statuses from top to bottom, each with the number of rows that have it in a run.
        QString runs() const
        {
            QStringList found;
            int length = 0;
            for (int row = 0; row < table.rows(); ++row) {
                ++length;
                const QString text = table.text(row, 3) + "|" + table.text(row, 4);
                if (row + 1 < table.rows() &&
                    text == table.text(row + 1, 3) + "|" + table.text(row + 1, 4))
                    continue;
                found << QString::number(length) + " " + text;
                length = 0;
            }
            return found.join(", ");
        }

        TestState test;
        PracticeOperator stand;
        std::unique_ptr<ProgramState> state = test.start();
        CodeTable &table = state->codeTable;
        OperatorExchange exchange{*state};
        CodeGrid grid;
    };

    std::unique_ptr<World> m_world;

private slots:
    void init() { m_world = std::make_unique<World>(); }
    void cleanup() { m_world.reset(); }

    void tableShowsWhatTheServiceKnows()
    {
        m_world->load({identifier(1), identifier(2), identifier(3), identifier(1)});
        m_world->stand.server.answerNext(infoPath, {200, R"([
            {"cisInfo":{"cis":"0104601234567893210000000000002","status":"RETIRED",
                "parent":"1234567890123456789012345","withdrawReason":"RETAIL",
                "productName":"Шина","ownerInn":"7700000016","packageType":"UNIT",
                "emissionDate":"2024-03-05T10:15:00.000Z","child":["a","b"],
                "certDoc":[{"type":"CONFORMITY_DECLARATION","number":"Д-1","date":"2023-01-02"}]}},
            {"cisInfo":{"cis":"","requestedCis":"0104601234567893210000000000001",
                "status":"APPLIED","statusEx":"WAIT_REMARK"}},
            {"cisInfo":{"requestedCis":"0104601234567893210000000000003"},
                "errorMessage":"Не найден"}])"});
        QVERIFY(m_world->check());

        const CodeTable &table = m_world->table;
        QCOMPARE(m_world->runs(),
                 "1 НАНЕСЕН|Ожидает перемаркировку, 1 ВЫБЫЛ|Розничная продажа, 1 НЕ НАЙДЕН|, "
                 "1 НАНЕСЕН|Ожидает перемаркировку");
        QCOMPARE(table.row(1).mid(5),
                 QStringList({"Шина", "", "", "", "", "Единица товара (UNIT)", "", "7700000016", "",
                              "", "05.03.2024", "", "Декларация о соответствии", "Д-1",
                              "02.01.2023", "", "", "2"}));
        QCOMPARE(table.text(2, 5), "Не найден");
        QCOMPARE(table.columns(), 23);
        QCOMPARE(table.title(4), "Расширинный статус");
        QCOMPARE(table.title(17), "Разрешительный документ");
        QCOMPARE(table.title(6), ""); // an empty column is hidden
        QTRY_COMPARE(m_world->grid.columnWidth(6), -1);
        QVERIFY(m_world->grid.columnWidth(2) > 0);
    }

    void codeInAPackageIsToldSo()
    {
        m_world->load({identifier(1), identifier(2) + "longer"});
        m_world->stand.server.answerNext(infoPath, {200, R"([
            {"cisInfo":{"cis":"0104601234567893210000000000001","parent":"123456789012345678901234"}},
            {"cisInfo":{"cis":"0104601234567893210000000000002",
                "parent":"1234567890123456789012345"}}])"});
        QVERIFY(InfoRangeCISTrueApi(m_world->exchange, m_world->table, 0, 1).isFilled);
        QCOMPARE(m_world->table.text(0, 4), "УПАКОВАН! КИТУ=123456789012345678901234");
        QCOMPARE(m_world->table.text(1, 4), "УПАКОВАН! ATK=1234567890123456789012345");
    }

    void statusOfAShortCodeIsNotTakenForALongOne()
    {
        m_world->load({"12345", "1234"});
        m_world->stand.server.answerNext(
            infoPath, {200, R"([{"cisInfo":{"cis":"1234","status":"EMITTED"}}])"});
        QVERIFY(m_world->check());
        QCOMPARE(m_world->runs(), "1 НЕ НАЙДЕН|, 1 ЭМИТИРОВАН|");
    }

    void marketplaceKeepsItsColumns()
    {
        m_world->load({identifier(1)}, TableSource::WB);
        CodeTable &table = m_world->table;
        table.setText(0, table.needColumn(&CodeFacts::status), "ВЫБЫЛ"); // of an earlier check
        table.setText(0, table.column(&CodeFacts::receiptNumber), "чек 7");
        table.setText(0, table.column(&CodeFacts::country), "RU");
        const int receipts = table.column(&CodeFacts::receiptNumber);

        m_world->stand.server.answerNext(
            infoPath,
            {403, R"([{"cisInfo":{"cis":"0104601234567893210000000000001","productGroup":"tires"},
                      "errorMessage":"Чужой код"}])"});
        {
            ScriptedDialogs dialogs({{"Расшифровка ошибок в таблице", QMessageBox::Ok}});
            QVERIFY(!m_world->check());
        }
        QCOMPARE(factsOf(table, 0).status, "ERROR");
        QCOMPARE(factsOf(table, 0).extendedStatus, "Чужой код tires");
        const int explanation = table.column(&CodeFacts::extendedStatus);
        QCOMPARE(table.title(explanation), "Описание ошибки");

        m_world->stand.server.answerNext(infoPath, {200, R"([
            {"cisInfo":{"status":"INTRODUCED",
            "cis":"0104601234567893210000000000001","parent":"1","ownerInn":"7700000016",
            "productName":"Шина","productGroup":"tires","agentInn":"7700000023"}}])"});
        QVERIFY(m_world->check());
        const CodeFacts sale = factsOf(table, 0);
        QCOMPARE(QStringList({sale.status, sale.extendedStatus, sale.receiptNumber, sale.country,
                              sale.ownerInn, sale.productName, sale.productGroup, sale.agentInn}),
                 QStringList({"В ОБОРОТЕ", "УПАКОВАН", "чек 7", "RU", "7700000016", "Шина", "tires",
                              "7700000023"}));
        QCOMPARE(table.column(&CodeFacts::receiptNumber), receipts);
        QCOMPARE(table.title(explanation), "Расширинный статус");
    }

    /// What a file tells of the goods is printed and invoiced.
    void namesOfTheFileStay()
    {
        CodeTable &table = m_world->table;
        table.load({{"", identifier(1), "check", "Шина зимняя", gtin}},
                   codeLayout(TableContent::ProducerCodes), TableSource::CZ);
        m_world->stand.server.answerNext(infoPath, {200, R"([
            {"cisInfo":{"status":"INTRODUCED","cis":"0104601234567893210000000000001",
            "productName":"Шина 205/55","brand":"Снегирь"}}])"});
        QVERIFY(m_world->check());
        const CodeFacts facts = factsOf(table, 0);
        QCOMPARE(facts.productName + ", " + facts.brand + ", " + facts.status,
                 "Шина зимняя, Снегирь, В ОБОРОТЕ");
        QVERIFY(table.row(0).contains("Шина 205/55"));
    }

    void longTablesAreAskedInBatches()
    {
        m_world->load(1000);
        QVERIFY(m_world->check());
        QCOMPARE(m_world->stand.server.requests(infoPath).size(), 1);
        QCOMPARE(m_world->runs(), "1000 В ОБОРОТЕ|");

        m_world->stand.server.forgetRequests();
        m_world->load(1001);
        QVERIFY(m_world->check());
        QCOMPARE(m_world->runs(), "1001 В ОБОРОТЕ|");
        const QList<PracticeRequest> asked = m_world->stand.server.requests(infoPath);
        QCOMPARE(asked.size(), 2);
        QCOMPARE(asked.last().body, "[\"" + identifier(1000).toLatin1() + "\"]");
    }

    void refusedBatchIsNotTakenForUnknownCodes_data()
    {
        QTest::addColumn<QMessageBox::StandardButton>("answer");
        QTest::addColumn<QString>("runs");
        QTest::newRow("go on") << QMessageBox::Yes
                               << "1000 В ОБОРОТЕ|, 1000 ERROR|Статус не получен, 500 В ОБОРОТЕ|";
        QTest::newRow("stop") << QMessageBox::No << "1000 В ОБОРОТЕ|, 1500 ERROR|Статус не получен";
    }

    void refusedBatchIsNotTakenForUnknownCodes()
    {
        QFETCH(QMessageBox::StandardButton, answer);
        m_world->load(2500);
        m_world->stand.server.disturbNext(infoPath, PracticeServer::Trouble::None);
        m_world->stand.server.answerNext(infoPath, {500, "{}"});
        ScriptedDialogs dialogs({{"ОШИБКА 500\r\nНе удалось проверить статус 1000 кодов\r\n"
                                  "Продолжить проверку?",
                                  answer}});
        QVERIFY(!m_world->check());
        QTEST(m_world->runs(), "runs");
        QCOMPARE(m_world->table.columns(), 23);
    }

    void silenceStopsTheCheck()
    {
        m_world->load(2500);
        m_world->stand.server.disturbNext(infoPath, PracticeServer::Trouble::None);
        m_world->stand.server.disturbNext(infoPath, PracticeServer::Trouble::HangUp);
        ScriptedDialogs dialogs({{"Сервер Честного знака не доступен", QMessageBox::Ok}});
        QVERIFY(!m_world->check());
        QCOMPARE(m_world->runs(), "1000 В ОБОРОТЕ|, 1500 |");
    }

    void failureIsExplained_data()
    {
        QTest::addColumn<QString>("code");
        QTest::addColumn<int>("reply");
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QStringList>("messages");
        const QString good = identifier(1);
        const QString empty = "Получен пустой ответ на запрос. Возможно не подключена ЭЦП";
        QTest::newRow("no body") << good << 200 << QByteArray() << QStringList(empty);
        QTest::newRow("no results") << good << 200 << QByteArray("[]") << QStringList(empty);
        QTest::newRow("the service's words")
            << good << 401 << QByteArray(R"({"error_message":"Токен просрочен"})")
            << QStringList({"Ошибка (401): Токен просрочен",
                            "Ошибка 401 получения информации о кодах. Попробуйте позже"});
        QTest::newRow("words instead of a table")
            << good << 403 << QByteArray(R"({"error_message":"Нет доступа"})")
            << QStringList("Ошибка (403): Нет доступа");
        QTest::newRow("a letter that can't be")
            << "01046012345678932100000000000Ж1" << 400 << QByteArray("<html>")
            << QStringList("В кодах маркировки 1,  обнаружены не допустимые символы\r\nУдалите эти "
                           "коды или устраните ошибки. Далее проверьте коды заново");
    }

    void failureIsExplained()
    {
        QFETCH(QString, code);
        QFETCH(int, reply);
        QFETCH(QByteArray, answer);
        QFETCH(QStringList, messages);
        m_world->load({code});
        m_world->stand.server.answerNext(infoPath, {reply, answer});
        QList<ScriptedDialogs::Answer> script;
        for (const QString &message : std::as_const(messages))
            script << ScriptedDialogs::Answer(message, QMessageBox::Ok);
        ScriptedDialogs dialogs(script);
        QVERIFY(!m_world->check());
    }

    void shortStatusFillsOneColumn()
    {
        m_world->load({identifier(1), "a\"b\\\x1D"});
        const QString path = "/api/v3/true-api/cises/short/list";
        m_world->stand.server.answerNext(path, {500, "[]"});
        QVERIFY(!InfoStatusAllCIS(m_world->exchange, m_world->table, 0, 1));
        QCOMPARE(m_world->table.columns(), 3);

        m_world->stand.server.answerNext(path,
                                         {200, "[{\"result\":\"?\"},{\"result\":{\"cis\":"
                                               "\"a\\\"b\\\\\\u001d\",\"status\":\"APPLIED\"}}]"});
        QVERIFY(InfoStatusAllCIS(m_world->exchange, m_world->table, 0, 1));
        QCOMPARE(m_world->runs(), "1 |, 1 НАНЕСЕН|");
        QCOMPARE(m_world->table.title(3), "Статус");
        QCOMPARE(m_world->stand.server.requests(path).last().body,
                 "[\"0104601234567893210000000000001\",\"a\\\"b\\\\\\u001d\"]\r\n");
    }
};

REGISTER_TEST(TestCodeStatus)
#include "test_code_status.moc"
