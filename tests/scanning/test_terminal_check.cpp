/*
 * Checks how codes read from a data terminal's file are recognised and compared with the code
 * table. The first two tests feed terminalCodes and checkTerminalCodes directly, row by row. The
 * last one runs compareWithTerminal on real files in a temporary folder, with ScriptedDialogs
 * answering each dialog in turn, and then looks at the table it leaves behind. A refused
 * comparison has to leave the table alone, while a successful one rewrites it.
 */
#include "code_lines.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "terminal_check.h"
#include "test_registry.h"
#include "test_state.h"

namespace
{
// 01 and 14 digits, then 21 and a serial of 13 characters; the three codes differ only in the
// serial.
const QString a = "010460123456789021AAAAAAAAAAAAA";
const QString b = "010460123456789021BBBBBBBBBBBBB";
const QString c = "010460123456789021CCCCCCCCCCCCC";
// A package code: 00 and 18 digits, 20 characters in all.
const QString sscc = "00460123456789012345";
} // namespace

class TestTerminalCheck : public QObject
{
    Q_OBJECT

    static QList<MarkingCode> codes(const QStringList &identifiers)
    {
        QList<MarkingCode> codes;
        for (const QString &identifier : identifiers)
            codes << MarkingCode{identifier, {}};
        return codes;
    }
    static QStringList identifiers(const QList<MarkingCode> &codes)
    {
        QStringList identifiers;
        for (const MarkingCode &code : codes)
            identifiers << code.identifier;
        return identifiers;
    }

private slots:
    void codeIsFoundInTheLine_data()
    {
        QTest::addColumn<QString>("line");
        QTest::addColumn<QString>("code");
        const QString checkPart = u"\x1D"
                                  "91EE11\x1D"
                                  "92abc"_qs;
        const QString bracketed = "(01)04601234567890(21)AAAAAAAAAAAAA";
        QTest::newRow("plain") << a << a;
        // Both semicolons belong to the 13-character serial ";A;AAAAAAAAAA", so a line cannot
        // simply be cut at the first semicolon. In the row after next, only the ";1" behind the
        // serial is a quantity and is dropped.
        const QString semicolons = "010460123456789021;A;AAAAAAAAAA";
        QTest::newRow("with a semicolon") << semicolons + checkPart << semicolons + checkPart;
        QTest::newRow("semicolon and quantity") << semicolons + ";1" << semicolons;
        QTest::newRow("with check part") << a + checkPart << a + checkPart;
        QTest::newRow("with the scanner's marker")
            << u"\u00E8\x1D"_qs + a + checkPart << a + checkPart;
        // The bracketed form has no \x1D in it, yet the result must have one after the
        // 13-character serial and another after 91EE11.
        QTest::newRow("bracketed") << bracketed + "91EE1192abc" << a + checkPart;
        QTest::newRow("quoted and bracketed") << '"' + bracketed + '"' << a;
        QTest::newRow("quoted") << '"' + a + '"' << a;
        QTest::newRow("with a quantity") << a + "\t1\r" << a;
        QTest::newRow("package with a quantity") << sscc + ";1;" << sscc;
    }
    void codeIsFoundInTheLine()
    {
        QFETCH(QString, line);
        QFETCH(QString, code);
        const QList<MarkingCode> codes = terminalCodes(CodeLines{{}, {line}, {}, {}});
        QCOMPARE(codes.size(), 1);
        // The two parts are joined again before comparing, so this test does not say where the
        // code is divided.
        QCOMPARE(codes.first().identifier + codes.first().checkPart, code);
    }

    void codesAreSorted_data()
    {
        QTest::addColumn<QStringList>("table");
        QTest::addColumn<QStringList>("terminal");
        QTest::addColumn<QStringList>("missing");
        QTest::addColumn<QStringList>("extra");
        QTest::addColumn<QStringList>("matched");
        const QStringList none;
        QTest::newRow("one of each") << QStringList{b, a} << QStringList{c, b} << QStringList{a}
                                     << QStringList{c} << QStringList{b};
        // A code that is repeated on both sides counts as one match.
        QTest::newRow("repeated") << QStringList{a, a} << QStringList{a, a} << none << none
                                  << QStringList{a};
        QTest::newRow("another letter case is another code")
            << QStringList{a} << QStringList{a.toLower()} << QStringList{a}
            << QStringList{a.toLower()} << none;
        // The table holds 18 digits and the terminal 20; they match, and the match is reported in
        // the form with 00.
        QTest::newRow("package with and without 00")
            << QStringList{sscc.sliced(2)} << QStringList{sscc} << none << none
            << QStringList{sscc};
        // A blank table row is not a code, so it must not be listed as missing.
        QTest::newRow("empty table")
            << QStringList{""} << QStringList{a} << none << QStringList{a} << none;
    }
    void codesAreSorted()
    {
        QFETCH(QStringList, table);
        QFETCH(QStringList, terminal);
        const TerminalCheck check = checkTerminalCodes(codes(table), codes(terminal));
        // QTEST fetches the expected column by its name, which is why only the two inputs are
        // fetched above.
        QTEST(identifiers(check.missing), "missing");
        QTEST(identifiers(check.extra), "extra");
        QTEST(identifiers(check.matched), "matched");
    }

    void tableBecomesTheOutcome()
    {
        TestState test;
        const auto state = test.start();
        state->codeTable.load({{"", a, "x"}, {"", b, "y"}}, codeLayout(TableContent::Codes),
                              TableSource::CZ);
        // Returns the path, or an empty string if writing fails. The file is closed when the
        // lambda ends, so its bytes are on disk before the comparison reads them.
        const auto write = [&](const QString &name, const QByteArray &bytes) {
            QFile file(test.folder.filePath(name));
            return file.open(QIODevice::WriteOnly) && file.write(bytes) >= 0 ? file.fileName()
                                                                             : QString();
        };
        const QString empty = write("empty.txt", "");
        // The length is given because the text would otherwise end at the zero byte after PK.
        const QString workbook = write("book.xlsx", QByteArray("PK\0\3 sheet1.xml and so on", 24));
        const QString others = write("others.txt", c.toUtf8());
        // The file begins with a UTF-8 byte order mark, which must not become part of the first
        // code.
        const QString found =
            write("found.txt", "\xEF\xBB\xBF" + (b + "\r\n" + c + "\x1D" + "91EE11").toUtf8());
        // The order is that of the calls below. One entry serves the cancelled file choice, then
        // two each serve the empty file, the workbook and the file without table codes, which
        // makes four refusals. The last two belong to the successful run.
        ScriptedDialogs dialogs(
            {{"Файл выгрузки из ТСД", QStringList()},
             {"Файл выгрузки из ТСД", {empty}},
             {"Не удалось открыть файл выгрузки из ТСД", QMessageBox::Ok},
             {"Файл выгрузки из ТСД", {workbook}},
             {"не является текстовым файлом", QMessageBox::Ok},
             {"Файл выгрузки из ТСД", {others}},
             {"нет ни одного кода из таблицы", QMessageBox::Cancel},
             {"Файл выгрузки из ТСД", {found}},
             {"Совпадений : \t\t\t\t1\r\nОтсутствуют: \t\t\t\t1\r\nЛишние в ТСД:\t\t\t\t1",
              QMessageBox::Ok}});

        for (int refused = 0; refused < 4; ++refused)
            QVERIFY(!compareWithTerminal(nullptr, *state));
        // The check part loaded at the start is still there, so the refusals changed nothing.
        QCOMPARE(factsOf(state->codeTable, 0).checkPart, QString("x"));

        QVERIFY(compareWithTerminal(nullptr, *state));
        // Missing codes come first, then extra ones, then matches, numbered afresh. The match
        // keeps the check part "y" from the table, while the extra code brings its own from the
        // file.
        const QList<GridModel::Row> expected = {{"1", a, "x", "НЕ НАЙДЕН"},
                                                {"2", c,
                                                 "\x1D"
                                                 "91EE11",
                                                 "ЛИШНИЙ"},
                                                {"3", b, "y", "НАЙДЕН"}};
        QCOMPARE(state->codeTable.rows(), 3);
        for (int row = 0; row < 3; ++row)
            QCOMPARE(state->codeTable.row(row), expected.at(row));
    }
};

REGISTER_TEST(TestTerminalCheck)
#include "test_terminal_check.moc"
