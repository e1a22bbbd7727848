#include "whole_file.h"

#include "file_faults.h"
#include "ini_file.h"
#include "secrets.h"
#include "test_registry.h"

#include <QTemporaryDir>

class TestWholeFile : public QObject
{
    Q_OBJECT

private slots:
    void faultsOfTheDiskSpoilNothing()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath("file");
        const auto bytes = [&] { return writeWholeFile(fileName, QByteArray(20000, 'x')); };
        QCOMPARE(FileFaults::whatGetsLost(fileName, bytes), "");
        const auto setting = [&] { return IniFile(fileName).WriteString("Ovner", "INN", "7701"); };
        QCOMPARE(FileFaults::whatGetsLost(fileName, setting, "[Ovner]\r\nUser=ООО\r\n"), "");
    }

    /// An earlier version that was killed left an empty key file, and no secret could be stored.
    void aKeyIsMadeWholeOrNotAtAll()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath("Gondavel.key");
        const auto seal = [&] { return Secrets(fileName).seal("token").has_value(); };
        QCOMPARE(FileFaults::whatGetsLost(fileName, seal, ""), "");
    }
};

REGISTER_TEST(TestWholeFile)
#include "test_whole_file.moc"
