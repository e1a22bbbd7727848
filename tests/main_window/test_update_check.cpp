#include "activity.h"
#include "exchange_log.h"
#include "ini_file.h"
#include "new_version_dialog.h"
#include "openssl_handles.h"
#include "practice_server.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QLabel>
#include <QPushButton>
#include <QSignalSpy>

namespace
{
/// The maker with his key, his site, and a computer on which the program is installed.
struct Maker {
    Maker()
    {
        server.writeHosts(settings);
        uchar *encoded = nullptr;
        const int length = i2d_PUBKEY(key.get(), &encoded);
        settings.WriteString(
            "Maker", "PublicKey",
            QString::fromLatin1(QByteArray(reinterpret_cast<char *>(encoded), length).toBase64()));
        OPENSSL_free(encoded);
        write("gondavel", "old program");
        QFile::setPermissions(program(), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }

    QByteArray signature(const QByteArray &bytes) const
    {
        QByteArray made(64, '\0');
        size_t length = size_t(made.size());
        const std::unique_ptr<EVP_MD_CTX, OpenSslDeleter<EVP_MD_CTX_free>> context(
            EVP_MD_CTX_new());
        EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get());
        EVP_DigestSign(context.get(), reinterpret_cast<uchar *>(made.data()), &length,
                       reinterpret_cast<const uchar *>(bytes.constData()), size_t(bytes.size()));
        return made;
    }

    void publish(const QString &path, const QByteArray &content)
    {
        server.handle("GET", path, [content](const PracticeRequest &) {
            return PracticeReply{200, content};
        });
    }

    QString program() const { return folder.filePath("gondavel"); }
    void write(const QString &name, const QByteArray &content) const
    {
        QFile file(folder.filePath(name));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(content);
    }
    QByteArray content(const QString &name) const
    {
        QFile file(folder.filePath(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    PracticeServer server;
    QTemporaryDir folder;
    IniFile settings{folder.filePath("Gondavel.ini")};
    ExchangeLog log{folder.filePath("GridLog.txt")};
    KeyHandle key{EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519")};
};
} // namespace

class TestUpdateCheck : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QCoreApplication::setApplicationVersion("1.0.0.30"); }

    void versionsAreCompared_data()
    {
        QTest::addColumn<QByteArray>("site");
        QTest::addColumn<int>("code");
        QTest::addColumn<bool>("offered");
        QTest::addColumn<QString>("message");
        QTest::newRow("same") << QByteArray("1.0.0.30") << 200 << false
                              << "Bы используете актуальную версию 1.0.0.30";
        QTest::newRow("newer") << QByteArray("1.0.0.31") << 200 << true << "";
        QTest::newRow("older") << QByteArray("1.0.0.29") << 200 << true << "";
        QTest::newRow("line break") << QByteArray("1.0.0.30\r\n") << 200 << true << "";
        QTest::newRow("no such file")
            << QByteArray("1.0.0.31") << 404 << false << "Сайт обновлений не отвечает";
        QTest::newRow("login page") << QByteArray("<html>Войдите в сеть</html>") << 200 << false
                                    << "Сайт обновлений не отвечает";
    }
    void versionsAreCompared()
    {
        QFETCH(QByteArray, site);
        QFETCH(int, code);
        QFETCH(QString, message);
        Maker maker;
        maker.server.answerNext("/files/VersionGondavel.txt", {code, site});
        const ScriptedDialogs dialogs =
            message.isEmpty() ? ScriptedDialogs() : ScriptedDialogs({{message, QMessageBox::Ok}});
        TNewVers window(maker.settings, maker.log, nullptr, maker.program());
        window.checkForUpdate();
        QTEST(window.isVisible(), "offered");
    }

    void saysWhatTheSettingsLack()
    {
        Maker maker;
        maker.publish("/files/VersionGondavel.txt", "1.0.0.31");
        maker.settings.DeleteKey("Maker", "PublicKey");
        TNewVers window(maker.settings, maker.log, nullptr, maker.program());
        window.checkForUpdate();
        QVERIFY(!window.findChild<QPushButton *>("BitBtn1")->isEnabled());
        QVERIFY(window.findChild<QLabel *>("lbHint")->text().contains("нечем проверить"));
        window.close();

        const ScriptedDialogs dialogs({{"Адрес сайта с обновлениями не указан", QMessageBox::Ok}});
        maker.settings.EraseSection("Hosts");
        window.checkForUpdate();
        QVERIFY(!window.isVisible());
    }

    void onlyASignedProgramIsInstalled_data()
    {
        QTest::addColumn<QByteArray>("signedBytes"); // empty: no signature on the site
        QTest::addColumn<bool>("ownKey");
        QTest::addColumn<PracticeServer::Trouble>("trouble");
        QTest::addColumn<QString>("message");

        using Trouble = PracticeServer::Trouble;
        const QByteArray program = "new program";
        const QString notSigned = "нет верной подписи";
        QTest::newRow("signed") << program << true << Trouble::None << "Программа будет закрыта";
        QTest::newRow("changed") << QByteArray("other program") << true << Trouble::None
                                 << notSigned;
        QTest::newRow("no signature") << QByteArray() << true << Trouble::None << notSigned;
        QTest::newRow("another's key") << program << false << Trouble::None << notSigned;
        QTest::newRow("broken off") << program << true << Trouble::HangUpHalfway
                                    << "He удалось обновить Gondavel автоматически";
    }
    void onlyASignedProgramIsInstalled()
    {
        QFETCH(QByteArray, signedBytes);
        QFETCH(bool, ownKey);
        QFETCH(PracticeServer::Trouble, trouble);
        QFETCH(QString, message);
        Maker maker;
        maker.publish("/files/VersionGondavel.txt", "1.0.0.31");
        maker.publish("/files/Gondavel.exe", "new program");
        maker.server.disturbNext("/files/Gondavel.exe", trouble);
        if (!signedBytes.isEmpty())
            maker.publish("/files/Gondavel.exe.sig",
                          ownKey ? maker.signature(signedBytes) : Maker().signature(signedBytes));

        const ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
        TNewVers window(maker.settings, maker.log, nullptr, maker.program());
        const QSignalSpy replaced(&window, &TNewVers::programReplaced);
        window.checkForUpdate();
        auto *button = window.findChild<QPushButton *>("BitBtn1");
        button->click();
        QTRY_VERIFY(!dialogs.messages().isEmpty());

        const bool expected = message.startsWith("Программа");
        QCOMPARE(replaced.count(), int(expected));
        QCOMPARE(maker.content("gondavel"), expected ? "new program" : "old program");
        QCOMPARE(maker.content("GondavelOld"), expected ? "old program" : "");
        QVERIFY(QFileInfo(maker.program()).isExecutable());
        QVERIFY(!QFile::exists(maker.folder.filePath("GondavelNew.exe")));
    }

    void waitsUntilNothingIsUnderWay()
    {
        Maker maker;
        maker.publish("/files/VersionGondavel.txt", "1.0.0.31");
        maker.publish("/files/Gondavel.exe", "new program");
        maker.publish("/files/Gondavel.exe.sig", maker.signature("new program"));
        const ScriptedDialogs dialogs({{"Программа будет закрыта", QMessageBox::Ok}});
        TNewVers window(maker.settings, maker.log, nullptr, maker.program());
        window.checkForUpdate();
        {
            const Activity::Mark order;
            window.findChild<QPushButton *>("BitBtn1")->click();
            QTRY_VERIFY(QFile::exists(maker.folder.filePath("GondavelNew.exe")));
            QTest::qWait(50);
            QCOMPARE(maker.content("gondavel"), "old program");
        }
        QTRY_COMPARE(maker.content("gondavel"), "new program");
    }

    void endingTheProgramStopsTheDownload()
    {
        Maker maker;
        maker.publish("/files/VersionGondavel.txt", "1.0.0.31");
        maker.server.disturbNext("/files/Gondavel.exe", PracticeServer::Trouble::Stall);
        QElapsedTimer time;
        {
            TNewVers window(maker.settings, maker.log, nullptr, maker.program());
            window.checkForUpdate();
            window.findChild<QPushButton *>("BitBtn1")->click();
            QTRY_VERIFY(!maker.server.requests("/files/Gondavel.exe").isEmpty());
            time.start();
        }
        QVERIFY(time.elapsed() < 10000); // else as long as the site is silent
    }

    void oldProgramIsPutBack()
    {
        const Maker maker;
        ExchangeLog log(maker.folder.filePath("log"));
        const UpdateCheck update(maker.settings, log, maker.program());
        QVERIFY(!update.StartProgramSwap()); // nothing was downloaded
        QCOMPARE(maker.content("gondavel"), "old program");
    }
};

REGISTER_TEST(TestUpdateCheck)
#include "test_update_check.moc"
