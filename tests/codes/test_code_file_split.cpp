#include "code_file_split.h"

#include "file_faults.h"
#include "test_registry.h"

#include <QTemporaryDir>

namespace
{
QByteArray codes(int from, int to, const QByteArray &lineEnd = "\r\n")
{
    QByteArray lines;
    for (int code = from; code <= to; ++code)
        lines += "0104607112345678215\x1D\xE8" + QByteArray::number(code) + lineEnd;
    return lines;
}

QByteArray contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("(not there)");
}

void writeFile(const QString &fileName, const QByteArray &content)
{
    QFile file(fileName);
    QVERIFY(file.open(QIODevice::WriteOnly));
    QCOMPARE(file.write(content), content.size());
}

bool never(const QStringList &)
{
    return false;
}
} // namespace

class TestCodeFileSplit : public QObject
{
    Q_OBJECT

private slots:
    void cutsAndNames_data()
    {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<int>("size");
        QTest::addColumn<QStringList>("names");
        QTest::addColumn<QByteArray>("last");

        QTest::newRow("remainder")
            << "коды.csv" << codes(1, 12000) << 5000
            << QStringList{"коды_N1.csv", "коды_N2.csv", "коды_N3.csv"} << codes(10001, 12000);
        QTest::newRow("no remainder") << "коды.csv" << codes(1, 10) << 5
                                      << QStringList{"коды_N1.csv", "коды_N2.csv"} << codes(6, 10);
        QTest::newRow("two digits, long name, empty lines, no last line end")
            << "order_12345678-90ab.part.csv"
            << "\n\n" + codes(1, 10, "\n\n").chopped(2) << 1
            << QStringList{"order_12345678_N01.csv", "order_12345678_N02.csv",
                           "order_12345678_N03.csv", "order_12345678_N04.csv",
                           "order_12345678_N05.csv", "order_12345678_N06.csv",
                           "order_12345678_N07.csv", "order_12345678_N08.csv",
                           "order_12345678_N09.csv", "order_12345678_N10.csv"}
            << codes(10, 10);
    }
    void cutsAndNames()
    {
        QFETCH(QString, name);
        QFETCH(QByteArray, content);
        QFETCH(int, size);
        QFETCH(QStringList, names);
        const QTemporaryDir folder;
        const QString source = folder.filePath(name);
        writeFile(source, content);

        const CodeFileSplit split = SplitCodeFile(source, folder.path(), size, never);
        QCOMPARE(split.error, "");
        QCOMPARE(split.parts, names.size());
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files, QDir::Name).size(), names.size() + 1);
        QCOMPARE(contentOf(source), content);
        QByteArray first = contentOf(folder.filePath(names.first()));
        QCOMPARE(first, codes(1, size));
        QTEST(contentOf(folder.filePath(names.last())), "last");
    }

    void existingFilesAreReplacedOnlyWhenAgreed()
    {
        const QTemporaryDir folder;
        const QString source = folder.filePath("order_12345678_gtin_2.csv");
        const QString part = folder.filePath("order_12345678_N2.csv");
        writeFile(source, codes(1, 3));
        writeFile(part, "codes of another file");

        QStringList asked;
        const auto answer = [&](bool yes) {
            return [&asked, yes](const QStringList &existing) {
                asked = existing;
                return yes;
            };
        };
        CodeFileSplit split = SplitCodeFile(source, folder.path(), 2, answer(false));
        QCOMPARE(split.parts, 0);
        QCOMPARE(split.error, "");
        QCOMPARE(asked, QStringList(part));
        QCOMPARE(contentOf(part), "codes of another file");
        QVERIFY(!QFile::exists(folder.filePath("order_12345678_N1.csv")));

        split = SplitCodeFile(source, folder.path(), 2, answer(true));
        QCOMPARE(split.parts, 2);
        QCOMPARE(contentOf(part), codes(3, 3));
    }

    // The parts of a part can bear its name: the first would replace all codes by some of them.
    void theSourceIsNeverReplaced()
    {
        const QTemporaryDir folder;
        const QString source = folder.filePath("order_12345678_N1.csv");
        writeFile(source, codes(1, 4));
        const auto yes = [](const QStringList &) { return true; };
        QVERIFY(SplitCodeFile(source, folder.path(), 2, yes).error.contains("Переименуйте"));
        QCOMPARE(contentOf(source), codes(1, 4));
    }

    void aFaultOfTheDiskIsNoSuccess()
    {
        const QTemporaryDir folder;
        const QString source = folder.filePath("order.csv");
        writeFile(source, codes(1, 3));
        const auto split = [&] {
            return SplitCodeFile(source, folder.path(), 3, [](const QStringList &) {
                       return true;
                   }).parts == 1;
        };
        QCOMPARE(FileFaults::whatGetsLost(folder.filePath("order_N1.csv"), split), "");
    }

    void refuses_data()
    {
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<int>("size");
        QTest::newRow("no codes") << QByteArray("\r\n \r\n") << 5000;
        QTest::newRow("a workbook") << QByteArray("PK\x03\x04\n\0", 6) << 5000;
        QTest::newRow("parts of nothing") << codes(1, 2) << 0;
    }
    void refuses()
    {
        QFETCH(QByteArray, content);
        QFETCH(int, size);
        const QTemporaryDir folder;
        writeFile(folder.filePath("a.csv"), content);
        const CodeFileSplit split =
            SplitCodeFile(folder.filePath("a.csv"), folder.path(), size, never);
        QCOMPARE(split.parts, 0);
        QVERIFY(!split.error.isEmpty());
    }

    void tellsWhenAPartCannotBeWritten()
    {
        const QTemporaryDir folder;
        writeFile(folder.filePath("a.csv"), codes(1, 2));
        const QString missing = folder.filePath("none");
        const CodeFileSplit split = SplitCodeFile(folder.filePath("a.csv"), missing, 1, never);
        QCOMPARE(split.parts, 0);
        QVERIFY(split.error.contains(missing + "/a_N1.csv"));
    }
};

REGISTER_TEST(TestCodeFileSplit)
#include "test_code_file_split.moc"
