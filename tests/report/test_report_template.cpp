/*
 * Checks reading and writing of label templates and the search for parts of a text that nothing
 * can answer. Most tests start from one sample file, change either its bytes or the template read
 * from it, and compare what comes back after writing and reading again. Damaged or excessive files
 * must give no template at all, while content that the reader has no type for must survive a save.
 * Lengths are compared after rounding where the trip through the file may alter them slightly.
 */
#include "file_faults.h"
#include "report_template.h"
#include "report_text.h"
#include "sample_templates.h"
#include "test_registry.h"
#include "text.h"

#include <QTemporaryDir>

#include <cmath>

class TestReportTemplate : public QObject
{
    Q_OBJECT

private slots:
    void readsLabels();
    void readsOldCodePages();
    void refusesDamagedFiles_data();
    void refusesDamagedFiles();
    void keepsWhatItDoesNotKnow();
    void writesChanges();
    void writesNewLayouts();
    void marksWhatNothingAnswers_data();
    void marksWhatNothingAnswers();
};

namespace
{
// Looks only in the first band of the first page and ends the whole run if the name is missing.
// The reference points into the list, so it must not be used after objects are added or removed.
ReportObject &object(ReportTemplate &layout, const QString &name)
{
    for (ReportObject &object : layout.pages.first().bands.first().objects) {
        if (object.name == name)
            return object;
    }
    qFatal("No %s", qPrintable(name));
}

// Keeps hundredths of a millimetre, so 39.998 counts as 40.
double rounded(double length)
{
    return std::round(length * 100) / 100;
}
} // namespace

void TestReportTemplate::readsLabels()
{
    std::optional<ReportTemplate> layout = readTemplate(labelTemplate());
    QVERIFY(layout);
    QCOMPARE(layout->pages.first().paper, QSizeF(58, 40));
    const ReportBand &band = layout->pages.first().bands.first();
    QVERIFY(band.repeats);
    QCOMPARE(rounded(band.height), 40.0);
    QCOMPARE(band.top, 0.0); // not where the old designer showed it, under a caption
    // The chart that is also in the sample is not among these objects, yet writing has to keep it.
    QCOMPARE(band.objects.size(), 7);

    const ReportObject &code = object(*layout, "Memo1");
    QCOMPARE(code.text, "(01) [GTIN]");
    QCOMPARE(code.fontSize, 6.0);
    QVERIFY(code.bold && !code.italic);
    QCOMPARE(rounded(code.place.top()), 25.5);

    const ReportObject &turned = object(*layout, "Memo4");
    QCOMPARE(turned.rotation, 270);
    QCOMPARE(turned.colour, QColor(Qt::red));
    QCOMPARE(turned.alignment, Qt::AlignHCenter | Qt::AlignTop);

    QCOMPARE(object(*layout, "Memo3").frame, 15);
    QCOMPARE(QImage::fromData(object(*layout, "Picture2").picture).size(), QSize(40, 20));
    QCOMPARE(rounded(object(*layout, "BarCode1").place.bottom()), 40.0);
}

void TestReportTemplate::readsOldCodePages()
{
    QByteArray file = toWindows1251(QString::fromUtf8(labelTemplate()));
    // The declaration must name the encoding that the bytes now have, or the Cyrillic text would
    // be decoded wrongly. The second reading shows that the text also survives being written.
    file.replace("utf-8", "windows-1251");
    std::optional<ReportTemplate> layout = readTemplate(file);
    QVERIFY(layout);
    QCOMPARE(object(*layout, "Memo4").text, "Сделано в РФ");
    layout = readTemplate(writeTemplate(*layout));
    QVERIFY(layout);
    QCOMPARE(object(*layout, "Memo4").text, "Сделано в РФ");
}

void TestReportTemplate::refusesDamagedFiles_data()
{
    QTest::addColumn<QByteArray>("file");
    // Each pattern has to occur in the sample. If it did not, the file would stay as it was, be
    // read without complaint and fail the test.
    const auto changed = [](const QByteArray &from, const QByteArray &to) {
        const QByteArray file = labelTemplate();
        return QByteArray(file).replace(from, to);
    };
    QTest::newRow("empty") << QByteArray();
    QTest::newRow("no XML") << QByteArray("PK\x03\x04");
    QTest::newRow("another XML") << QByteArray("<Report/>");
    QTest::newRow("no pages") << QByteArray("<TfrxReport/>");
    QTest::newRow("cut off") << labelTemplate().chopped(100);
    QTest::newRow("no number") << changed("Width=\"94.48825\"", "Width=\"wide\"");
    // Qt converts both nan and 1e300 to a double without an error, so checking the conversion is
    // not enough: the value must be finite and within a range.
    QTest::newRow("not a number") << changed("Width=\"94.48825\"", "Width=\"nan\"");
    QTest::newRow("endless") << changed("PaperWidth=\"58\"", "PaperWidth=\"1e300\"");
    QTest::newRow("no paper") << changed("PaperWidth=\"58\"", "PaperWidth=\"0\"");
    QTest::newRow("paper too wide") << changed("PaperWidth=\"58\"", "PaperWidth=\"1000000\"");
    QTest::newRow("zoom") << changed("Zoom=\"1\"", "Zoom=\"100000\"");
    QTest::newRow("font") << changed("Font.Height=\"-11\"", "Font.Height=\"-2000000\"");
    QTest::newRow("columns") << changed("RowCount=\"0\"", "Columns=\"2000000\"");
    QTest::newRow("too many objects") << changed(
        "<TfrxChartView", QByteArray("<TfrxLineView/>").repeated(10001) + "<TfrxChartView");
    // A small file can ask for a huge report: 1800 bands of 100000 rows each make 180 million
    // rows.
    QTest::newRow("a million labels in 90 KB")
        << changed("<TfrxMasterData",
                   QByteArray("<TfrxMasterData RowCount=\"100000\" Height=\"1\"/>").repeated(1800) +
                       "<TfrxMasterData");
    // A million nested elements could exhaust the stack of a reader that calls itself for each
    // level, so the depth needs a limit while reading.
    QTest::newRow("deep") << QByteArray("<TfrxReport>") + QByteArray("<a>").repeated(1000000);
    // It would be indented by gigabytes of blanks when it is saved.
    QTest::newRow("deep, with all ends")
        << changed("<TfrxMasterData", QByteArray("<a>").repeated(1000) +
                                          QByteArray("</a>").repeated(1000) + "<TfrxMasterData");
}

void TestReportTemplate::refusesDamagedFiles()
{
    QFETCH(QByteArray, file);
    QVERIFY(!readTemplate(file));
}

void TestReportTemplate::keepsWhatItDoesNotKnow()
{
    const QByteArray file = labelTemplate();
    // Evens out blanks and line breaks, so that only elements, attributes, their order and values
    // are compared. A tag written as <a  /> first becomes <a /> and then <a/>.
    const auto parts = [](QByteArray text) {
        return text.simplified().replace("/ >", "/>").replace(" />", "/>");
    };
    QCOMPARE(parts(writeTemplate(*readTemplate(file))), parts(file));
}

void TestReportTemplate::writesChanges()
{
    std::optional<ReportTemplate> layout = readTemplate(labelTemplate());
    object(*layout, "Memo3").bold = false;
    object(*layout, "Memo3").fontSize = 12;
    object(*layout, "Memo3").place.translate(1.5, 2);
    // A line break, quotes and angle brackets all have a meaning in XML, so they come back only if
    // they are escaped on writing.
    object(*layout, "Memo3").text = "[Pr3]\n\"R16\" <91>";
    object(*layout, "BarCode1").place.moveTop(20);
    QList<ReportObject> &objects = layout->pages.first().bands.first().objects;
    // Taken as a copy, not as a reference, because the list is changed next and its objects shift.
    const ReportObject text = object(*layout, "Memo3");
    objects.removeIf([](const ReportObject &old) { return old.name == "Memo1"; });
    // The copy still carries all that was read for Memo3 and differs in name only, so writing must
    // produce two separate objects from one origin.
    objects << text;
    objects.last().name = "Copy";
    objects.prepend({});
    objects.first().name = "New";
    objects.first().place = {1, 2, 3, 4};

    const QByteArray written = writeTemplate(*layout);
    std::optional<ReportTemplate> read = readTemplate(written);
    QVERIFY(read);
    QStringList names;
    for (const ReportObject &present : read->pages.first().bands.first().objects)
        names << present.name;
    // The order in the file has to follow the list: the new object first, Memo1 gone and the copy
    // last.
    QCOMPARE(names, QStringList({"New", "Picture1", "Memo7", "Picture2", "Memo3", "Memo4",
                                 "BarCode1", "Copy"}));
    for (const QString &name : QStringList{"Memo3", "Copy"}) {
        const ReportObject &changed = object(*read, name);
        QCOMPARE(changed.text, text.text);
        QCOMPARE(changed.fontSize, 12.0);
        QCOMPARE(changed.bold, false);
        QCOMPARE(changed.frame, 15);
        QCOMPARE(rounded(changed.place.top()), rounded(text.place.top()));
    }
    QCOMPARE(rounded(object(*read, "BarCode1").place.top()), 20.0);
    QCOMPARE(rounded(object(*read, "New").place.height()), 4.0);
    QVERIFY(written.contains("ChartData=\"00FF\""));
    // The script must keep its character references. A bare line break in an XML attribute is read
    // as a blank, which would run the lines of the script together.
    QVERIFY(written.contains("if &#60;KM&#62; = '' then Halt;&#13;&#10;"));
}

void TestReportTemplate::writesNewLayouts()
{
    // Nothing here was read from a file, so writing has to create each element itself instead of
    // changing an existing one.
    ReportTemplate layout;
    ReportPage page;
    page.paper = {210, 297};
    page.left = 5;
    page.columns = 2;
    page.columnPositions = {0, 100.5};
    ReportBand band;
    band.repeats = true;
    band.height = 30;
    band.columns = 4;
    band.columnWidth = 50;
    ReportObject barcode;
    barcode.kind = ReportObject::Kind::Barcode;
    barcode.name = "BarCode1";
    barcode.barcodeType = "bcCode128";
    barcode.text = "[SSCC]";
    barcode.zoom = 1.5;
    ReportObject picture;
    picture.kind = ReportObject::Kind::Picture;
    picture.name = "Logo";
    picture.picture = QByteArray("\xff\xd8\xff") + "picture";
    band.objects = {barcode, picture};
    page.bands << band;
    layout.pages << page;

    const QTemporaryDir folder;
    const QString fileName = folder.filePath("Шаблон.fr3");
    const auto save = [&] { return saveTemplate(layout, fileName); };
    // An empty result means that nothing was lost. The plain save after it provides the file that
    // is read below.
    QCOMPARE(FileFaults::whatGetsLost(fileName, save), "");
    QVERIFY(save());
    std::optional<ReportTemplate> read = loadTemplate(fileName);
    QVERIFY(read);
    const ReportPage &readPage = read->pages.first();
    QCOMPARE(readPage.paper, page.paper);
    QCOMPARE(readPage.left, 5.0);
    QCOMPARE(readPage.columnPositions, page.columnPositions);
    QCOMPARE(readPage.bands.first().columns, 4);
    QCOMPARE(readPage.bands.first().fixedCount, 0);
    QCOMPARE(object(*read, "BarCode1").text, "[SSCC]");
    QCOMPARE(object(*read, "BarCode1").barcodeType, "bcCode128");
    QCOMPARE(object(*read, "BarCode1").zoom, 1.5);
    QCOMPARE(object(*read, "Logo").picture, picture.picture);
}

void TestReportTemplate::marksWhatNothingAnswers_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QStringList>("parts");
    QTest::newRow("variables") << "(01)[GTIN] [<KM>] [Pr3 + ' / ' + <Pr4>]" << QStringList();
    QTest::newRow("answered by the report itself")
        << "[Date] [TIME] [Page#]/[TotalPages#]" << QStringList();
    QTest::newRow("mistyped name") << "[GTNI] [GTIN]" << QStringList("[GTNI]");
    // A function call counts as unanswered as a whole, although the variable within it is known.
    QTest::newRow("function") << "[GTIN] [Copy(<KM>, 1, 5)]" << QStringList("[Copy(<KM>, 1, 5)]");
    // A bracket within quotes opens no new part, so the whole expression is returned in one piece.
    QTest::newRow("bracket in quotes") << "[Pos('[', <KM>)]" << QStringList("[Pos('[', <KM>)]");
    // Without a closing bracket this is ordinary text, whereas an empty pair, in the next row, is
    // reported.
    QTest::newRow("open bracket") << "Размер [см" << QStringList();
    QTest::newRow("nothing") << "[]" << QStringList("[]");
}

void TestReportTemplate::marksWhatNothingAnswers()
{
    QFETCH(QString, text);
    // Only this one name is unknown, so in the other rows the result depends on the form of the
    // text and not on its names.
    const auto isKnown = [](const QString &name) { return name != "GTNI"; };
    QTEST(unansweredParts(text, isKnown), "parts");
}

REGISTER_TEST(TestReportTemplate)
#include "test_report_template.moc"
