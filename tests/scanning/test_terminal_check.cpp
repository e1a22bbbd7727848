#include "scripted_dialogs.h"
#include "string_grid.h"
#include "terminal_check.h"
#include "test_registry.h"
#include "test_state.h"

namespace
{
const QString a = "010460123456789021AAAAAAAAAAAAA";
const QString b = "010460123456789021BBBBBBBBBBBBB";
const QString c = "010460123456789021CCCCCCCCCCCCC";
const QString sscc = "00460123456789012345";
} // namespace

class TestTerminalCheck : public QObject
{
    Q_OBJECT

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
        QTest::newRow("with check part") << a + checkPart << a;
        QTest::newRow("with the scanner's marker") << u"\u00E8\x1D"_qs + a + checkPart << a;
        QTest::newRow("bracketed") << bracketed + "91EE1192abc" << a;
        QTest::newRow("quoted and bracketed") << '"' + bracketed + '"' << a;
        QTest::newRow("quoted") << '"' + a + '"' << a;
        QTest::newRow("with a quantity") << a + "\t1\r" << a;
        QTest::newRow("package with a quantity") << sscc + ";1;" << sscc;
        QTest::newRow("two brackets") << "(0"
                                      << "(0";
    }
    void codeIsFoundInTheLine()
    {
        QFETCH(QString, line);
        QFETCH(QString, code);
        QCOMPARE(terminalCodes("\r\n  \n" + line + "\n"), QStringList(code));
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
        QTest::newRow("repeated") << QStringList{a, a} << QStringList{a, a} << none << none
                                  << QStringList{a};
        QTest::newRow("another letter case is another code")
            << QStringList{a} << QStringList{a.toLower()} << QStringList{a}
            << QStringList{a.toLower()} << none;
        QTest::newRow("package with and without 00")
            << QStringList{sscc.sliced(2)} << QStringList{sscc} << none << none
            << QStringList{sscc};
        QTest::newRow("empty table")
            << QStringList{""} << QStringList{a} << none << QStringList{a} << none;
    }
    void codesAreSorted()
    {
        QFETCH(QStringList, table);
        QFETCH(QStringList, terminal);
        const TerminalCheck check = checkTerminalCodes(table, terminal);
        QTEST(check.missing, "missing");
        QTEST(check.extra, "extra");
        QTEST(check.matched, "matched");
    }

    void tableBecomesTheOutcome()
    {
        TestState test;
        const auto state = test.start();
        state->codeTable.load({{"", a, "x"}, {"", b, "y"}}, codeLayout(TableContent::Codes),
                              TableSource::CZ);
        const auto write = [&](const QString &name, const QString &text) {
            QFile file(test.folder.filePath(name));
            return file.open(QIODevice::WriteOnly) && file.write(text.toUtf8()) >= 0
                       ? file.fileName()
                       : QString();
        };
        const QString empty = write("empty.txt", "");
        const QString found = write("found.txt", u"\uFEFF"_qs + b + "\r\n" + c);
        ScriptedDialogs dialogs(
            {{"Файл выгрузки из ТСД", QStringList()},
             {"Файл выгрузки из ТСД", {empty}},
             {"Не удалось открыть файл выгрузки из ТСД", QMessageBox::Ok},
             {"Файл выгрузки из ТСД", {found}},
             {"Совпадений : \t\t\t\t1\r\nОтсутствуют: \t\t\t\t1\r\nЛишние в ТСД:\t\t\t\t1",
              QMessageBox::Ok}});

        QVERIFY(!compareWithTerminal(nullptr, *state));
        QVERIFY(!compareWithTerminal(nullptr, *state));
        QCOMPARE(factsOf(state->codeTable, 0).checkPart, QString("x"));

        QVERIFY(compareWithTerminal(nullptr, *state));
        const QList<GridModel::Row> expected = {
            {"1", a, "", "НЕ НАЙДЕН"}, {"2", c, "", "ЛИШНИЙ"}, {"3", b, "", "НАЙДЕН"}};
        QCOMPARE(state->codeTable.rows(), 3);
        for (int row = 0; row < 3; ++row)
            QCOMPARE(state->codeTable.row(row), expected.at(row));
    }
};

REGISTER_TEST(TestTerminalCheck)
#include "test_terminal_check.moc"
