#include "code_checks.h"
#include "marking_code.h"
#include "sample_codes.h"
#include "test_registry.h"

namespace
{
CodeLayout codes()
{
    return codeLayout(TableContent::Codes);
}
} // namespace

class TestCodeChecks : public QObject
{
    Q_OBJECT

private slots:
    void findsForeignCharacters();
    void findsBrokenCheckParts();
    void refusesLabelsThatCannotBeScanned();
    void keepsProductNames();
    void shortensLongLists();
    void findsRepeatedRows();
    void pricesMayStandInAnyColumn();
    void findsScannedCodes_data();
    void findsScannedCodes();
};

void TestCodeChecks::findsForeignCharacters()
{
    CodeTable table;
    table.load({{"", "0104%_"}, {"", "01 04"}, {"", "01С4"}}, codes(), TableSource::CZ);
    table.setFirstNumber(10);
    QCOMPARE(faultSummary(table), "Кодов с недопустимыми символами: 2");
    QCOMPARE(CheckKodSymbols(table), "11, 12, ");
    QCOMPARE(table.text(0, 3), "");
    QCOMPARE(table.text(2, 3), "ERROR");
}

void TestCodeChecks::findsBrokenCheckParts()
{
    const QString text(10, u'x');
    CodeTable table;
    table.load({{"", "a", kCheckPart}, {"", "b"}, {"", "c", "93xx"}, {"", "d", GS + text}}, codes(),
               TableSource::CZ);
    QCOMPARE(CheckCryptoTail(table), "2, 3, 4, ");
    QCOMPARE(table.text(0, 4), "");
    QCOMPARE(table.text(1, 4), "Отсутствует \"криптохвост\"");
    QCOMPARE(table.text(2, 4), "Отсутствует разделитель GS");
    QCOMPARE(table.text(3, 4), "Отсутствуют разделители GS");
}

void TestCodeChecks::refusesLabelsThatCannotBeScanned()
{
    CodeTable table;
    table.load({{"", kIdentifier, kCheckPart, "ОШИБКА GS"},
                {"", kIdentifier, QString(kCheckPart).replace(7, 1, " ")},
                {"", kIdentifier, kCheckPart.left(53)},
                {"", "146000000000000012"}},
               codeLayout(TableContent::Statuses), TableSource::CZ);
    QCOMPARE(checkForPrint(table, {3, 3}), "");
    QVERIFY(checkForPrint(table).contains("В кодах  2, 3,  обнаружены ошибки"));
    QCOMPARE(table.text(0, 3), "");
    QCOMPARE(table.text(1, 3), "ОШИБКА GS");
    QCOMPARE(table.text(2, 3), "ОШИБКА ДЛИНЫ КОДА");
    table.deleteRows(1, 2);
    QCOMPARE(checkForPrint(table), "");
    table.setText(0, CodeTable::Identifier, kIdentifier + ';');
    QVERIFY(!checkForPrint(table).isEmpty());
    QCOMPARE(table.text(0, 3), "ОШИБКА ДЛИНЫ КОДА");
}

void TestCodeChecks::keepsProductNames()
{
    CodeTable table;
    table.load({{"", kIdentifier, kCheckPart, "Шина"},
                {"", kIdentifier, "", "Диск"},
                {"", kIdentifier, kCheckPart, "КМ/КИ не найден"}},
               codeLayout(TableContent::ProducerCodes), TableSource::CZ);
    QVERIFY(!checkForPrint(table).isEmpty());
    QCOMPARE(table.text(0, 3), "Шина");
    QCOMPARE(table.text(1, 3), "Диск");
    QCOMPARE(table.text(2, 3), ""); // the operator's words, not a name
    QCOMPARE(factsOf(table, 1).status, "ОШИБКА ДЛИНЫ КОДА");
}

void TestCodeChecks::shortensLongLists()
{
    CodeTable table;
    table.setRows(20);
    QVERIFY(checkForPrint(table).contains(
        "1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 ... и других (всего 20) обнаружены"));
}

void TestCodeChecks::findsRepeatedRows()
{
    CodeTable table;
    table.load({{"", "a"}, {"", ""}, {"", "A"}, {"", "a"}, {"", ""}, {"", "a"}}, codes(),
               TableSource::CZ);
    QStringList found;
    for (const RepeatedRow &repeated : repeatedRows(table, 1))
        found << QString::number(repeated.row) + "=" + QString::number(repeated.first);
    QCOMPARE(found, (QStringList{"3=0", "4=1", "5=0"}));
}

void TestCodeChecks::pricesMayStandInAnyColumn()
{
    CodeTable table;
    table.load({{"", "a"}, {"", "b"}}, codeLayout(TableContent::Sales), TableSource::OZ);
    table.setText(1, table.column(&CodeFacts::price), "0,00"); // Ozon tells none
    QVERIFY(!hasPrices(table));
    table.setText(1, table.addColumns({{nullptr, "Цена, руб"}}), "1 250,00");
    QVERIFY(hasPrices(table));
}

void TestCodeChecks::findsScannedCodes_data()
{
    QTest::addColumn<QString>("scanned");
    QTest::addColumn<int>("row");
    const QString milk = "0104600000000015215aBcDe";
    QTest::newRow("whole") << kCode << 1;
    QTest::newRow("with its marker") << FNC1 + kCode << 1;
    QTest::newRow("separators lost") << QString(kCode).remove(GS) << 1;
    QTest::newRow("separators written out") << QString(kCode).replace(GS, "\\u001d") << 1;
    QTest::newRow("brackets")
        << QString(kCode).insert(18, ')').insert(16, '(').insert(2, ')').prepend('(') << 1;
    QTest::newRow("short") << milk + GS + "93abcd" << 2;
    QTest::newRow("package") << "00146000000000000012" << 3;
    QTest::newRow("package in brackets") << "(00)146000000000000012" << 3;
    QTest::newRow("begins like others") << kIdentifier.first(25) << -1;
    QTest::newRow("another one") << "0104600000000015215zzzzzzzzzzzz" << -1;
    QTest::newRow("words") << "Шина" << -1;
}

void TestCodeChecks::findsScannedCodes()
{
    QFETCH(QString, scanned);
    CodeTable table;
    table.load(
        {{"", ""}, {"", kIdentifier}, {"", "0104600000000015215aBcDe"}, {"", "146000000000000012"}},
        codes(), TableSource::CZ);
    QTEST(findScannedCode(table, scanned), "row");
}

REGISTER_TEST(TestCodeChecks)
#include "test_code_checks.moc"
