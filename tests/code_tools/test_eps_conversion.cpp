/*
 * Checks the way from EPS files to PDF files and marking codes. epsAsPage is tested alone for the
 * cutting of the page; TConvertForm is then run with Ghostscript on symbols that epsOf draws from
 * encodeDataMatrix, and its rows, its closing message and the files left in the folder are
 * compared. The scripted dialogs hold the expected count of converted files.
 */
#include "convert_form.h"
#include "data_matrix.h"
#include "eps_conversion.h"
#include "marking_code.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTimer>

namespace
{
const QString identifier = "010460123456789021aBcDeFgHiJkLm";
// The literal is broken off after \x1D because the digits behind it would otherwise be read as
// part of the same escape.
const QString checkPart = u"\x1D"
                          "91EE06\x1D"
                          "92dGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGU="_qs;
constexpr int module = 3; // points

/// The symbol somewhere on the sheet, with no paper around it.
QByteArray epsOf(const QString &text)
{
    // The box begins at -40 20 and is written in small letters, so the reader must cope with a
    // negative corner and with either case. It ends right at the symbol, which leaves no white
    // margin.
    const DataMatrix symbol = encodeDataMatrix(text);
    const int side = symbol.size * module;
    QByteArray eps = "%!PS-Adobe-3.0 EPSF-3.0\n%%boundingbox:  -40 20 " +
                     QByteArray::number(side - 40) + " " + QByteArray::number(20 + side) +
                     "\n%%EndComments\n";
    for (int y = 0; y < symbol.size; ++y) {
        for (int x = 0; x < symbol.size; ++x) {
            // PostScript counts upwards and the symbol's rows run downwards, so the rows are
            // turned over: in a symbol of 20 modules row 0 is drawn at 20 + 19 * 3 = 77.
            if (symbol.isDark(x, y))
                eps += QByteArray::number(x * module - 40) + " " +
                       QByteArray::number(20 + (symbol.size - 1 - y) * module) + " 3 3 rectfill\n";
        }
    }
    return eps + "showpage\n%%EOF\n";
}

void write(const QString &fileName, const QByteArray &bytes)
{
    QFile file(fileName);
    // Failing here leaves only this function; the test is marked as failed but goes on.
    QVERIFY(file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size());
}

QByteArray read(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}
} // namespace

class TestEpsConversion : public QObject
{
    Q_OBJECT

private slots:
    void pageIsCutToThePicture()
    {
        QString error;
        // The corner 10 20 moves to zero, so 110 by 220 becomes a page of 100 by 200 and the
        // drawing is shifted by -10 -20. The old line end stays behind the inserted lines, which
        // makes the empty one.
        QCOMPARE(epsAsPage("%!PS\n%%BoundingBox: 10 20 110 220\r\nrest", error),
                 QByteArray("%!PS\n%%BoundingBox: 0 0 100 200\r\n"
                            "<< /PageSize [100 200] >> setpagedevice\r\n"
                            "gsave -10 -20 translate\r\n\r\nrest\r\ngrestore\r\n"));
    }

    void wrongBoxIsRefused_data()
    {
        QTest::addColumn<QByteArray>("eps");
        QTest::addColumn<QString>("reason");
        const QString missing = "Не удается найти ограничивающую рамку в файле:";
        const QString damaged = "Поврежденная ограничивающая рамка в файле:";
        QTest::newRow("none") << QByteArray("%!PS\nshowpage") << missing;
        QTest::newRow("empty") << QByteArray() << missing;
        QTest::newRow("later") << QByteArray("%%BoundingBox: (atend)\n") << damaged;
        // The numbers must stand on one line; the 4 on the next isn't taken as the fourth.
        QTest::newRow("three numbers") << QByteArray("%%BoundingBox: 1 2 3\n4") << damaged;
        QTest::newRow("cut off") << QByteArray("%%BoundingBox: 1 2") << damaged;
        QTest::newRow("no area") << QByteArray("%%BoundingBox: 5 5 5 5\n") << damaged;
    }
    void wrongBoxIsRefused()
    {
        QFETCH(QByteArray, eps);
        QString error;
        QCOMPARE(epsAsPage(eps, error), QByteArray());
        QTEST(error, "reason");
    }

    void filesBecomePdfAndCodes()
    {
        const QTemporaryDir root;
        // Blanks, Cyrillic letters and percent signs must come through, as must the brackets and
        // the dollar sign in the names below, whether a name is put into a message or handed to
        // another program.
        const QString folder = root.filePath("мои коды %d 100%");
        QVERIFY(QDir().mkpath(folder));
        const QStringList names = {folder + "/код 50% %s.eps",    folder + "/a b.eps",
                                   folder + "/-c;$(touch x).eps", folder + "/empty.eps",
                                   folder + "/wrong.eps",         folder + "/none.eps",
                                   folder + "/milk.eps"};
        const QString shortIdentifier = "0104601234567890215aBcDe";
        const QString shortCheckPart = u"\x1D"
                                       "93dGVz"_qs;
        write(names[0], epsOf(FNC1 + identifier + checkPart));
        write(names[1], epsOf(FNC1 + identifier.chopped(1) + "2" + checkPart));
        // A code without FNC1 and without a check part: it must come back whole, with the third
        // cell empty.
        write(names[2], epsOf("00046070000000001239"));
        write(names[6], epsOf(FNC1 + shortIdentifier + shortCheckPart));
        // A page without a symbol still becomes a PDF, so it counts as converted and is only named
        // among the files without codes.
        write(names[3], "%!PS\n%%BoundingBox: 0 0 50 50\nshowpage\n");
        // The stray bracket is an error in PostScript. This file and none.eps, which is never
        // written, are the two of seven that fail.
        write(names[4], "%!PS\n%%BoundingBox: 0 0 50 50\n) nonsense\n");
        // A PDF of this name is there already, so a b.eps gives its code but no new file. The
        // other name is taken too and must be left as it is.
        write(folder + "/a b.pdf", "the user's own");
        write(folder + "/a-b.pdf", "another one");

        const ScriptedDialogs dialogs({{"5 файл(ов) cконвертировано из 7", QMessageBox::Ok}});
        const CodeImport import = TConvertForm(nullptr).convert(names, findGhostscript());
        // The rows keep the order of the names, with nothing for the files that gave no code.
        const std::vector<QStringList> expected = {
            {"", identifier, checkPart},
            {"", identifier.chopped(1) + "2", checkPart},
            {"", "00046070000000001239", ""},
            {"", shortIdentifier, shortCheckPart},
        };
        QCOMPARE(import.rows, expected);
        const QString told = dialogs.messages().first().text;
        for (const QString &part :
             {"не найдены коды маркировки:\r\n" + names[3], "не изменены:\r\n" + names[1],
              "Произошла ошибка в GhostScript!\r\n\r\nпри конвертации файла:\r\n\r\n" + names[4],
              "Не удалось открыть файл:\r\n\r\n" + names[5]})
            QVERIFY2(told.contains(part), qPrintable(told));

        QCOMPARE(read(folder + "/a b.pdf"), QByteArray("the user's own"));
        QCOMPARE(read(folder + "/a-b.pdf"), QByteArray("another one"));
        QVERIFY(read(folder + "/код 50% %s.pdf").startsWith("%PDF"));
        // Six sources, two files of the user, four new ones.
        QCOMPARE(QDir(folder).entryList(QDir::Files).size(), 12);
    }

    void unreadableSymbolIsTold()
    {
        const QTemporaryDir folder;
        const QString name = folder.filePath("torn.eps");
        const QByteArray eps = epsOf(FNC1 + identifier + checkPart);
        // 14 is the length of the searched line with its line feed, so only the drawing is copied,
        // without head or showpage.
        const qsizetype begin = eps.indexOf("%%EndComments\n") + 14;
        const QByteArray symbol = eps.sliced(begin, eps.indexOf("showpage") - begin);
        // The symbol is drawn twice, the second time 200 points to the right. White then covers
        // the second one from 40 points behind its left edge, so one code can be read and one
        // can't.
        write(name, "%!PS\n%%BoundingBox: -50 0 350 200\n" + symbol + "200 0 translate\n" + symbol +
                        "1 setgray 0 0 60 200 rectfill\nshowpage\n");
        const ScriptedDialogs dialogs({{"1 файл(ов) cконвертировано из 1", QMessageBox::Ok}});
        const CodeImport import = TConvertForm(nullptr).convert({name}, findGhostscript());
        QCOMPARE(import.rows.size(), 1u);
        const QString told = dialogs.messages().first().text;
        QVERIFY2(told.contains("Прочитаны не все коды маркировки в файле:\r\n\r\n" + name),
                 qPrintable(told));
    }

    void conversionCanBeStopped()
    {
        const QTemporaryDir folder;
        const QString endless = folder.filePath("endless.eps");
        // Ghostscript would never finish this page by itself.
        write(endless, "%!PS\n%%BoundingBox: 0 0 50 50\n{ } loop\n");
        const ScriptedDialogs dialogs({{"0 файл(ов) cконвертировано из 1", QMessageBox::Ok}});
        TConvertForm form(nullptr);
        // The timer fires only if convert lets events through while it waits; otherwise the test
        // would hang.
        QTimer::singleShot(500, &form, &QDialog::reject);
        QVERIFY(!form.convert({endless}, findGhostscript()).ok());
        // Stopping must leave no half-written PDF behind.
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files), QStringList("endless.eps"));
    }
};

REGISTER_TEST(TestEpsConversion)
#include "test_eps_conversion.moc"
