#include "test_registry.h"

#include "cades_signer.h"
#include "dates.h"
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
        CadesSigner signer(folder.path(), [](const QString &) { return std::nullopt; });
        ProgramState state(folder.filePath("Gondavel.ini"), folder.filePath("GridLog.txt"), signer);
        PracticeServer server;
        const SignInService service(server);
        server.writeHosts(state.settings);
        TokenKeeper keeper(state);
        QSignalSpy messages(&keeper, &TokenKeeper::message);

        keeper.refresh(); // nobody has set up a certificate
        QVERIFY(!state.session.TokenValid());
        QVERIFY(server.requests().isEmpty());

        state.settings.WriteString("CRPT", "ThumbPrint", signer.certificates().first().thumbprint);
        keeper.refresh();
        QVERIFY(state.session.TokenValid());
        const qsizetype requests = server.requests().size();
        keeper.refresh();
        QCOMPARE(server.requests().size(), requests);

        // It has expired and the service is away: the old token counts no more, and the user is
        // told once, not every half a minute.
        QDateTime time = QDateTime::currentDateTime().addSecs(11 * 3600);
        setClock([&time] { return time; });
        server.disturbNext("/", PracticeServer::Trouble::HangUp, 2);
        keeper.refresh();
        keeper.refresh();
        QVERIFY(!state.session.TokenValid());
        QVERIFY(state.session.TokenGISMT().isEmpty());
        QCOMPARE(messages.size(), 1);
        time = time.addSecs(600);
        keeper.refresh();
        QCOMPARE(messages.size(), 1);
        time = time.addSecs(600);
        keeper.refresh();
        QVERIFY(state.session.TokenValid());
    }
};

REGISTER_TEST(TestTokenKeeper)
#include "test_token_keeper.moc"
