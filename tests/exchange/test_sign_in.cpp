#include "test_registry.h"

#include "cades_signer.h"
#include "dates.h"
#include "exchange_log.h"
#include "http_client.h"
#include "practice_certificate.h"
#include "session.h"
#include "settings.h"
#include "sign_in.h"
#include "sign_in_service.h"

namespace
{
const QString otherCompany = "7700000023";
const QString keyPath = "/api/v3/true-api/auth/key";
const QString signInPath = "/api/v3/true-api/auth/simpleSignIn";
} // namespace

class TestSignIn : public QObject
{
    Q_OBJECT

    /// The program's part and the operator's, made anew for each test.
    struct World {
        explicit World(const QString &keyFolder)
            : signer(keyFolder, [](auto...) { return std::nullopt; })
        {
            server.writeHosts(settings);
            thumbprint = signer.certificates().value(0).thumbprint;
            session.setAccess(thumbprint, {});
        }

        QString bearerInn() const
        {
            PracticeRequest request;
            request.headers = {"Authorization: Bearer " + session.TokenGISMT().toUtf8()};
            return service.bearerInn(request);
        }

        PracticeServer server;
        SignInService service{server};
        QTemporaryDir folder;
        Settings settings{folder.filePath("Gondavel.ini")};
        Session session{settings};
        ExchangeLog log{folder.filePath("GridLog.txt")};
        HttpClient http{log};
        CadesSigner signer;
        QString thumbprint;
        SignIn signIn{http, settings, session, signer};
    };

    QTemporaryDir m_keys;
    std::unique_ptr<World> m_world;

private slots:
    void initTestCase() { QVERIFY(!makePracticeCertificate({m_keys.path()}).isEmpty()); }

    void init()
    {
        setClock([] { return QDateTime({2026, 12, 31}, {14, 37, 52}); });
        m_world = std::make_unique<World>(m_keys.path());
        QVERIFY(!m_world->thumbprint.isEmpty());
    }

    void cleanup()
    {
        m_world.reset();
        setClock({});
    }

    void gostCertificateOpensTheService()
    {
        const SignIn::Outcome outcome = m_world->signIn.GetTokenCRPT();
        QCOMPARE(outcome.message + outcome.error, "");
        QCOMPARE(m_world->bearerInn(), PracticeInn);
        QCOMPARE(m_world->session.TokenGISMTDate(), "01.01.2027 00:37:00");

        QFile file(m_world->settings.fileName());
        QVERIFY(file.open(QIODevice::ReadOnly));
        const QByteArray stored = file.readAll();
        QVERIFY(stored.contains("TokenDate=01.01.2027 00:37:00"));
        QVERIFY(!stored.contains(outcome.token.toUtf8()));
        Session next(m_world->settings);
        QVERIFY(next.restore());
        QCOMPARE(next.TokenGISMT(), outcome.token);

        const QByteArray body = m_world->server.requests(signInPath).value(0).body;
        static const QRegularExpression twoMembers("^{'uuid':'[^']+','data':'[A-Za-z0-9+/=]+'}$");
        QVERIFY(twoMembers.match(QString::fromUtf8(body).replace(u'"', u'\'')).hasMatch());
    }

    void powerOfAttorneyIsTheThirdMember()
    {
        m_world->service.grantPowerOfAttorney(PracticeInn, {"ООО \"Колесо\"", otherCompany});
        QVERIFY(m_world->signIn.GetTokenCRPT().token.isEmpty());

        m_world->session.setAccess(m_world->thumbprint, otherCompany);
        QVERIFY(!m_world->signIn.GetTokenCRPT().token.isEmpty());
        QCOMPARE(m_world->bearerInn(), otherCompany);
        QVERIFY(m_world->server.requests(signInPath)
                    .last()
                    .body.endsWith("\",\"inn\":\"7700000023\"}"));
    }

    void stepsShareOneChallenge()
    {
        m_world->service.grantPowerOfAttorney(PracticeInn, {"ООО \"Колесо\"", otherCompany});
        const SignIn::Answer challenge = m_world->signIn.GetAuthKey();
        QCOMPARE(m_world->signIn.signChallenge(challenge, m_world->thumbprint).error, "");

        const SignIn::Answer certificate = m_world->signIn.GetCertOrganisations({});
        QCOMPARE(certificate.code, 200);
        QCOMPARE(textOf(certificate.json, "mchdUser"), "true");
        const Json &organisation = memberOf(certificate.json, "organisations").at(0);
        QCOMPARE(textOf(organisation, "fullName"), "ООО \"Колесо\"");
        const QString inn = textOf(organisation, "inn");

        QCOMPARE(m_world->signIn.SimpleSignIn(inn).code, 200);
        QCOMPARE(m_world->signIn.SimpleSignIn(inn).code, 400); // the challenge is used up
    }

    void stationGivesItsOwnToken()
    {
        const SignIn::Outcome outcome =
            m_world->signIn.GetTokenSUZ("1f0c/../?x=1", m_world->thumbprint);
        QCOMPARE(outcome.message + outcome.error, "");
        PracticeRequest request;
        request.headers = {"clientToken: " + outcome.token.toUtf8()};
        QCOMPARE(m_world->service.clientInn(request), PracticeInn);
        QCOMPARE(m_world->server.requests(signInPath).value(0).target,
                 signInPath.toLatin1() + "/1f0c%2F..%2F%3Fx%3D1");
        QVERIFY(m_world->session.TokenGISMT().isEmpty());
    }

    void unregisteredOrganisationIsToldSo()
    {
        m_world->service.registerOrganisation(otherCompany);
        m_world->session.accept("old token");
        QCOMPARE(m_world->signIn.GetTokenCRPT().error,
                 "(400) Организация не зарегистрирована в ГИС МТ");
        QVERIFY(m_world->session.TokenGISMT().isEmpty());
        QCOMPARE(m_world->settings.ReadSecret("CRPT", "TokenCRPT"), "");
        QCOMPARE(m_world->signIn.GetTokenSUZ("id", m_world->thumbprint).error,
                 "Ошибка (400) Организация не зарегистрирована в ГИС МТ");
    }

    void missingCertificateIsToldSo()
    {
        m_world->session.setAccess("00", {});
        const SignIn::Outcome outcome = m_world->signIn.GetTokenCRPT();
        QCOMPARE(outcome.message,
                 "Не найден сертификат, сохраненный в настройках. Настройте связь заново.");
        QCOMPARE(outcome.token, "");
    }

    void signatureOfSomethingElseIsRefused()
    {
        const SignIn::Answer challenge = m_world->signIn.GetAuthKey();
        const Signature other =
            m_world->signer.sign("other data", m_world->thumbprint, Signer::Kind::Attached);
        for (const QString &signature : {QString::fromLatin1(other.base64), QString("a\"\\\n")}) {
            m_world->signIn.takeSignature(challenge, signature);
            QCOMPARE(m_world->signIn.SimpleSignIn({}).code, 400);
            const auto body = parseJson(m_world->server.requests(signInPath).last().body);
            QVERIFY(body);
            QCOMPARE(textOf(*body, "data"), signature);
        }
    }

    void unreachableServiceLeavesTheTokenAlone()
    {
        m_world->session.accept("old token");
        m_world->server.disturbNext(keyPath, PracticeServer::Trouble::HangUp, 2);
        QCOMPARE(m_world->signIn.GetTokenCRPT().message,
                 "Сервер Честного знака не доступен или отсутствует интернет");
        QCOMPARE(m_world->session.TokenGISMT(), "old token");
        QCOMPARE(m_world->signIn.GetTokenSUZ("id", m_world->thumbprint).message,
                 "Сервер честного знака не отвечает или отсутствует интернет");
        QVERIFY(m_world->server.requests(signInPath).isEmpty());

        m_world->server.disturbNext(signInPath, PracticeServer::Trouble::HangUp);
        QCOMPARE(m_world->signIn.GetTokenSUZ("id", m_world->thumbprint).error,
                 "Станция управления заказами (СУЗ) не доступна или отсутствует интернет");
    }

    void withoutNewChallengeTheLastOneIsSentAgain()
    {
        m_world->signIn.GetTokenCRPT();
        m_world->server.answerNext(keyPath, {500, "{}"});
        QCOMPARE(m_world->signIn.GetTokenCRPT().token, "");
        const QList<PracticeRequest> sent = m_world->server.requests(signInPath);
        QCOMPARE(sent.size(), 2);
        QCOMPARE(sent[0].body, sent[1].body);
        QVERIFY(m_world->session.TokenGISMT().isEmpty());
    }
};

REGISTER_TEST(TestSignIn)
#include "test_sign_in.moc"
