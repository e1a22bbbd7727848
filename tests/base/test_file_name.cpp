/*
 * Checks that typed texts become usable file names and that a file can really be saved under them.
 * Separators and line feeds turn into underscores, an empty name or the parent folder becomes a
 * single one, and long names are cut while a short extension stays.
 */
#include "file_name.h"

#include "test_registry.h"

#include <QSaveFile>
#include <QTemporaryDir>

class TestFileName : public QObject
{
    Q_OBJECT

private slots:
    void makesFileNames_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("name");
        for (const char *same : {"7701234567", "04601234567890", "Заказ №5: шины.csv", "..a",
                                 "a3f0c2d4-5b6e-4f70-8192-a3b4c5d6e7f8"})
            QTest::newRow(same) << same << same;
        QTest::newRow("way up") << "../../etc/passwd"
                                << ".._.._etc_passwd";
        QTest::newRow("other separator") << "C:\\x\n"
                                         << "C:_x_";
        QTest::newRow("parent") << ".."
                                << "_";
        QTest::newRow("empty") << ""
                               << "_";
        // The cut is at 248 bytes of UTF-8, not characters: щ takes two, so 122 * 2 + 4 = 248.
        QTest::newRow("long") << QString(300, u'щ') + ".csv" << QString(122, u'щ') + ".csv";
        // With the leading a, a 122nd щ would make 249 bytes, so 121 are kept.
        QTest::newRow("long, cut inside a character")
            << 'a' + QString(300, u'щ') + ".csv" << 'a' + QString(121, u'щ') + ".csv";
        QTest::newRow("long, without extension")
            << "a. " + QString(300, 'b') << "a. " + QString(245, 'b');
    }

    void makesFileNames()
    {
        QFETCH(QString, typed);
        const QString name = checkedFileName(typed);
        QTEST(name, "name");
        const QTemporaryDir folder;
        // QSaveFile first writes under a longer temporary name, so this also shows that the cut
        // leaves room for its suffix.
        QSaveFile file(folder.filePath(name));
        QVERIFY2(file.open(QIODevice::WriteOnly) && file.commit(), qPrintable(file.errorString()));
    }
};

REGISTER_TEST(TestFileName)
#include "test_file_name.moc"
