#include "whole_file.h"

#include "exchange_log.h"
#include "file_faults.h"
#include "ini_file.h"
#include "secrets.h"
#include "test_registry.h"

#include <QSignalSpy>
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

    void aLogThatFindsNoRoomKeepsItsEntriesAndSaysSo()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath("GridLog.txt");
        FileFaults::begin(FileFaults::Kind::None, 0);
        ExchangeLog(fileName).printlog("first", true);
        const int all = FileFaults::end();
        QVERIFY(all > 1);
        const std::optional<QByteArray> before = readWholeFile(fileName);
        for (int operation = 1; operation <= all; ++operation) {
            ExchangeLog log(fileName);
            const QSignalSpy failed(&log, &ExchangeLog::failed);
            FileFaults::begin(FileFaults::Kind::DiskFull, operation);
            log.printlog("second", true);
            FileFaults::end();
            QCOMPARE(failed.size(), 1);
            QCOMPARE(readWholeFile(fileName), before);
        }
    }
};

REGISTER_TEST(TestWholeFile)
#include "test_whole_file.moc"
