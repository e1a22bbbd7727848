#include "test_registry.h"

#include "access_panel.h"
#include "dates.h"
#include "exchange_setup.h"
#include "journal.h"
#include "order_table.h"
#include "practice_certificate.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "signature_dialog.h"

#include <QComboBox>
#include <QDesktopServices>
#include <QDir>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalSpy>
#include <QTimer>

namespace
{
const QString wheel = "7700000023";
const QString axle = "7700000030";
const QString certificatePath = "/api/v3/auth/cert/";
const QString signInPath = "/api/v3/true-api/auth/simpleSignIn";

/// Presses the button of the modal dialog that is about to open.
void pressInDialog(const QString &button, std::function<void(QWidget *)> before = {})
{
    QTimer::singleShot(0, qApp, [button, before] {
        QWidget *dialog = QApplication::activeModalWidget();
        if (!dialog)
            return pressInDialog(button, before); // a request is still on its way
        if (before)
            before(dialog);
        dialog->findChild<QPushButton *>(button)->click();
    });
}
} // namespace

class TestExchangeSetup : public QObject
{
    Q_OBJECT

public slots:
    void openFolder(const QUrl &folder) { m_openedFolder = folder.toLocalFile(); }

private:
    QString m_openedFolder;

    struct World : PracticeCompany {
        QString bearerInn() const
        {
            PracticeRequest request;
            request.headers = {"Authorization: Bearer " + state.session.TokenGISMT().toUtf8()};
            return stand.signIn.bearerInn(request);
        }
        QString stored(const QString &section, const QString &key) const
        {
            return state.settings.ReadString(section, key);
        }

        CertificateEntry certificate = listCertificates(signer.certificates(), {}).entries.value(0);
        QList<GrantingOrganisation> offered;
        QString answeredInn;
        SetupQuestions ask{[](auto...) { return std::nullopt; },
                           [this](const QList<GrantingOrganisation> &organisations) {
                               offered = organisations;
                               return answeredInn.isEmpty() ? std::nullopt
                                                            : std::optional(answeredInn);
                           }};
    };

    std::unique_ptr<World> m_world;

private slots:
    void init() { m_world = std::make_unique<World>(); }
    void cleanup() { m_world.reset(); }

    void validCertificatesAreOffered()
    {
        setClock([] { return QDateTime({2026, 5, 10}, {12, 0}); });
        const QDateTime later({2027, 1, 31}, {0, 0});
        const QList<Certificate> certificates = {
            {"A", "CN=Старая, INN=7700000016", "1", now()},
            {"B", "CN=\"ООО \"\"Шина\"\"\", SN=Иванова, G=Анна Петровна, INN=007700000016", "2",
             later},
            {"C", "CN=Колесо", "3", later}};
        const CertificateList list = listCertificates(certificates, "C");
        QCOMPARE(list.selected, 1);
        QCOMPARE(listCertificates(certificates, "A").selected, 0); // expired
        setClock({});

        QCOMPARE(list.entries.size(), 2);
        QCOMPARE(list.entries[0].caption, "ООО \"Шина\"   до 31.01.2027");
        QCOMPARE(list.entries[0].person, "Иванова Анна Петровна");
        QCOMPARE(list.entries[0].inn, PracticeInn);
    }

    void certificateBindsTheProgram()
    {
        m_world->state.settings.WriteString(PracticeInn, "IdConnect", "device");
        const SetupOutcome outcome =
            setUpExchange(m_world->exchange, m_world->certificate, m_world->ask);
        QCOMPARE(outcome.message + outcome.error, "");
        QVERIFY(outcome.isSetUp);
        QCOMPARE(m_world->bearerInn(), PracticeInn);
        QCOMPARE(m_world->state.participant.inn(), PracticeInn);
        QCOMPARE(m_world->state.participant.userName(), "ООО \"Учебные шины\"");
        QCOMPARE(m_world->stored("CRPT", "ThumbPrint"), m_world->certificate.thumbprint);
        QCOMPARE(m_world->stored("Ovner", "INN"), PracticeInn);
        QCOMPARE(m_world->stored("Ovner", "User"), "ООО \"Учебные шины\"");
        QCOMPARE(m_world->stored("Ovner", "Person"), "Иванова Анна Петровна");
        QCOMPARE(m_world->stored(PracticeInn, "Person"), "Иванова Анна Петровна");

        PracticeRequest station;
        station.headers = {"clientToken: " + m_world->exchange.station().clientToken().toUtf8()};
        QCOMPARE(m_world->stand.signIn.clientInn(station), PracticeInn);
        QCOMPARE(m_world->state.settings.ReadSecret(PracticeInn, "Token"),
                 m_world->exchange.station().clientToken());
        // An old expiry would take it away with the next start.
        QVERIFY(isTokenAlive(m_world->stored(PracticeInn, "TokDate")));
    }

    void powerOfAttorneyNamesTheParticipant_data()
    {
        QTest::addColumn<bool>("isListed");
        QTest::newRow("chosen from the list") << true;
        QTest::newRow("typed") << false;
    }
    void powerOfAttorneyNamesTheParticipant()
    {
        QFETCH(const bool, isListed);
        m_world->stand.signIn.grantPowerOfAttorney(PracticeInn, {"ООО \"Ось\"", axle});
        m_world->stand.signIn.grantPowerOfAttorney(PracticeInn, {"ООО \"Колесо\"", wheel});
        m_world->stand.signIn.grantPowerOfAttorney(PracticeInn, {"ООО \"Ось\"", axle});
        if (!isListed)
            m_world->stand.server.answerNext(certificatePath, {403, "{}"});
        m_world->state.settings.WriteString(wheel, "short_name", "Колесо");
        m_world->answeredInn = wheel;

        QVERIFY(setUpExchange(m_world->exchange, m_world->certificate, m_world->ask).isSetUp);
        QStringList offered;
        for (const GrantingOrganisation &organisation : std::as_const(m_world->offered))
            offered << organisation.text();
        QCOMPARE(offered,
                 isListed ? QStringList({"ООО \"Колесо\" ИНН " + wheel, "ООО \"Ось\" ИНН " + axle})
                          : QStringList());
        QCOMPARE(m_world->bearerInn(), wheel);
        QCOMPARE(m_world->stored("CRPT", "MCHdINN"), wheel);
        QCOMPARE(m_world->state.participant.inn(), wheel);
        QCOMPARE(m_world->state.participant.userName(), "Колесо");
    }

    void otherComputerSigns()
    {
        // Nothing here tells who the participant is, so he stays who he was.
        m_world->state.participant.setInn(wheel);
        m_world->state.participant.setUserName("Колесо");
        m_world->state.participant.setPerson("Петров Пётр");
        QVERIFY(!setUpExchange(m_world->exchange, {}, m_world->ask).isSetUp);
        QVERIFY(m_world->stand.server.requests(certificatePath).isEmpty());

        m_world->ask.signature = [this](const QString &challenge) {
            return std::optional(
                QString::fromLatin1(m_world->signer
                                        .sign(challenge.toUtf8(), m_world->certificate.thumbprint,
                                              Signer::Kind::Attached)
                                        .base64));
        };
        const SetupOutcome outcome = setUpExchange(m_world->exchange, {}, m_world->ask);
        QCOMPARE(outcome.message + outcome.error, "");
        QVERIFY(outcome.isSetUp);
        QVERIFY(m_world->state.session.TokenValid());
        QCOMPARE(m_world->state.participant.inn(), wheel);
        QCOMPARE(m_world->state.participant.userName(), "Колесо");
        QCOMPARE(m_world->stored("Ovner", "INN"), wheel);
        QCOMPARE(m_world->stored("Ovner", "Person"), "Петров Пётр");
    }

    void refusalsAreToldAndMakeNoHalfSetup_data()
    {
        QTest::addColumn<QStringList>("paths");
        QTest::addColumn<int>("code"); // 0: no answer
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QString>("error");
        QTest::addColumn<bool>("forgets");
        const QStringList key{"/api/v3/true-api/auth/key"};
        QTest::newRow("no network")
            << key << 0 << QByteArray()
            << "Сервер \"Честного знака\" не доступен или отсутствует интернет" << false;
        QTest::newRow("maintenance")
            << key << 503 << QByteArray()
            << "Ошибка (503) при запросе к \"Честному знаку\" Сервис недоступен, техническое "
               "обслуживание"
            << false;
        QTest::newRow("line breaks")
            << QStringList(certificatePath) << 0 << QByteArray()
            << "Сервер честного знака не доступен или отсутствует интернет" << false;
        QTest::newRow("unknown certificate")
            << QStringList{certificatePath, signInPath} << 403
            << QByteArray(R"({"error_message":" Сертификат отозван "})")
            << "Ошибка (403) Сертификат отозван" << true;
        QTest::newRow("another one is unknown") // which takes nothing from the one signed in
            << QStringList{certificatePath, signInPath} << 403 << QByteArray("{}")
            << "Ошибка (403) Нет доступа к запрашиваемой информации" << false;
    }
    void refusalsAreToldAndMakeNoHalfSetup()
    {
        QFETCH(const QStringList, paths);
        QFETCH(const int, code);
        QFETCH(const QByteArray, answer);
        QFETCH(const QString, error);
        QFETCH(const bool, forgets);
        m_world->state.session.setAccess(forgets ? m_world->certificate.thumbprint : u"old"_qs, {});
        m_world->state.session.accept("old token");

        PracticeServer &server = m_world->stand.server;
        for (const QString &path : paths) {
            if (code == 0)
                server.disturbNext(path, PracticeServer::Trouble::HangUp);
            else
                server.answerNext(path, {code, answer});
        }
        const SetupOutcome outcome =
            setUpExchange(m_world->exchange, m_world->certificate, m_world->ask);
        QVERIFY(!outcome.isSetUp);
        QCOMPARE(outcome.error, error);
        QCOMPARE(m_world->stored("CRPT", "ThumbPrint").isEmpty(), forgets);
        QCOMPARE(m_world->state.session.TokenValid(), !forgets);
        QCOMPARE(m_world->state.participant.inn(), "");
    }

    void signingPageIsSafeToOpen_data()
    {
        QTest::addColumn<QString>("address");
        QTest::addColumn<bool>("isTaken");
        QTest::newRow("https") << "https://podpis.example/sign?a=1" << true;
        QTest::newRow("this computer") << "http://127.0.0.1:8080/sign" << true;
        QTest::newRow("none wanted") << "" << true;
        QTest::newRow("http") << "http://podpis.example/sign" << false;
        QTest::newRow("looks like this computer") << "http://127.0.0.1@podpis.example/" << false;
        QTest::newRow("program") << "file:///usr/bin/true" << false;
        QTest::newRow("no host") << "https:///sign" << false;
        QTest::newRow("no scheme") << "podpis.example/sign" << false;
    }
    void signingPageIsSafeToOpen()
    {
        QFETCH(const QString, address);
        QFETCH(const bool, isTaken);
        Settings &settings = m_world->state.settings;
        const QString usual = signingPage(settings);
        QVERIFY(usual.startsWith("https://"));
        settings.WriteString("Hosts", "SigningPage", address);
        QCOMPARE(signingPage(settings), isTaken ? address : usual);
    }

    void withoutCertificateThePanelTellsWhereItBelongs()
    {
        const QTemporaryDir folder;
        const QString keys = folder.filePath("Сертификаты");
        CadesSigner signer(keys, [](auto...) { return std::nullopt; });
        ProgramState state(ProgramFolder(folder.path()), signer);
        OperatorExchange exchange(state);
        Journal journal(state);
        OrderTable orders;
        AccessPanel panel({exchange, journal, orders});
        panel.shown();
        panel.show();
        auto *hint = panel.findChild<QWidget *>("pNoCertificate");
        QVERIFY(hint->isVisible());

        QDesktopServices::setUrlHandler("file", this, "openFolder");
        panel.findChild<QPushButton *>("btnKeyFolder")->click();
        QDesktopServices::unsetUrlHandler("file");
        QCOMPARE(m_openedFolder, keys);
        QVERIFY(QDir(keys).exists());

        QVERIFY(!makePracticeCertificate({keys}).isEmpty());
        panel.findChild<QPushButton *>("btnReadKeys")->click();
        QVERIFY(!hint->isVisible());
        auto *certificates = panel.findChild<QComboBox *>("cmbCertificates");
        QCOMPARE(certificates->count(), 1);

        setClock([] { return QDateTime({2099, 1, 1}, {12, 0}); });
        panel.shown();
        setClock({});
        QVERIFY(panel.findChild<QWidget *>("lbExpired")->isVisible());
        QVERIFY(!panel.findChild<QWidget *>("lbNoCertificate")->isVisible());
        QVERIFY(certificates->placeholderText().contains("истёк"));
    }

    void panelLeadsThroughTheSetup()
    {
        m_world->stand.signIn.grantPowerOfAttorney(PracticeInn, {"ООО \"Аксель\"", axle});
        m_world->stand.signIn.grantPowerOfAttorney(PracticeInn, {"ООО \"Колесо & Ось\"", wheel});
        m_world->state.participant.setInn(wheel);
        Journal journal(m_world->state);
        OrderTable orders;
        AccessPanel panel({m_world->exchange, journal, orders});
        QSignalSpy setUp(&panel, &AccessPanel::setUpChanged);
        QSignalSpy errors(&panel, &OperatorPanel::errorText);
        panel.shown();
        panel.show();
        auto *certificates = panel.findChild<QComboBox *>("cmbCertificates");
        auto *wizard = panel.findChild<QPushButton *>("btnGetToken");
        QCOMPARE(certificates->count(), 1);
        QCOMPARE(certificates->currentIndex(), -1); // another company's is never proposed
        certificates->setCurrentIndex(0);

        m_world->stand.server.answerNext("/api/v3/true-api/auth/key", {500, ""});
        wizard->click();
        QVERIFY(errors.last().first().toString().startsWith("Ошибка (500)"));
        QVERIFY(wizard->isVisible() && wizard->isEnabled());

        QString offered;
        pressInDialog("Button1", [&offered](QWidget *dialog) {
            for (const QRadioButton *organisation : dialog->findChildren<QRadioButton *>())
                offered += organisation->isChecked() ? organisation->text() : QString();
        });
        wizard->click();
        QCOMPARE(offered, "ООО \"Колесо && Ось\" ИНН " + wheel);
        QCOMPARE(m_world->bearerInn(), wheel);
        QCOMPARE(setUp.size(), 1);
        QVERIFY(panel.isSetUp() && !wizard->isVisible());
        QCOMPARE(panel.findChild<QLineEdit *>("edFIO")->text(), "Иванова Анна Петровна");

        emit certificates->activated(0);
        QVERIFY(panel.isSetUp() && wizard->isVisible()); // to look at one changes nothing yet
    }
};

REGISTER_TEST(TestExchangeSetup)
#include "test_exchange_setup.moc"
