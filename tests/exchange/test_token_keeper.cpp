#include "test_registry.h"

#include "activity.h"
#include "cades_signer.h"
#include "certificate_list.h"
#include "dates.h"
#include "operator_exchange.h"
#include "practice_certificate.h"
#include "program_state.h"
#include "sign_in_service.h"
#include "token_keeper.h"

#include <QSignalSpy>

class TestTokenKeeper : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { setClock({}); }

    void keepsTheProgramSignedIn()
    {
        const QTemporaryDir folder;
        QVERIFY(!makePracticeCertificate({folder.path()}).isEmpty());
        CadesSigner signer(folder.path(), [](auto...) { return std::nullopt; });
        ProgramState state(ProgramFolder(folder.path()), signer);
        PracticeServer server;
        const SignInService service(server);
        server.writeHosts(state.settings);
        TokenKeeper keeper(state);
        QSignalSpy messages(&keeper, &TokenKeeper::message);

        keeper.refresh(); // nobody has set up a certificate
        QVERIFY(!state.session.TokenValid());
        QVERIFY(server.requests().isEmpty());

        state.session.setAccess(signer.certificates().first().thumbprint, {});
        // At the start the service is silent. The user works on, and can close the program.
        server.disturbNext("/", PracticeServer::Trouble::Stall);
        {
            TokenKeeper closed(state);
            closed.refresh();
            QVERIFY(!Activity::instance().isRunning());
            QTRY_COMPARE(server.requests().size(), 1);
        }
        keeper.refresh();
        QTRY_VERIFY(state.session.TokenValid());
        const qsizetype requests = server.requests().size();
        keeper.refresh();
        QCOMPARE(server.requests().size(), requests);

        // It has expired and the service is away: the old token counts no more, and the user is
        // told once, not every half a minute.
        QDateTime time = QDateTime::currentDateTime().addSecs(11 * 3600);
        setClock([&time] { return time; });
        server.disturbNext("/", PracticeServer::Trouble::HangUp, 2);
        keeper.refresh();
        QTRY_COMPARE(messages.size(), 1);
        keeper.refresh();
        QVERIFY(!state.session.TokenValid());
        QVERIFY(state.session.TokenGISMT().isEmpty());
        time = time.addSecs(600);
        const qsizetype before = server.requests().size();
        keeper.refresh();
        QTRY_COMPARE(server.requests().size(), before + 1);
        QTest::qWait(100);
        QCOMPARE(messages.size(), 1);
        time = time.addSecs(-3 * 3600); // the clock was ahead
        keeper.refresh();
        QTRY_VERIFY(state.session.TokenValid());
    }

    void answersGoToTheCompanyThatAsked()
    {
        const QString beta = "7707083893";
        const QTemporaryDir folder;
        QVERIFY(!makePracticeCertificate({folder.path()}).isEmpty());
        QVERIFY(!makePracticeCertificate({folder.path(), "Бета", beta}).isEmpty());
        CadesSigner signer(folder.path(), [](auto...) { return std::nullopt; });
        ProgramState state(ProgramFolder(folder.path()), signer);
        PracticeServer server;
        const SignInService service(server);
        server.writeHosts(state.settings);
        const auto signedInFor = [&] {
            PracticeRequest request;
            request.headers = {"Authorization: Bearer " + state.session.TokenGISMT().toUtf8()};
            return service.bearerInn(request);
        };
        const QList<Certificate> certificates = signer.certificates();
        for (const QString &inn : {beta, PracticeInn}) {
            state.participant.setInn(inn);
            const CertificateList list = listCertificates(certificates, {}, inn);
            state.session.setAccess(list.entries.value(list.selected).thumbprint, {});
        }

        TokenKeeper keeper(state);
        const QString signIn = "/api/v3/true-api/auth/simpleSignIn";
        server.disturbNext(signIn, PracticeServer::Trouble::Slow);
        keeper.refresh();
        QTRY_COMPARE(server.requests(signIn).size(), 1);
        state.participant.setInn(beta);
        QVERIFY(!state.session.TokenValid());
        QTRY_VERIFY(state.session.TokenValid()); // nobody has waited for the next check
        QCOMPARE(signedInFor(), beta);
        state.participant.setInn(PracticeInn);
        QVERIFY(state.session.TokenValid());
        QCOMPARE(signedInFor(), PracticeInn);
        QCOMPARE(server.requests(signIn).size(), 2);
    }

    void withdrawnTokenIsRenewedByTheNextRequest_data()
    {
        QTest::addColumn<bool>("isCatalogue");
        QTest::addColumn<bool>("hasCertificate");
        QTest::addColumn<int>("code");
        QTest::newRow("monitoring") << false << true << 200;
        QTest::newRow("catalogue") << true << true << 200;
        QTest::newRow("nothing to sign with") << false << false << 401;
    }
    void withdrawnTokenIsRenewedByTheNextRequest()
    {
        QFETCH(bool, isCatalogue);
        QFETCH(bool, hasCertificate);
        QFETCH(int, code);
        const QTemporaryDir folder;
        QVERIFY(!makePracticeCertificate({folder.path()}).isEmpty());
        CadesSigner signer(folder.path(), [](auto...) { return std::nullopt; });
        ProgramState state(ProgramFolder(folder.path()), signer);
        PracticeServer server;
        const SignInService service(server);
        server.writeHosts(state.settings);
        if (hasCertificate)
            state.session.setAccess(signer.certificates().first().thumbprint, {});
        server.handle("GET", "/question", [&](const PracticeRequest &request) {
            return PracticeReply{service.bearerInn(request).isEmpty() ? 401 : 200, "{}"};
        });
        state.session.accept("withdrawn");
        OperatorExchange exchange(state);
        const HttpReply reply =
            isCatalogue ? exchange.askCatalogue("/question") : exchange.askMonitoring("/question");
        QCOMPARE(reply.code, code);
        // Without a token the windows offer the set-up.
        QCOMPARE(state.session.TokenValid(), hasCertificate);
    }
};

REGISTER_TEST(TestTokenKeeper)
#include "test_token_keeper.moc"
