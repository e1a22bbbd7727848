#include "machine_settings.h"

#include "test_registry.h"

#include <QTemporaryDir>

class TestMachineSettings : public QObject
{
    Q_OBJECT

private slots:
    void passwordIsKeptAsAHashThatAllMayRead()
    {
        const QTemporaryDir folder;
        const QString name = folder.filePath("gondavel/gondavel.ini");
        MachineSettings settings(name);
        QVERIFY(settings.mayWrite());
        QVERIFY(!settings.hasPassword());
        QVERIFY(!settings.isPassword(""));

        QVERIFY(settings.setPasswordAndPath("пароль", "/var/log/печать.log"));
        MachineSettings again(name);
        QVERIFY(again.hasPassword());
        QVERIFY(again.isPassword("пароль"));
        QVERIFY(!again.isPassword("Пароль"));
        QCOMPARE(again.PrintJournalPath(), "/var/log/печать.log");

        const QString stored = IniFile(name).ReadString("PrintJournal", "ID_v");
        QVERIFY(!stored.contains("пароль"));
        QVERIFY(!again.isPassword(stored));
        const QFile::Permissions open = QFile::permissions(name);
        QVERIFY(open.testFlag(QFile::ReadOther));
        QVERIFY(!open.testFlag(QFile::WriteOther) && !open.testFlag(QFile::WriteGroup));

        // Each password has a salt of its own.
        QVERIFY(settings.setPasswordAndPath("пароль", "/var/log/печать.log"));
        QVERIFY(IniFile(name).ReadString("PrintJournal", "ID_v") != stored);
    }

    void plainPasswordIsReplaced()
    {
        const QTemporaryDir folder;
        const QString name = folder.filePath("gondavel.ini");
        IniFile file(name);
        file.WriteString("Other", "Key", "stays");
        file.WriteString("PrintJournal", "ID_v", "old");

        MachineSettings settings(name);
        QVERIFY(!settings.isPassword("other"));
        QCOMPARE(file.ReadString("PrintJournal", "ID_v"), "old");
        QVERIFY(settings.isPassword("old"));
        QVERIFY(file.ReadString("PrintJournal", "ID_v") != "old");
        QVERIFY(settings.isPassword("old"));
        QCOMPARE(file.ReadString("Other", "Key"), "stays");
    }

    void tellsWhenItCannotBeWritten()
    {
        QStringList messages;
        IniFile::setWriteFailureHandler([&](const QString &text) { messages << text; });
        const auto restore = qScopeGuard([] { IniFile::setWriteFailureHandler({}); });

        // A file where the folder should be holds even an administrator up.
        const QTemporaryDir folder;
        QFile obstacle(folder.filePath("gondavel"));
        QVERIFY(obstacle.open(QIODevice::WriteOnly));
        MachineSettings settings(folder.filePath("gondavel/gondavel.ini"));
        QVERIFY(!settings.mayWrite());
        QVERIFY(!settings.setPrintJournalPath("/var/log/a.log"));
        QCOMPARE(messages, {folder.filePath("gondavel/gondavel.ini")});
    }
};

REGISTER_TEST(TestMachineSettings)
#include "test_machine_settings.moc"
