#include "test_registry.h"

#include "dates.h"
#include "document_sending.h"
#include "document_submission.h"
#include "operator_exchange.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "scripted_dialogs.h"
#include "test_state.h"

namespace
{
const QString createPath = "/api/v3/true-api/lk/documents/create";
const TurnoverDocument document = {TurnoverDocument::LK_REMARK,
                                   "{\"inn\":\"7700000016\",\"name\":\"ООО \\\"Колесо\\\"\"}"};
} // namespace

class TestDocumentSubmission : public QObject
{
    Q_OBJECT

    struct World {
        explicit World(ProgramState &programState)
            : state(programState)
        {
            stand.server.writeHosts(state.settings);
            state.session.accept(stand.signIn.giveBearerToken(PracticeInn));
        }

        void create() { CreateDocTrueApi(nullptr, exchange, {.type = document.type}, document); }
        qsizetype sent() const { return stand.server.requests(createPath).size(); }

        ProgramState &state;
        PracticeOperator stand;
        OperatorExchange exchange{state};
    };

    TestState m_test;
    std::unique_ptr<ProgramState> m_state;
    std::unique_ptr<World> m_world;

private slots:
    void initTestCase()
    {
        QVERIFY(!makePracticeCertificate({m_test.folder.path()}).isEmpty());
        m_state = m_test.start();
    }
    void cleanupTestCase() { m_state.reset(); }

    void init()
    {
        m_state->session.setAccess(m_test.signer.certificates().value(0).thumbprint, {});
        QFile::remove(m_state->folder.file("Sent_documents.txt")); // of the test before
        m_world = std::make_unique<World>(*m_state);
    }
    void cleanup() { m_world.reset(); }

    void signedBytesAreTheBytesSent_data()
    {
        QTest::addColumn<QByteArray>("body");
        QTest::newRow("small") << document.bytes;
        QTest::newRow("megabytes") << "{\"a\":\"" + QByteArray(3000000, 'a') + "\"}\n";
    }

    void signedBytesAreTheBytesSent()
    {
        QFETCH(QByteArray, body);
        const DocumentOutcome outcome =
            NewDocTrueApi(m_world->exchange, {TurnoverDocument::LK_REMARK, body});
        QCOMPARE(outcome.message, "");
        QVERIFY(outcome.isCreated());
        const QList<KeptDocument> kept = m_world->stand.monitoring.documents();
        QCOMPARE(kept.size(), 1);
        QCOMPARE(kept[0].id, outcome.id);
        QCOMPARE(kept[0].content, body);

        const PracticeRequest request = m_world->stand.server.requests(createPath).value(0);
        QCOMPARE(request.target, createPath.toLatin1() + "?pg=tires");
        const QByteArray start = "{\"document_format\":\"MANUAL\",\"product_document\":\"" +
                                 body.toBase64() + "\",\"signature\":\"";
        QVERIFY(request.body.startsWith(start));
        QVERIFY(request.body.endsWith("\",\"type\":\"LK_REMARK\"}"));
    }

    void theIdMayBeWrapped()
    {
        const MonitoringService &service = m_world->stand.monitoring;
        for (const char *body : {"\"%1\"", "{%1}", " \"{%1}\"\r\n"}) {
            m_world->stand.server.rewordNext(createPath, 201, body);
            const QString id = NewDocTrueApi(m_world->exchange, document).id;
            QCOMPARE(id, service.documents().constLast().id);
        }
        m_world->stand.server.rewordNext(createPath, 200, "null");
        const DocumentOutcome unnamed = NewDocTrueApi(m_world->exchange, document);
        QVERIFY(!unnamed.isCreated() && unnamed.mayExist);
    }

    void nothingIsSentWithoutASignature()
    {
        m_state->session.setAccess("00", {});
        const QString noSignature =
            "Ошибка! Не удалось создать открепленную подпись для документа. Проверьте ЭЦП"
            "\r\nНе найден сертификат, сохраненный в настройках. Настройте связь заново.";
        QCOMPARE(NewDocTrueApi(m_world->exchange, document).message, noSignature);
        ScriptedDialogs dialogs({{noSignature, QMessageBox::Ok}});
        m_world->create();
        QCOMPARE(m_world->sent(), 0);
    }

    void lostAnswerIsNoReasonToSendAgain_data()
    {
        QTest::addColumn<PracticeServer::Trouble>("trouble");
        QTest::newRow("no answer") << PracticeServer::Trouble::HangUp;
        QTest::newRow("half an answer") << PracticeServer::Trouble::HangUpHalfway;
        QTest::newRow("rubbish") << PracticeServer::Trouble::Rubbish;
    }

    void lostAnswerIsNoReasonToSendAgain()
    {
        QFETCH(PracticeServer::Trouble, trouble);
        m_world->stand.server.disturbNext(createPath, trouble);
        ScriptedDialogs dialogs({{"Сервер Честного знака не доступен или отсутствует интернет\r\n"
                                  "Документ мог быть создан",
                                  QMessageBox::Ok}});
        m_world->create();
        QCOMPARE(m_world->sent(), 1);
        QCOMPARE(m_world->stand.monitoring.documents().size(), 1);
    }

    void refusalIsTold_data()
    {
        QTest::addColumn<int>("code");
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QString>("message");
        const QString start = "Ошибка создания документа Перемаркировка (";
        const QString lookFirst = "\r\nДокумент мог быть создан. Прежде чем отправлять его снова, "
                                  "проверьте журнал документов";
        QTest::newRow("reason") << 400 << QByteArray(R"({"error_message":"Неверный ИНН"})")
                                << start + "400) Описание:  \r\nНеверный ИНН";
        QTest::newRow("success that is none")
            << 200 << QByteArray("{}")
            << start +
                   "200) Описание:  \r\nПолучен непонятный ответ (Честный знак). Повторите "
                   "позже" +
                   lookFirst;
        QTest::newRow("proxy") << 503 << QByteArray("<html>")
                               << start +
                                      "503) Описание:  \r\nСервис недоступен, техническое "
                                      "обслуживание\r\nПовторите позже" +
                                      lookFirst;
    }

    void refusalIsTold()
    {
        QFETCH(int, code);
        QFETCH(QByteArray, answer);
        QFETCH(QString, message);
        m_world->stand.server.answerNext(createPath, {code, answer});
        ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
        m_world->create();
        QCOMPARE(dialogs.messages().value(0).text, message);
        QCOMPARE(m_world->sent(), 1);
    }

    void sameCodesAreAskedAbout_data()
    {
        QTest::addColumn<DocumentSummary>("next");
        QTest::addColumn<int>("code"); ///< of the answer to the first document; 0: created
        QTest::addColumn<QString>("question");
        const auto type = TurnoverDocument::LK_REMARK;
        const DocumentSummary same{.type = type, .codes = {"A", "B"}, .purpose = "x"};
        const QString again = " Отправить ещё раз?";
        QTest::newRow("same") << same << 0
                              << "Эти коды уже отправлены в 14:05, документ № %1." + again;
        QTest::newRow("one of them")
            << DocumentSummary{.type = type, .codes = {"B", "C", "D"}, .purpose = "x"} << 0
            << "Коды (1 из 3) уже отправлены в 14:05, документ № %1." + again;
        QTest::newRow("in doubt")
            << same << 504
            << "Эти коды, возможно, уже отправлены в 14:05: ответ не получен, документ мог быть "
               "создан. Проверьте журнал документов." +
                   again;
        QTest::newRow("timed out")
            << same << 408
            << "Эти коды, возможно, уже отправлены в 14:05: ответ не получен, документ мог быть "
               "создан. Проверьте журнал документов." +
                   again;
        QTest::newRow("refused") << same << 400 << "";
        QTest::newRow("other codes")
            << DocumentSummary{.type = type, .codes = {"C"}, .purpose = "x"} << 0 << "";
        QTest::newRow("other purpose")
            << DocumentSummary{.type = type, .codes = {"A"}, .purpose = "y"} << 0 << "";
        QTest::newRow("other type")
            << DocumentSummary{.type = TurnoverDocument::LP_RETURN, .codes = {"A"}, .purpose = "x"}
            << 0 << "";
    }

    void sameCodesAreAskedAbout()
    {
        QFETCH(DocumentSummary, next);
        QFETCH(int, code);
        QFETCH(QString, question);
        setClock([] { return QDateTime(QDate::currentDate(), {14, 5}); });
        const auto restoreClock = qScopeGuard([] { setClock({}); });
        const DocumentSummary first{
            .type = TurnoverDocument::LK_REMARK, .codes = {"A", "B"}, .purpose = "x"};
        if (code > 0)
            m_world->stand.server.answerNext(createPath, {code, "{}"});
        {
            ScriptedDialogs dialogs({{"", code > 0 ? QMessageBox::Ok : QMessageBox::Cancel}});
            CreateDocTrueApi(nullptr, m_world->exchange, first, document);
        }
        if (question.isEmpty()) {
            ScriptedDialogs dialogs({{SendQuestion, QMessageBox::Ok}});
            QVERIFY(agreesToSign(nullptr, m_world->exchange, next));
            return;
        }
        if (code == 0)
            question = question.arg(m_world->stand.monitoring.documents().value(0).id);
        ScriptedDialogs dialogs({{question, QMessageBox::Cancel},
                                 {question, QMessageBox::Ok},
                                 {SendQuestion, QMessageBox::Ok}});
        QVERIFY(!agreesToSign(nullptr, m_world->exchange, next));
        QVERIFY(agreesToSign(nullptr, m_world->exchange, next));
    }

    /// The question before signing may stay open for an hour.
    void whatAColleagueSendsMeanwhileIsAskedAbout()
    {
        const auto theirs = m_test.start();
        OperatorExchange colleague(*theirs);
        const SentDocument next{.type = "LK_REMARK", .codes = {"A"}};
        const ScriptedDialogs dialogs(
            {{"Эти коды, возможно, уже отправлены", QMessageBox::Cancel}});
        QVERIFY(!agreesToRepeat(nullptr, m_world->exchange, next, [&] {
            noteSending(colleague, next);
            return true;
        }));
    }

    void whatCantBeNotedIsNotSent()
    {
        const QString notes = m_state->folder.file("Sent_documents.txt");
        QVERIFY(QDir().mkpath(notes)); // no file to be written
        const ScriptedDialogs dialogs(
            {{"записать сведения о нём в файл Sent_documents.txt", QMessageBox::Ok}});
        CreateDocTrueApi(nullptr, m_world->exchange, {.type = document.type, .codes = {"A"}},
                         document);
        QCOMPARE(m_world->sent(), 0);
        QVERIFY(QDir().rmdir(notes));
    }

    void codesHaveLeftOnlyByAnAcceptedDocument_data()
    {
        QTest::addColumn<QByteArray>("status"); // that the operator was asked for
        QTest::addColumn<QString>("question");
        const QString sent = "Эти коды уже отправлены в ";
        QTest::newRow("not asked") << QByteArray() << sent;
        QTest::newRow("under way") << QByteArray("IN_PROGRESS") << sent;
        QTest::newRow("in part") << QByteArray("PARTIALLY") << sent;
        QTest::newRow("accepted") << QByteArray("CHECKED_OK") << "Эти коды уже выбыли в ";
        QTest::newRow("refused") << QByteArray("CHECKED_NOT_OK") << SendQuestion;
    }
    void codesHaveLeftOnlyByAnAcceptedDocument()
    {
        QFETCH(QByteArray, status);
        QFETCH(QString, question);
        const ScriptedDialogs dialogs(
            {{"успешно создан", QMessageBox::Cancel}, {question, QMessageBox::Cancel}});
        const DocumentSummary sale{.type = TurnoverDocument::LK_RECEIPT, .codes = {"A"}};
        const QString id = CreateDocTrueApi(nullptr, m_world->exchange, sale, document).id;
        // Each step in another run of the program.
        if (!status.isEmpty()) {
            OperatorExchange next(*m_state);
            m_world->stand.server.answerNext("/api/v4/true-api/doc/",
                                             {200, R"([{"status":")" + status + R"("}])"});
            readDocument(next, id, DocumentSort::Document);
        }
        OperatorExchange last(*m_state);
        QVERIFY(!agreesToSign(nullptr, last,
                              {.type = TurnoverDocument::EAS_CROSSBORDER_EXPORT, .codes = {"A"}}));
    }

    /// It names no codes, only the document that it takes back.
    void cancellationIsAskedAbout()
    {
        const auto type = TurnoverDocument::LK_RECEIPT_CANCEL;
        const DocumentSummary one{.type = type, .purpose = "документ № 1"};
        {
            ScriptedDialogs dialogs({{"успешно создан", QMessageBox::Cancel}});
            CreateDocTrueApi(nullptr, m_world->exchange, one, document);
        }
        ScriptedDialogs dialogs({{"Этот документ уже отправлен ", QMessageBox::Cancel},
                                 {SendQuestion, QMessageBox::Ok}});
        QVERIFY(!agreesToSign(nullptr, m_world->exchange, one));
        QVERIFY(
            agreesToSign(nullptr, m_world->exchange, {.type = type, .purpose = "документ № 2"}));
    }

    void resultIsReadOnlyWhenWanted()
    {
        {
            ScriptedDialogs dialogs({{"успешно создан в системе\r\n"
                                      "Вы хотите узнать результат его обработки?",
                                      QMessageBox::Cancel}});
            m_world->create();
            QCOMPARE(dialogs.messages().first().defaultButton, QMessageBox::Ok);
        }
        QVERIFY(m_world->stand.server.requests("/api/v4/true-api/doc").isEmpty());

        m_world->stand.monitoring.findErrorsInNext({"Код 1 чужой", "Код 2 не найден"});
        ScriptedDialogs dialogs(
            {{"успешно создан в системе", QMessageBox::Ok},
             {"Статус обработки документа Обработан с ошибками\r\nКод 1 чужой\r\nКод 2 не найден",
              QMessageBox::Ok}});
        m_world->create();
        QCOMPARE(m_world->sent(), 2);
    }

    void processingResultIsReadFromTheAnswer_data()
    {
        QTest::addColumn<int>("code");
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QString>("text");
        QTest::newRow("done") << 200 << QByteArray(R"([{"status":"CHECKED_OK"}])")
                              << "Документ успешно обработан";
        QTest::newRow("bare object")
            << 200 << QByteArray(R"({"status":"CHECKED_OK"})") << "Документ успешно обработан";
        QTest::newRow("not yet") << 200 << QByteArray(R"([{"status":"IN_PROGRESS"}])")
                                 << "Статус обработки документа Проверяется\r\n";
        QTest::newRow("no status") << 200 << QByteArray("[]")
                                   << "Получен непонятный ответ (Честный знак). Повторите позже";
        QTest::newRow("refused")
            << 404 << QByteArray(R"({"error_message":"Нет"})")
            << "Не удалось получить результат обработки документа. Ошибка (404) Нет";
        QTest::newRow("silence") << 0 << QByteArray()
                                 << "Сервер Честного знака не доступен или отсутствует интернет";
    }

    void processingResultIsReadFromTheAnswer()
    {
        QFETCH(int, code);
        QFETCH(QByteArray, answer);
        HttpReply reply;
        reply.code = code;
        reply.body = answer;
        QTEST(processingResult(reply, "Документ"), "text");
    }

    void anyDocumentNumberFindsItsDocument()
    {
        const QString id = "УПД 1/2?x=1#3";
        m_world->stand.monitoring.addDocument({.id = id,
                                               .type = "UNIVERSAL_TRANSFER_DOCUMENT",
                                               .inn = PracticeInn,
                                               .content = "<Файл/>"});
        m_world->stand.monitoring.addDocument(
            {.id = id, .type = "RECEIPT", .inn = PracticeInn, .isReceipt = true});

        const ViewedDocument invoice = readDocument(m_world->exchange, id, DocumentSort::Document);
        QCOMPARE(invoice.message, "");
        QVERIFY(invoice.isInvoice());
        QCOMPARE(textOf(invoice.document, "content"), "<Файл/>");
        const ViewedDocument receipt = readDocument(m_world->exchange, id, DocumentSort::Receipt);
        QCOMPARE(textOf(receipt.document, "type"), "RECEIPT");
        QVERIFY(!receipt.isInvoice());

        const ViewedDocument none = readDocument(m_world->exchange, "0", DocumentSort::Document);
        QVERIFY(none.document.is_null());
        QCOMPARE(none.message, "Ошибка получения документа (404) Документ не найден");
    }
};

REGISTER_TEST(TestDocumentSubmission)
#include "test_document_submission.moc"
