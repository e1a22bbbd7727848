/*
 * Runs the HTTP client against a practice server in the same process and compares what the caller
 * gets with what the server received and what the exchange log holds. For each row, init makes a
 * new server, folder and log and stops the clock; a test then prepares an answer or a disturbance,
 * sends, and looks at the results. The log starts switched off, as its file does not exist yet, so
 * a test has to switch it on or create the file before it can find entries.
 */
#include "test_registry.h"

#include "activity.h"
#include "dates.h"
#include "exchange_log.h"
#include "http_client.h"
#include "openssl_handles.h"
#include "practice_server.h"
#include "text.h"

#include <openssl/pem.h>

#include <QSignalSpy>
#include <QSslCertificate>
#include <QSslKey>
#include <QSslServer>
#include <QSslSocket>
#include <QThreadPool>
#include <QTimer>

using Trouble = PracticeServer::Trouble;

namespace
{
// A key and a certificate that vouches for itself, made anew on each construction and valid from
// an hour ago to an hour ahead, so there is no stored one to expire. The OpenSSL objects belong to
// the handles and live only in the constructor; the two Qt objects remain.
struct SelfMadeCertificate {
    QSslKey key;
    QSslCertificate certificate;

    SelfMadeCertificate()
    {
        const KeyHandle pair(EVP_EC_gen("P-256"));
        const X509Handle x509(X509_new());
        X509_gmtime_adj(X509_getm_notBefore(x509.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(x509.get()), 3600);
        X509_set_pubkey(x509.get(), pair.get());
        X509_NAME_add_entry_by_txt(X509_get_subject_name(x509.get()), "CN", MBSTRING_ASC,
                                   reinterpret_cast<const uchar *>("localhost"), -1, -1, 0);
        X509_set_issuer_name(x509.get(), X509_get_subject_name(x509.get()));
        // The signature covers the fields set above, so signing has to come after them.
        X509_sign(x509.get(), pair.get(), EVP_sha256());

        const BioHandle pem(BIO_new(BIO_s_mem()));
        PEM_write_bio_PrivateKey(pem.get(), pair.get(), nullptr, nullptr, 0, nullptr, nullptr);
        PEM_write_bio_X509(pem.get(), x509.get());
        char *bytes = nullptr;
        // The pointer leads into the BIO's own memory and is valid only while pem lives; the
        // QByteArray takes a copy. Key and certificate share this text, and each Qt class picks
        // out its own block.
        const long size = BIO_get_mem_data(pem.get(), &bytes);
        const QByteArray both(bytes, size);
        key = QSslKey(both, QSsl::Ec);
        certificate = QSslCertificate(both);
    }
};

/// As gzip: zlib's own framing, which Qt makes, taken off and the other one put on.
QByteArray packed(const QByteArray &bytes)
{
    // qCompress puts four length bytes before the zlib stream, which has two bytes of header and
    // ends with four of checksum. What remains without them is raw deflate data, which gzip
    // carries too.
    const QByteArray zlib = qCompress(bytes).sliced(4);
    // With its zero trailer the result suits only answers that are given up before their end; one
    // to be unpacked whole needs real gzip bytes, as in compressedAnswerIsUnpacked.
    return QByteArray::fromHex("1f8b0800000000000003") + zlib.sliced(2).chopped(4) +
           QByteArray(8, 0); // the checksum is never reached
}
} // namespace

class TestHttpClient : public QObject
{
    Q_OBJECT

    std::unique_ptr<PracticeServer> m_server;
    std::unique_ptr<QTemporaryDir> m_folder;
    std::unique_ptr<ExchangeLog> m_log;

    QString logFile() const { return m_folder->filePath("GridLog.txt"); }

    QByteArray logBytes() const
    {
        QFile file(logFile());
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    HttpReply send(const HttpRequest &request) { return HttpClient(*m_log).send(request); }

    HttpRequest get(const QString &path) const
    {
        HttpRequest request;
        request.url = m_server->url(path);
        request.silenceSeconds = 30; // a busy computer is no silent server
        return request;
    }

private slots:
    void init()
    {
        m_server = std::make_unique<PracticeServer>();
        m_folder = std::make_unique<QTemporaryDir>();
        m_log = std::make_unique<ExchangeLog>(logFile());
        // Log entries carry this time, which logEntries compares letter for letter.
        setClock([] { return QDateTime({2026, 3, 5}, {9, 7, 2}); });
    }

    // An empty function takes the fixed time away again, so that it does not reach tests that run
    // later.
    void cleanup() { setClock({}); }

    void sendsWhatIsGiven()
    {
        m_server->handle("POST", "/api/v3/order", [](const PracticeRequest &) {
            return PracticeReply{201, "{\"имя\":\"\x1d\"}", {"X-Trace: 7"}};
        });
        // Only what a URL cannot hold is encoded: the blank and ы change, while %2F and + stay as
        // given and are not encoded twice.
        HttpRequest request = get("/api/v3/order?omsId=a b&inn=%2F+1&q=ы");
        request.method = "POST";
        // The line end pasted with the token must go, or an empty line would end the headers
        // early. A header without a value is still sent.
        request.headers = {"clientToken: pasted\r\n", "X-Empty: ", "Accept: text/plain"};
        // The length is given because the zero byte would end a C string: 6 + 1 + 1 + 2 + 2 + 2 =
        // 14, as ё takes two bytes.
        request.body = QByteArray("{\"a\":\"\0\x1dё\"}\r\n", 14);
        request.keepAliveSeconds = 300;
        const HttpReply reply = send(request);

        QCOMPARE(reply.code, 201);
        QCOMPARE(reply.text(), "{\"имя\":\"\x1d\"}");
        QCOMPARE(reply.header("x-trace"), "7");
        const PracticeRequest seen = m_server->requests().value(0);
        QCOMPARE(seen.method, "POST");
        QCOMPARE(seen.target, "/api/v3/order?omsId=a%20b&inn=%2F+1&q=%D1%8B");
        QCOMPARE(seen.body, request.body);
        // The whole list is compared, so order counts and an added header is noticed: the client's
        // own come first, then the caller's, then the length.
        QCOMPARE(seen.headers,
                 (QList<QByteArray>{"Host: 127.0.0.1:" + QByteArray::number(m_server->port()),
                                    "User-Agent: Gondavel", "Accept-Encoding: gzip",
                                    "Connection: keep-alive", "Keep-Alive: 300",
                                    "Content-Type: application/json; charset=UTF-8",
                                    "clientToken: pasted", "X-Empty:", "Accept: text/plain",
                                    "Content-Length: 14"}));
    }

    void brokenExchangeIsNeitherRepeatedNorBelieved_data()
    {
        QTest::addColumn<QByteArray>("method");
        QTest::addColumn<Trouble>("trouble");
        for (const char *method : {"GET", "POST", "DELETE"}) {
            QTest::addRow("%s, no answer", method) << QByteArray(method) << Trouble::HangUp;
            QTest::addRow("%s, half", method) << QByteArray(method) << Trouble::HangUpHalfway;
        }
        QTest::newRow("rubbish") << QByteArray("POST") << Trouble::Rubbish;
        QTest::newRow("silence") << QByteArray("POST") << Trouble::Stall;
    }
    // A request that broke off may have been carried out, so a second try could do it twice, and
    // half a list of codes must not pass for the whole. The client therefore sends once and
    // returns code 0 with nothing but an error text.
    void brokenExchangeIsNeitherRepeatedNorBelieved()
    {
        QFETCH(QByteArray, method);
        QFETCH(Trouble, trouble);
        m_server->handle(method, "/codes", [](const PracticeRequest &) {
            return PracticeReply{200, "{\"codes\":[\"1\",\"2\"]}"};
        });
        HttpRequest request = get("/codes");
        request.method = method;
        QCOMPARE(send(request).code, 200); // a connection that could be used again
        // Shortened only now, so that the first request does not fail on a busy computer.
        if (trouble == Trouble::Stall)
            request.silenceSeconds = 1;

        m_server->disturbNext("/codes", trouble);
        // Switched on after the first exchange, so that the log counts below belong to the broken
        // one alone.
        m_log->setEnabled(true);
        const HttpReply reply = send(request);

        QCOMPARE(reply.code, 0);
        QCOMPARE(reply.body, "");
        QVERIFY(reply.headers.isEmpty());
        QVERIFY(!reply.error.isEmpty());
        // One for the good request and one for the broken one; a repetition would make three.
        QCOMPARE(m_server->requests().size(), 2);
        QCOMPARE(logBytes().count("-->"), 1);
        QCOMPARE(logBytes().count("<--"), 0);
    }

    void slowAnswerIsWaitedFor()
    {
        const QByteArray body(1000, 'x');
        m_server->handle("GET", "/codes", [&](const PracticeRequest &) {
            return PracticeReply{200, body};
        });
        m_server->disturbNext("/codes", Trouble::Slow);
        QCOMPARE(send(get("/codes")).body, body);
    }

    // Timers go on firing while send() waits, which is what keeps windows alive, and a call to
    // quit in the middle must not cost the answer.
    void windowsLiveWhileItWaitsAndQuittingLosesNothing()
    {
        m_server->handle("GET", "/codes", [](const PracticeRequest &) {
            return PracticeReply{200, "paid"};
        });
        m_server->disturbNext("/codes", Trouble::Slow);
        bool wasRunning = false;
        QTimer::singleShot(100, this, [&] {
            wasRunning = Activity::instance().isRunning();
            QCoreApplication::quit();
        });
        int ticksAfterQuit = 0;
        QTimer ticks;
        // wasRunning counts as 0 or 1, so only ticks after the quit are added. More than 5 ticks
        // of 50 ms mean that events were handled for roughly another 300 ms.
        connect(&ticks, &QTimer::timeout, this, [&] { ticksAfterQuit += wasRunning; });
        ticks.start(50);

        QCOMPARE(send(get("/codes")).body, "paid");
        QVERIFY(wasRunning);
        QVERIFY(ticksAfterQuit > 5);
        QVERIFY(!Activity::instance().isRunning());
    }

    void redirectIsNotFollowed()
    {
        // The new address is on the same server, so following it would show as a second request.
        m_server->answerNext("/here", {302, "", {"Location: " + m_server->url("/there").toUtf8()}});
        QCOMPARE(send(get("/here")).code, 302);
        QCOMPARE(m_server->requests().size(), 1);
    }

    void unknownCertificateIsRefused()
    {
        const SelfMadeCertificate own;
        QSslConfiguration configuration;
        configuration.setPrivateKey(own.key);
        configuration.setLocalCertificate(own.certificate);
        QSslServer server;
        server.setSslConfiguration(configuration);
        // Set when request bytes arrive. The server answers them with 200, so a client that
        // ignored the certificate would show it in the code as well.
        bool received = false;
        connect(&server, &QTcpServer::pendingConnectionAvailable, this, [&] {
            QTcpSocket *socket = server.nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, this, [&received, socket] {
                received = true;
                socket->write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
            });
        });
        QVERIFY(server.listen(QHostAddress::LocalHost));

        HttpRequest request;
        // The certificate has this name and is within its hours, so what is left to object to is
        // that nobody else vouches for it.
        request.url = "https://localhost:" + QString::number(server.serverPort()) + "/";
        request.silenceSeconds = 30;
        const HttpReply reply = send(request);
        QCOMPARE(reply.code, 0);
        QVERIFY2(reply.error.contains("certificate"), qPrintable(reply.error));
        QVERIFY(!received);
    }

    void compressedAnswerIsUnpacked()
    {
        const QByteArray packed = QByteArray::fromHex(
            "1f8b0800000000000203ab564ace4f492d56b28a563254d25132528aad050059d8294913000000");
        m_server->answerNext("/codes", {200, packed, {"Content-Encoding: gzip"}});
        QCOMPARE(send(get("/codes")).body, "{\"codes\":[\"1\",\"2\"]}");
    }

    void noAnswerTakesForEverOrAllMemory_data()
    {
        QTest::addColumn<bool>("trickles");
        QTest::addColumn<PracticeReply>("reply");
        // 3 MB of blanks, packed into 3 KB
        const QByteArray bomb = packed(QByteArray(3 << 20, ' '));
        QTest::newRow("trickling") << true << PracticeReply{};
        QTest::newRow("huge") << false << PracticeReply{200, QByteArray(3 << 20, ' ')};
        // Only about 3 KB arrive, far below the limit, so the limit has to count the bytes after
        // unpacking.
        QTest::newRow("packed bomb")
            << false << PracticeReply{200, bomb, {"Content-Encoding: gzip"}};
    }
    void noAnswerTakesForEverOrAllMemory()
    {
        QFETCH(bool, trickles);
        QFETCH(PracticeReply, reply);
        if (trickles)
            m_server->disturbNext("/x", Trouble::Endless);
        else
            m_server->answerNext("/x", reply);
        HttpRequest request = get("/x");
        // Each row is meant to meet one limit: the trickle has one second in all, with the silence
        // limit left at 30, and the others have 30 seconds but 1048576 bytes against 3145728.
        request.wholeSeconds = trickles ? 1 : 30;
        request.mostBytes = 1 << 20;
        const HttpReply answer = send(request);
        QCOMPARE(answer.code, 0);
        QVERIFY(answer.body.isEmpty());
        QVERIFY(!answer.error.isEmpty());
    }

    void onlyQuestionsCanBeBrokenOff_data()
    {
        using Effect = HttpRequest::Effect;
        QTest::addColumn<QByteArray>("method");
        QTest::addColumn<Effect>("effect");
        QTest::addColumn<bool>("stops");
        QTest::newRow("question") << QByteArray("GET") << Effect::ByMethod << true;
        QTest::newRow("long question") << QByteArray("POST") << Effect::None << true;
        QTest::newRow("document") << QByteArray("POST") << Effect::ByMethod << false;
        QTest::newRow("codes") << QByteArray("GET") << Effect::Lasting << false;
    }
    // stop() is called in each row, but ends the wait only where the request changes nothing
    // lasting. With ByMethod the method decides, GET being a question and POST a change; None and
    // Lasting overrule it in either direction.
    void onlyQuestionsCanBeBrokenOff()
    {
        QFETCH(QByteArray, method);
        QFETCH(HttpRequest::Effect, effect);
        QFETCH(bool, stops);
        m_server->handle(method, "/x", [](const PracticeRequest &) {
            return PracticeReply{200, "paid"};
        });
        // A stalled request can end early only through stop(), while a slowed one has to outlast
        // it and still bring its answer.
        m_server->disturbNext("/x", stops ? Trouble::Stall : Trouble::Slow);
        HttpRequest request = get("/x");
        request.method = method;
        request.effect = effect;
        request.awaited = "Честный знак";
        QTimer::singleShot(50, this, [] {
            Activity::Wait *wait = Activity::instance().wait();
            // A failed QVERIFY leaves only this lambda, not the test, which is enough to keep a
            // null wait from being used.
            QVERIFY(wait);
            QCOMPARE(wait->awaited(), "Честный знак");
            wait->stop();
        });
        const HttpReply reply = send(request);
        QCOMPARE(reply.isStopped, stops);
        QCOMPARE(reply.body, stops ? "" : "paid");
        QVERIFY(!Activity::instance().wait());
    }

    void backgroundRequestKeepsNobodyWaiting()
    {
        m_server->answerNext("/x", {200, "token"});
        QByteArray body;
        HttpClient client(*m_log);
        client.sendInBackground(get("/x"), this,
                                [&](const HttpReply &reply) { body = reply.body; });
        QVERIFY(!Activity::instance().isRunning());
        QTRY_COMPARE(body, "token");

        // Its window closes before the silent service answers.
        m_server->disturbNext("/x", Trouble::Stall);
        auto context = std::make_unique<QObject>();
        client.sendInBackground(get("/x"), context.get(),
                                [&](const HttpReply &) { body = "too late"; });
        // The request must have reached the server before the context goes, or breaking it off
        // would not be tested.
        QTRY_COMPARE(m_server->requests().size(), 2);
        context.reset();
        // 5 seconds are well below the silence limit of 30, so the request must not wait that out
        // once its context is gone.
        QVERIFY(QThreadPool::globalInstance()->waitForDone(5000));
        // A callback queued in spite of the lost context would run here and overwrite the body.
        QCoreApplication::processEvents();
        QCOMPARE(body, "token");
    }

    void logEntries_data()
    {
        using BodyInLog = HttpRequest::BodyInLog;
        QTest::addColumn<BodyInLog>("place");
        QTest::addColumn<QByteArray>("expected");
        // The expected texts hold the request's entry only. URL is filled in by the test, since
        // the server's address is not known yet.
        const QByteArray first = "Method: POST\r\nRequest: URL\r\n";
        const QByteArray second = "Content-Type: text/x\r\nConnection: keep-alive\r\n";
        const QByteArray headers = "Headers: A: 1\r\nB: 2\r\n";
        QTest::newRow("none") << BodyInLog::None << first + second + headers;
        // The log is in windows-1251, where й is the single byte \xe9, while the body is sent as
        // UTF-8.
        QTest::newRow("bare") << BodyInLog::AfterHeaders
                              << first + second + headers + "\r\n{\"\xe9\"}";
        QTest::newRow("labelled") << BodyInLog::AfterHeadersLabelled
                                  << first + second + headers + "\r\nBody: {\"\xe9\"}";
        QTest::newRow("document") << BodyInLog::AsDocument
                                  << first + second + "Document: {\"\xe9\"}\r\n" + headers;
        QTest::newRow("first") << BodyInLog::AsFirstDocument
                               << first + "Document: {\"\xe9\"}\r\n" + second + headers;
        QTest::newRow("last") << BodyInLog::AsLastDocument
                              << first + second + headers + "\r\nDocument: {\"\xe9\"}";
    }
    void logEntries()
    {
        QFETCH(HttpRequest::BodyInLog, place);
        QFETCH(QByteArray, expected);
        m_server->answerNext("/x", {400, "{\"й\":1}", {"X: y"}});
        HttpRequest request = get("/x?a=1");
        request.method = "POST";
        request.headers = {"A: 1", "B: 2"};
        request.contentType = "text/x";
        request.body = "{\"й\"}";
        request.bodyInLog = place;
        send(request);
        QVERIFY(!QFile::exists(logFile()));

        m_log->setEnabled(true);
        m_server->answerNext("/x", {400, "{\"й\":1}", {"X: y"}});
        send(request);
        expected.replace("URL", request.url.toLatin1());
        // An exchange makes three entries: the request, the head of the answer and its body.
        // Content-Length is 8, as й takes two bytes on the wire, though the logged body has 7.
        QCOMPARE(logBytes(), "05.03.2026  09:07:02 --> " + expected + "\r\n" + QByteArray(33, '=') +
                                 "\r\n\r\n" +
                                 "05.03.2026  09:07:02 <-- HTTP/1.1 400 Practice\r\nX: y\r\n"
                                 "Content-Length: 8\r\n\r\n" +
                                 QByteArray(33, '-') + "\r\n\r\n" +
                                 "05.03.2026  09:07:02 <-- {\"\xe9\":1}\r\n" + QByteArray(33, '-') +
                                 "\r\n\r\n");
    }

    void invoicesCanBeReadInTheLog()
    {
        // These bytes are windows-1251 already and not valid UTF-8, so converting them as in
        // logEntries would spoil them. They must appear unchanged, once as sent and once as
        // received.
        const QByteArray invoice = "<?xml version=\"1.0\" encoding=\"windows-1251\"?><\xd4/>";
        HttpRequest request = get("/x");
        request.method = "POST";
        request.body = invoice;
        request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
        m_log->setEnabled(true);
        m_server->answerNext("/x", {200, invoice});
        send(request);
        QCOMPARE(logBytes().count(invoice), 2);
    }

    void signInIsLoggedWheneverTheFileExists()
    {
        HttpRequest request = get("/auth/key");
        request.logged = HttpRequest::Logged::WhenFileExists;
        send(request);
        QVERIFY(!QFile::exists(logFile()));

        // With true as its second argument this writes although the log is off, which creates the
        // file.
        m_log->printlog("", true);
        QVERIFY(!m_log->isEnabled());
        send(request);
        // One answer makes two entries, head and body. m_log itself is still off, but a log made
        // now finds the file and starts switched on.
        QCOMPARE(logBytes().count(" <-- "), 2);
        QVERIFY(ExchangeLog(logFile()).isEnabled());
    }

    void logKeepsNoSecret_data()
    {
        QTest::addColumn<QString>("target");
        QTest::addColumn<QList<QByteArray>>("headers");
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QByteArrayList>("shown");
        using Headers = QList<QByteArray>;
        // The scheme stays readable and only the token after it is masked. The token in the answer
        // stays too, as this is not a sign-in address.
        QTest::newRow("bearer") << "/x" << Headers{"Authorization: Bearer SECRET"} << QByteArray()
                                << QByteArray("{\"token\":\"shown\"}")
                                << QByteArrayList{"Authorization: Bearer ***\r\n",
                                                  "{\"token\":\"shown\"}"};
        QTest::newRow("suggestions")
            << "/x" << Headers{"authorization: Token SECRET", "A: 1"} << QByteArray()
            << QByteArray() << QByteArrayList{"authorization: Token ***\r\nA: 1\r\n"};
        // An empty value stays empty, so the log shows that no token was sent.
        QTest::newRow("no token") << "/x" << Headers{"Authorization: Bearer ", "clientToken: "}
                                  << QByteArray() << QByteArray()
                                  << QByteArrayList{"Authorization: Bearer \r\nclientToken: \r\n"};
        QTest::newRow("station") << "/x" << Headers{"clientToken: SECRET", "X-Signature: MII"}
                                 << QByteArray() << QByteArray()
                                 << QByteArrayList{"clientToken: ***\r\nX-Signature: MII\r\n"};
        QTest::newRow("keys") << "/x?&a=1&apikey=SECRET SECRET"
                              << Headers{"apikey: SECRET", "X-API-KEY:SECRET"} << QByteArray()
                              << QByteArray()
                              << QByteArrayList{"/x?&a=1&apikey=***\r\n",
                                                "apikey: ***\r\nX-API-KEY:***\r\n"};
        // 8 * 5000 = 40000 bytes, as a long signature has to be masked to its very end.
        const QByteArray signature = QByteArray("SECRET/+").repeated(5000);
        // The escaped quote in the answer does not end the token, so what follows it must be
        // masked too.
        QTest::newRow("sign-in") << "/api/v3/auth/cert/" << Headers{}
                                 << "{\"uuid\":\"1\",\"data\":\"" + signature + "\",\"inn\":\"77\"}"
                                 << QByteArray("{\"token\" : \"SECRET\\\"SECRET\",\"code\":\"2\"}")
                                 << QByteArrayList{
                                        "{\"uuid\":\"1\",\"data\":\"***\",\"inn\":\"77\"}",
                                        "{\"token\" : \"***\",\"code\":\"2\"}"};
    }
    void logKeepsNoSecret()
    {
        QFETCH(QString, target);
        QFETCH(QList<QByteArray>, headers);
        QFETCH(QByteArray, body);
        QFETCH(QByteArray, answer);
        QFETCH(QByteArrayList, shown);
        m_log->setEnabled(true);
        m_server->answerNext("/", {200, answer, {"Set-Cookie: session=SECRET"}});
        HttpRequest request = get(target);
        request.method = "POST";
        request.headers = headers;
        request.body = body;
        const HttpReply reply = send(request);

        // Masking is for the log alone; the caller gets the answer as it came.
        QCOMPARE(reply.body, answer);
        const QByteArray log = logBytes();
        QVERIFY2(!log.contains("SECRET"), log.left(2000).constData());
        for (const QByteArray &part : shown)
            QVERIFY2(log.contains(part), log.left(2000).constData());
    }

    void unwritableLogStopsNothing()
    {
        // A folder in the log's place makes opening the file fail, whatever rights the user has.
        QVERIFY(QDir().mkdir(logFile()));
        m_log->setEnabled(true);
        QSignalSpy failed(m_log.get(), &ExchangeLog::failed);
        m_server->answerNext("/x", {200, "codes"}, 2);
        QCOMPARE(send(get("/x")).body, "codes");
        // The first failure switched the log off. Switched on again it fails again, but failed is
        // sent only once.
        m_log->setEnabled(true);
        QCOMPARE(send(get("/x")).body, "codes");
        QCOMPARE(failed.size(), 1);
        QVERIFY(!m_log->isEnabled());
    }
};

REGISTER_TEST(TestHttpClient)
#include "test_http_client.moc"
