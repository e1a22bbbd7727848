#include "program_folder.h"

#include "test_registry.h"

#include <QTemporaryDir>

class TestProgramFolder : public QObject
{
    Q_OBJECT

private slots:
    void usual_data()
    {
        QTest::addColumn<QStringList>("inUse");
        QTest::addColumn<QString>("usual");
        QTest::newRow("none yet") << QStringList{} << "gondavel";
        QTest::newRow("the usual one") << QStringList{"gondavel"} << "gondavel";
        QTest::newRow("an old one copied there") << QStringList{"Gondavel"} << "Gondavel";
        QTest::newRow("both") << QStringList{"Gondavel", "gondavel"} << "gondavel";
    }
    void usual()
    {
        QFETCH(QStringList, inUse);
        const QTemporaryDir data;
        const QByteArray before = qgetenv("XDG_DATA_HOME");
        qputenv("XDG_DATA_HOME", QFile::encodeName(data.path()));
        const auto restore = qScopeGuard([&] { qputenv("XDG_DATA_HOME", before); });
        for (const QString &name : inUse) {
            QFile settings(ProgramFolder(data.filePath(name)).settingsFile());
            QVERIFY(settings.open(QIODevice::WriteOnly));
        }
        QFETCH(QString, usual);
        QCOMPARE(ProgramFolder::usual().path(), data.filePath(usual));
    }
};

REGISTER_TEST(TestProgramFolder)
#include "test_program_folder.moc"
