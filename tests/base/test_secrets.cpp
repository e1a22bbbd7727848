#include "secrets.h"

#include "ini_file.h"
#include "test_registry.h"

#include <QTemporaryDir>

class TestSecrets : public QObject
{
    Q_OBJECT

private slots:
    void opensWhatWasSealed()
    {
        const QTemporaryDir folder;
        const QString keyFile = folder.filePath("key");
        const QString secret = "Пароль €, sealed:abc";
        const QString sealed = Secrets(keyFile).seal(secret).value();
        QVERIFY(sealed.startsWith("sealed:"));
        QVERIFY(std::all_of(sealed.begin(), sealed.end(),
                            [](QChar c) { return c > ' ' && c.unicode() < 127; }));
        QCOMPARE(Secrets(keyFile).open(sealed), secret);
        QVERIFY(Secrets(keyFile).seal(secret) != sealed);
        QCOMPARE(QFile::permissions(keyFile) & (QFile::ReadGroup | QFile::ReadOther),
                 QFile::Permissions());

        // Older installations stored clear texts.
        QCOMPARE(Secrets(keyFile).open("eyJhbGciOi"), "eyJhbGciOi");
        QCOMPARE(Secrets(keyFile).seal(""), "");

        QString damaged = sealed;
        damaged[20] = damaged[20] == 'A' ? 'B' : 'A';
        QCOMPARE(Secrets(keyFile).open(damaged), std::nullopt);
        QCOMPARE(Secrets(keyFile).open("sealed:AAAA"), std::nullopt);
        QCOMPARE(Secrets(folder.filePath("other")).open(sealed), std::nullopt);
    }

    void aLostKeyIsToldOnce()
    {
        const QTemporaryDir folder;
        const QString keyFile = folder.filePath("Gondavel.key");
        IniFile settings(folder.filePath("Gondavel.ini"));
        const Secrets secrets(keyFile, settings.fileName());
        settings.WriteString("CRPT", "TokenCRPT", "eyJhbGciOi");
        QVERIFY(!secrets.replaceLostKey());
        settings.WriteString("CRPT", "TokenCRPT", *Secrets(keyFile).seal("token"));
        QVERIFY(!secrets.replaceLostKey());
        QVERIFY(QFile::remove(keyFile));
        QVERIFY(secrets.replaceLostKey());
        QVERIFY(!secrets.replaceLostKey());
    }

    void keepsADamagedKeyFile()
    {
        const QTemporaryDir folder;
        QFile file(folder.filePath("key"));
        QVERIFY(file.open(QIODevice::ReadWrite));
        file.write("short");
        file.flush();
        QCOMPARE(Secrets(file.fileName()).seal("secret"), std::nullopt);
        file.seek(0);
        QCOMPARE(file.readAll(), "short");
        QCOMPARE(Secrets(folder.filePath("missing/key")).seal("secret"), std::nullopt);
    }
};

REGISTER_TEST(TestSecrets)
#include "test_secrets.moc"
