/*
 * Sends orders through SendZakazSUZ to a practice server and checks both sides: the SentOrders
 * that comes back and the requests and orders the server recorded. init() builds a new state,
 * server, exchange and table of 25 lines for every test and data row. Lines leave the table as
 * their order is created, so after a failure the table holds what is still to be sent and a second
 * send() continues from there. The wait text and the contents of sets are checked without any
 * request.
 */
#include "test_registry.h"

#include "operator_exchange.h"
#include "order_group.h"
#include "order_sending.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "set_contents.h"
#include "test_state.h"

namespace
{
const QString orderPath = "/api/v3/order";

/// The GTINs of each order that came in.
QList<QStringList> orderedGtins(const PracticeServer &server)
{
    // A list is added for each request before its products are read, so the number of lists is the
    // number of requests, refused ones included.
    QList<QStringList> orders;
    for (const PracticeRequest &request : server.requests(orderPath)) {
        orders << QStringList();
        const Json body = parseJson(request.body).value_or(Json());
        for (const Json &product : memberOf(body, "products"))
            orders.last() << textOf(product, "gtin");
    }
    return orders;
}
} // namespace

class TestOrderSending : public QObject
{
    Q_OBJECT

    TestState m_folder;
    // Members are destroyed in reverse order, so the exchange goes before the state it was built
    // from.
    std::unique_ptr<ProgramState> m_state;
    std::unique_ptr<PracticeOperator> m_stand;
    std::unique_ptr<OperatorExchange> m_exchange;
    std::unique_ptr<OrderTable> m_orders;

    // Sends whatever the table holds at the moment and ignores the progress reports. Calling it
    // twice in one test is how a retry after a failure is played.
    SentOrders send()
    {
        return SendZakazSUZ(
            *m_exchange, *m_orders,
            {.group = m_state->group.group(), .releaseMethod = ReleaseMethod::Production},
            [](const SentOrders &) {});
    }

private slots:
    void init()
    {
        m_state = m_folder.start();
        m_stand = std::make_unique<PracticeOperator>();
        m_stand->server.writeHosts(m_state->settings);
        // Lets most tests run without a certificate; signsWhatItSends() and
        // nothingIsSentUnsigned() choose one for the session themselves.
        m_stand->station.acceptUnsigned();
        m_exchange = std::make_unique<OperatorExchange>(*m_state);
        m_exchange->station().setClientToken(m_stand->signIn.giveClientToken(PracticeInn));
        m_exchange->station().setOmsId(StationService::omsId(PracticeInn));

        m_orders = std::make_unique<OrderTable>();
        // The GTINs end in 01 to 25 and no line belongs to a set, so the table is cut into orders
        // of 10, 10 and 5. The last two digits tell which line a request carried.
        for (int i = 1; i <= 25; ++i)
            m_orders->append({.gtin = "046000000000" + QString::number(i).rightJustified(2, '0'),
                              .releaseMethod = ReleaseMethod::Production,
                              .quantity = "1",
                              .codeType = CodeType::Unit});
    }

    void sendsAll()
    {
        m_stand->station.setPreparation(90000);
        const SentOrders sent = send();
        QCOMPARE(sent.error, "");
        QCOMPARE(sent.created, 3);
        // The preparation time set on the station comes back as text, in milliseconds, the form
        // that ZakazWaitText takes.
        QCOMPARE(sent.waitingTime, "90000");
        QCOMPARE(sent.lastId, m_stand->station.orders().last().id);
        QCOMPARE(m_orders->rows(), 0);
        const QList<QStringList> orders = orderedGtins(m_stand->server);
        QCOMPARE(orders.size(), 3);
        QCOMPARE(orders.last(), (QStringList{"04600000000021", "04600000000022", "04600000000023",
                                             "04600000000024", "04600000000025"}));
    }

    /// The station checks a signature against the very bytes that came.
    void signsWhatItSends()
    {
        // A certificate has to exist before its thumbprint is looked up, since value(0) of an
        // empty list would give a default one.
        QVERIFY(!makePracticeCertificate({m_folder.folder.path()}).isEmpty());
        m_state->session.setAccess(m_state->signer.certificates().value(0).thumbprint, {});
        QCOMPARE(send().error, "");
        QVERIFY(!m_stand->server.requests(orderPath).first().header("X-Signature").isEmpty());
    }

    /// Whatever befalls the second order, the first one is not ordered again.
    void failsInTheMiddle_data()
    {
        QTest::addColumn<int>("code"); // of a refusal; without one the line breaks
        QTest::addColumn<bool>("mayExist");
        // A refusal with 400 means there is no order. After a 504, a broken line, or a 200 whose
        // body has no order number, the order may have been created, and the user must be told so.
        QTest::newRow("refused") << 400 << false;
        QTest::newRow("gateway") << 504 << true;
        QTest::newRow("no answer") << 0 << true;
        QTest::newRow("no number") << 200 << true;
    }
    void failsInTheMiddle()
    {
        QFETCH(int, code);
        QFETCH(bool, mayExist);
        PracticeServer &server = m_stand->server;
        // Troubles are queued per path: the first request passes undisturbed and the second meets
        // the one under test.
        server.disturbNext(orderPath, PracticeServer::Trouble::None);
        if (code == 0)
            server.disturbNext(orderPath, PracticeServer::Trouble::HangUp);
        else
            server.answerNext(
                orderPath, {code, R"({"fieldErrors":[{"fieldError":"поле"}],"globalErrors":[]})"});

        const SentOrders sent = send();
        QCOMPARE(sent.created, 1);
        // Silence means that no reply came at all; a gateway error is still an answer.
        QCOMPARE(sent.stationSilent, code == 0);
        QCOMPARE(sent.error.contains("Заказ мог быть создан"), mayExist);
        QCOMPARE(sent.mayExist, mayExist);
        if (code >= 400)
            QVERIFY2(sent.error.startsWith("Ошибка создания заказа (" + QString::number(code) +
                                           "). Описание: поле"),
                     qPrintable(sent.error));
        // Sending stops at the failed order, so the third is not tried. The ten lines of the first
        // order have left the table and the line ending in 11 is now at the top.
        QCOMPARE(orderedGtins(server).size(), 2);
        QCOMPARE(m_orders->rows(), 15);
        QCOMPARE(m_orders->text(0, OrderTable::Gtin), "04600000000011");

        // Clears the record of the first attempt, so that first() below is the first request of
        // the retry, which sends the remaining 15 lines as two orders.
        server.forgetRequests();
        QCOMPARE(send().created, 2);
        QCOMPARE(orderedGtins(server).first().first(), "04600000000011");
    }

    /// The rest of a set is still that set's when its first order has been taken.
    void setBrokenOff()
    {
        m_orders->clearLines();
        // Twelve lines of one set make orders of 10 and 2. The line of the set itself is the
        // first, so the remaining two are plain units known to belong to it by their setId alone.
        for (int i = 0; i < 12; ++i)
            m_orders->append({.gtin = QString::number(4600000000010 + i),
                              .releaseMethod = ReleaseMethod::Import,
                              .quantity = "1",
                              .codeType = i == 0 ? CodeType::SetWithContents : CodeType::Unit,
                              .setId = "Nabor1"});
        m_stand->server.disturbNext(orderPath, PracticeServer::Trouble::None);
        m_stand->server.answerNext(orderPath, {400, "{}"});
        QCOMPARE(send().created, 1);
        QCOMPARE(send().created, 1);
        const QList<StationOrder> created = m_stand->station.orders();
        QCOMPARE(created.size(), 2);
        // The retry must send the two leftover lines under the set's id, not as loose goods. The
        // refused attempt left no order on the station.
        QCOMPARE(created.last().buffers.size(), 2);
        QCOMPARE(created.last().productionOrderId, "Nabor1");
    }

    void nothingIsSentUnsigned()
    {
        m_state->session.setAccess("NO SUCH CERTIFICATE", {});
        const SentOrders sent = send();
        QCOMPARE(sent.error, "Не найден сертификат сохраненный в настройках");
        QVERIFY(!sent.stationSilent);
        // The missing certificate is noticed before any request goes out, although this station
        // would accept an unsigned order. The table stays whole.
        QVERIFY(m_stand->server.requests().isEmpty());
        QCOMPARE(m_orders->rows(), 25);
    }

    void waitText_data()
    {
        QTest::addColumn<QString>("milliseconds");
        QTest::addColumn<QString>("text");
        QTest::newRow("a minute") << "60000"
                                  << "60 сек.";
        // Up to 60000 the text is in seconds, above that in whole minutes with the remainder cut:
        // 179999 / 60000 gives 2.
        QTest::newRow("more") << "60001"
                              << "1 мин.";
        QTest::newRow("cut") << "179999"
                             << "2 мин.";
        QTest::newRow("none") << ""
                              << "";
    }
    void waitText()
    {
        QFETCH(QString, milliseconds);
        QTEST(ZakazWaitText(milliseconds), "text");
    }

    void contentsOfSets_data()
    {
        QTest::addColumn<int>("code");
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QStringList>("lines");
        // Four sets are ordered, so 2 and "3" per set become 8 and 12, whether the quantity came
        // as a number or a string. The part with no quantity is expected as 1.
        QTest::newRow("set") << 200
                             << QByteArray(R"({"result":[{"is_set":true,"set_gtins":[)"
                                           R"({"gtin":"4600000000001","quantity":2},)"
                                           R"({"gtin":"04600000000002","quantity":"3"},)"
                                           R"({"gtin":"04600000000003"}]}]})")
                             << QStringList{"04600000000001:8", "04600000000002:12",
                                            "04600000000003:1"};
        QTest::newRow("no set") << 200 << QByteArray(R"({"result":[{"is_set":false}]})")
                                << QStringList();
        QTest::newRow("empty set")
            << 200 << QByteArray(R"({"result":[{"is_set":1}]})") << QStringList();
        QTest::newRow("no card") << 200 << QByteArray("{}") << QStringList();
        QTest::newRow("refused") << 429 << QByteArray() << QStringList();
        QTest::newRow("silent") << 0 << QByteArray() << QStringList();
    }
    void contentsOfSets()
    {
        QFETCH(int, code);
        QFETCH(QByteArray, answer);
        HttpReply reply;
        reply.code = code;
        reply.body = answer;
        const SetContents contents = readSetContents(reply, 4);
        QStringList lines;
        for (const OrderLine &line : contents.lines)
            lines << line.gtin + ':' + line.quantity;
        QTEST(lines, "lines");
        // An answer that gives no lines must carry an error, even when it came with code 200 and
        // merely says that the goods are no set.
        QCOMPARE(contents.error.isEmpty(), !lines.isEmpty());
    }
};

REGISTER_TEST(TestOrderSending)
#include "test_order_sending.moc"
