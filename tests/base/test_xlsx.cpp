#include "xlsx.h"

#include "test_registry.h"

#include <quazip.h>
#include <quazipfile.h>
#include <quazipnewinfo.h>

#include <QTemporaryDir>

namespace
{
using Parts = QMap<QString, QByteArray>;

/// The parts of a workbook with one sheet and a few styles.
Parts workbookParts(const QByteArray &rows)
{
    const QByteArray relation =
        "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";
    return {
        {"_rels/.rels", "<Relationships><Relationship Id='a' Type='" + relation +
                            "officeDocument' Target='xl/workbook.xml'/></Relationships>"},
        {"xl/_rels/workbook.xml.rels", "<Relationships>"
                                       "<Relationship Id='r2' Type='" +
                                           relation +
                                           "worksheet' Target='worksheets/one.xml'/>"
                                           "<Relationship Id='r1' Type='" +
                                           relation +
                                           "worksheet' Target='/xl/two.xml'/>"
                                           "<Relationship Id='r3' Type='" +
                                           relation +
                                           "styles' Target='styles.xml'/>"
                                           "<Relationship Id='r4' Type='" +
                                           relation +
                                           "sharedStrings' Target='texts.xml'/>"
                                           "</Relationships>"},
        {"xl/workbook.xml",
         "<workbook xmlns:r='x'><workbookPr/><sheets><sheet name='Первый' sheetId='7' r:id='r2'/>"
         "<sheet name='Второй' sheetId='1' r:id='r1'/></sheets></workbook>"},
        {"xl/styles.xml",
         "<styleSheet><numFmts><numFmt numFmtId='164' formatCode='dd/mm/yy;@'/>"
         "<numFmt numFmtId='165' formatCode='00000000000000'/>"
         "<numFmt numFmtId='166' formatCode='[Red]0.00\\ &quot;days&quot;_d'/></numFmts>"
         "<cellStyleXfs><xf numFmtId='14'/></cellStyleXfs>"
         "<cellXfs><xf numFmtId='0'/><xf numFmtId='14'/><xf numFmtId='164'/><xf numFmtId='165'/>"
         "<xf numFmtId='166'/><xf numFmtId='9'/><xf numFmtId='46'/></cellXfs></styleSheet>"},
        {"xl/texts.xml",
         "<sst><si><t>Шина</t></si><si><r><t>Ши</t></r><rPh sb='0' eb='1'><t>no</t></rPh>"
         "<r><rPr><b/></rPr><t xml:space='preserve'>на </t></r></si><si><t>01_x001D_91</t></si>"
         "</sst>"},
        {"xl/worksheets/one.xml",
         "<worksheet><cols/><sheetData>" + rows + "</sheetData></worksheet>"},
        {"xl/two.xml", "<worksheet><sheetData/></worksheet>"},
    };
}

void pack(const Parts &parts, const QString &fileName)
{
    QuaZip archive(fileName);
    QVERIFY(archive.open(QuaZip::mdCreate));
    for (auto part = parts.begin(); part != parts.end(); ++part) {
        QuaZipFile file(&archive);
        QVERIFY(file.open(QIODevice::WriteOnly, QuaZipNewInfo(part.key())));
        file.write(part.value());
    }
}
} // namespace

class TestXlsx : public QObject
{
    Q_OBJECT

private:
    QTemporaryDir m_folder;
    QString m_name = m_folder.filePath("книга.xlsx");

private slots:
    void readsCells_data()
    {
        QTest::addColumn<QByteArray>("cell");
        QTest::addColumn<QString>("text");
        const auto number = [](const char *value, int style, const char *text) {
            QTest::addRow("%s, style %d", value, style)
                << "<c r='A1' s='" + QByteArray::number(style) + "'><v>" + value + "</v></c>"
                << QString::fromUtf8(text);
        };
        number("4.6012345678901E+12", 0, "4601234567890.1");
        number("4.601234567890E+12", 0, "4601234567890");
        number("146012345678901234", 0, "146012345678901234");
        number("0.30000000000000004", 0, "0.3");
        number("-1234.5", 0, "-1234.5");
        number("1.0000000000000001E-5", 0, "0.00001");
        number("4601234567890", 3, "04601234567890");
        number("4.601234567890E+12", 3, "04601234567890");
        number("1.5", 4, "1.5");
        number("0.2", 5, "20%");
        number("45429", 1, "2024-05-17 00:00:00");
        number("45429.609629629627", 2, "2024-05-17 14:37:52");
        number("45429.999999999", 2, "2024-05-18 00:00:00");
        number("59", 1, "1900-02-28 00:00:00");
        number("0.25", 6, "06:00:00");
        number("-1", 1, "-1");
        const auto cell = [](const char *name, const char *xml, const char *text) {
            QTest::newRow(name) << QByteArray(xml) << QString::fromUtf8(text);
        };
        cell("shared", "<c t='s'><v>0</v></c>", "Шина");
        cell("fonts and reading aids", "<c t='s'><v>1</v></c>", "Шина ");
        cell("escaped GS", "<c t='s'><v>2</v></c>", "01_x001D_91");
        cell("no such shared text", "<c t='s'><v>9</v></c>", "");
        cell("inline", "<c t='inlineStr'><is><r><t>a</t></r><r><t>&lt;b</t></r></is></c>", "a<b");
        cell("formula", "<c t='str'><f>A2&amp;1</f><v>x1</v></c>", "x1");
        cell("boolean", "<c t='b'><v>1</v></c>", "TRUE");
        cell("error", "<c t='e'><v>#N/A</v></c>", "#N/A");
        cell("ISO date", "<c t='d'><v>2024-05-17T14:37:52</v></c>", "2024-05-17 14:37:52");
    }

    void readsCells()
    {
        QFETCH(QByteArray, cell);
        pack(workbookParts("<row>" + cell + "<c><v>1</v></c></row>"), m_name);
        const auto sheets = Xlsx::read(m_name);
        QVERIFY(sheets);
        QTEST(sheets->at(0).rows.value(0).value(0), "text");
        QCOMPARE(sheets->at(0).rows.value(0).value(1), "1");
    }

    void countsDaysFrom1904()
    {
        Parts parts = workbookParts("<row><c s='1'><v>43967</v></c></row>");
        parts["xl/workbook.xml"].replace("<workbookPr/>", "<workbookPr date1904='1'/>");
        pack(parts, m_name);
        QCOMPARE(Xlsx::read(m_name).value().at(0).rows.value(0), {"2024-05-17 00:00:00"});
    }

    void keepsPlaces()
    {
        pack(workbookParts("<row r='2'><c r='B2'><v>1</v></c><c r='AA2' s='1'/></row>"
                           "<row r='4'><c r='A4'><v>2</v></c></row><row r='1048576'/>"),
             m_name);
        const auto sheets = Xlsx::read(m_name);
        QVERIFY(sheets);
        QCOMPARE(sheets->size(), 2);
        QCOMPARE(sheets->at(0).name, "Первый");
        QCOMPARE(sheets->at(0).rows, QList<QStringList>({{}, {"", "1"}, {}, {"2"}}));
        QCOMPARE(sheets->at(1).name, "Второй");
        QVERIFY(sheets->at(1).rows.isEmpty());
    }

    void refusesWhatIsNoHonestWorkbook_data()
    {
        QTest::addColumn<QByteArray>("rows");
        QTest::newRow("XML that breaks off") << QByteArray("<row><c>");
        QTest::newRow("row outside") << QByteArray("<row r='1048577'><c><v>1</v></c></row>");
        QTest::newRow("column outside") << QByteArray("<row><c r='XFE1'><v>1</v></c></row>");
        QTest::newRow("endless column") << QByteArray("<row><c r='ZZZZZZZZZZ1'><v>1</v></c></row>");
        QTest::newRow("zip bomb") << QByteArray(50 * 1024 * 1024, ' ');
        QByteArray wide;
        for (int row = 1; row <= 700; ++row)
            wide += "<row><c r='XFD" + QByteArray::number(row) + "'><v>1</v></c></row>";
        QTest::newRow("only far cells") << wide;
    }

    void refusesWhatIsNoHonestWorkbook()
    {
        QFETCH(QByteArray, rows);
        pack(workbookParts(rows), m_name);
        QVERIFY(!Xlsx::read(m_name));
    }

    void refusesManySheetsWithATextAtTheirEnd()
    {
        Parts parts = workbookParts("<row r='1048576'><c><v>1</v></c></row>");
        QByteArray sheets;
        for (int i = 0; i < 12; ++i)
            sheets += "<sheet name='s' sheetId='7' r:id='r2'/>";
        parts["xl/workbook.xml"] =
            "<workbook xmlns:r='x'><workbookPr/><sheets>" + sheets + "</sheets></workbook>";
        pack(parts, m_name);
        QVERIFY(!Xlsx::read(m_name));
    }

    // A digit that changed on the way would be a wrong GTIN.
    void refusesDamagedFiles()
    {
        QVERIFY(Xlsx::write(m_name, {{"A", {{"04601234567890"}}, {}}}));
        QFile file(m_name);
        QVERIFY(file.open(QIODevice::ReadOnly));
        const QByteArray sound = file.readAll();
        file.close();
        const QString damagedName = m_folder.filePath("damaged.xlsx");
        const auto readsDamaged = [&](const QByteArray &bytes) {
            QFile damaged(damagedName);
            if (damaged.open(QIODevice::WriteOnly))
                damaged.write(bytes);
            damaged.close();
            return Xlsx::read(damagedName);
        };
        QVERIFY(readsDamaged(sound));
        QVERIFY(!readsDamaged(sound.first(sound.size() / 2)));
        QVERIFY(!readsDamaged("no archive"));
        for (qsizetype i = 0; i < sound.size(); i += 31) {
            QByteArray bytes = sound;
            bytes[i] = char(bytes.at(i) ^ 0x10);
            if (const auto sheets = readsDamaged(bytes); sheets && !sheets->isEmpty())
                QCOMPARE(sheets->at(0).rows.value(0), {"04601234567890"});
        }
    }

    void readsBackWhatItWrote()
    {
        Xlsx::Sheet sheet;
        sheet.name = "Коды маркировки";
        sheet.firstRowIsTitle = true;
        sheet.columnWidths = {0, 1000};
        sheet.rows = {{"№", "Код", "Имя"},
                      {"1",
                       "0104601234567890215\"<&>'\x1D"
                       "91EE11",
                       " края "},
                      {},
                      {"007", "", "две\nстроки"}};
        QVERIFY(Xlsx::write(m_name, {sheet, {"Пусто", {}, {}}}, {"ООО <Шина>", "Тест & Ко"}));
        const auto sheets = Xlsx::read(m_name);
        QVERIFY(sheets);
        QCOMPARE(sheets->size(), 2);
        QCOMPARE(sheets->at(0).name, sheet.name);
        sheet.rows[1][1].replace(QChar(0x1D), "_x001D_");
        QCOMPARE(sheets->at(0).rows, sheet.rows);

        QuaZip archive(m_name);
        QVERIFY(archive.open(QuaZip::mdUnzip) && archive.setCurrentFile("docProps/app.xml"));
        QuaZipFile part(&archive);
        QVERIFY(part.open(QIODevice::ReadOnly));
        const QString description = QString::fromUtf8(part.readAll());
        QVERIFY(description.contains("<Application>Тест &amp; Ко</Application>"));
        QVERIFY(description.contains("<Company>ООО &lt;Шина&gt;</Company>"));
    }

    void leavesTheOldFileWhenItFails()
    {
        QVERIFY(Xlsx::write(m_name, {{"A", {{"old"}}, {}}}));
        QVERIFY(!Xlsx::write(m_name, {{"A", {{QString(32768, 'x')}}, {}}}));
        QVERIFY(!Xlsx::write(m_folder.filePath("missing/x.xlsx"), {{"A", {}, {}}}));
        QCOMPARE(Xlsx::read(m_name).value().at(0).rows.value(0), {"old"});
    }
};

REGISTER_TEST(TestXlsx)
#include "test_xlsx.moc"
