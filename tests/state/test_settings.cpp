#include "settings.h"

#include "test_registry.h"

#include <QTemporaryDir>

class TestSettings : public QObject
{
    Q_OBJECT

private slots:
    void secretsAreNotReadable()
    {
        const QTemporaryDir folder;
        const QString name = folder.filePath("Gondavel.ini");
        Settings settings(name);
        settings.WriteString("CRPT", "TokenCRPT", "an older token");
        QCOMPARE(settings.ReadSecret("CRPT", "TokenCRPT"), "an older token");

        QVERIFY(settings.WriteSecret("CRPT", "TokenCRPT", "abc"));
        QVERIFY(!settings.ReadString("CRPT", "TokenCRPT").contains("abc"));
        QCOMPARE(Settings(name).ReadSecret("CRPT", "TokenCRPT"), "abc");
        QCOMPARE(settings.ReadSecret("CRPT", "None"), "");

        // On another computer there is no key.
        QVERIFY(QFile::remove(folder.filePath("Gondavel.key")));
        QCOMPARE(settings.ReadSecret("CRPT", "TokenCRPT"), "");
    }

    void tellsWhenASecretCannotBeStored()
    {
        QStringList messages;
        IniFile::setWriteFailureHandler([&](const QString &text) { messages << text; });
        const auto restore = qScopeGuard([] { IniFile::setWriteFailureHandler({}); });

        const QTemporaryDir folder;
        const QString key = folder.filePath("Gondavel.key");
        QVERIFY(QDir().mkdir(key)); // where the key belongs stands something else
        Settings settings(folder.filePath("Gondavel.ini"));
        QVERIFY(!settings.WriteSecret("CRPT", "TokenCRPT", "abc"));
        QCOMPARE(messages, {"Unable to write to " + key});
    }
};

REGISTER_TEST(TestSettings)
#include "test_settings.moc"
