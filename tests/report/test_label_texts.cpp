#include "dates.h"
#include "prepared_report.h"
#include "report_output.h"
#include "report_template.h"
#include "sample_report.h"
#include "test_registry.h"

#include <poppler-qt6.h>

#include <QPainter>
#include <QTemporaryDir>

class TestLabelTexts : public QObject
{
    Q_OBJECT

private slots:
    void longNamesKeepTheirEnd_data();
    void longNamesKeepTheirEnd();
    void textsGrowUpToWhatStandsBelow();
    void stretchedBandsGrowWithTheirTexts();
    void emptyLinesAtTheEndTakeNoRoom();
    void tagsAreAppliedOrLeftOut();
    void reportAnswersDateAndPage();
};

namespace
{
/// A label of 58 x 40 mm with these texts on it, each 30 mm wide and 10 mm high.
ReportTemplate labelWith(const QStringList &texts)
{
    QString objects;
    int top = 0;
    for (const QString &text : texts) {
        objects += QString("<TfrxMemoView Name=\"Memo%1\" Left=\"0\" Top=\"%1\" Width=\"113.39\" "
                           "Height=\"37.8\" Font.Height=\"-11\" ParentFont=\"False\" %2/>")
                       .arg(top)
                       .arg(text);
        top += 100;
    }
    return readTemplate(
               ("<TfrxReport><TfrxReportPage PaperWidth=\"58\" PaperHeight=\"40\"><TfrxMasterData "
                "Height=\"151.18\" DataSet=\"a\">" +
                objects + "</TfrxMasterData></TfrxReportPage></TfrxReport>")
                   .toUtf8())
        .value();
}

QStringList wordsOn(const PreparedReport &report, int page = 0)
{
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("label.pdf");
    if (!saveReportPdf(report, fileName, {}).isEmpty())
        return {};
    return Poppler::Document::load(fileName)->page(page)->text({}).simplified().split(' ');
}

QImage drawn(const PreparedReport &report)
{
    QImage image(580, 400, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.scale(10, 10);
    report.paint(painter, 0);
    return image;
}

const QString name = "Шина зимняя шипованная Снегирь Северный Ветер 205/55 R16 94T XL ";
} // namespace

void TestLabelTexts::longNamesKeepTheirEnd_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<bool>("isCut");
    QTest::newRow("usual") << "Шина SW-1" << false;
    QTest::newRow("needs smaller letters") << name + "SW-2055516-A" << false;
    QTest::newRow("too long for any") << name + name + name + name + name + "SW-2055516-A" << true;
}

void TestLabelTexts::longNamesKeepTheirEnd()
{
    QFETCH(QString, text);
    QFETCH(bool, isCut);
    SampleSource source(3);
    source.values["Pr3"] = text;
    const PreparedReport report(labelWith({"Memo.UTF8W=\"[Pr3]\""}), source);
    QCOMPARE(report.cutTexts(), isCut ? QStringList(text) : QStringList());
    QCOMPARE(wordsOn(report).last() == text.section(' ', -1), !isCut);
}

void TestLabelTexts::textsGrowUpToWhatStandsBelow()
{
    SampleSource source(1);
    source.values["Pr3"] = name + name + name + name + "SW-2055516-A";
    const QString stretched = "Memo.UTF8W=\"[Pr3]\" StretchMode=\"smActualHeight\"";
    const PreparedReport report(labelWith({stretched, "Memo.UTF8W=\"внизу\""}), source);
    QCOMPARE(report.cutTexts(), QStringList());
    const QImage label = drawn(report);
    const auto hasInk = [&label](int top, int height) {
        QImage blank(300, height, label.format());
        blank.fill(Qt::white);
        return label.copy(0, top, 300, height) != blank;
    };
    QVERIFY(hasInk(110, 60)); // under its own 10 mm
    QVERIFY(!hasInk(258, 8)); // but not over the text at 26.5 mm
}

void TestLabelTexts::stretchedBandsGrowWithTheirTexts()
{
    const auto layout = [](const QString &band) {
        return readTemplate(("<TfrxReport><TfrxReportPage PaperWidth=\"58\" PaperHeight=\"100\">"
                             "<TfrxMasterData Height=\"75.59\" DataSet=\"a\" " +
                             band +
                             "><TfrxMemoView Name=\"Memo1\" Left=\"0\" Top=\"0\" Width=\"113.39\" "
                             "Height=\"37.8\" Font.Height=\"-11\" ParentFont=\"False\" "
                             "StretchMode=\"smActualHeight\" Memo.UTF8W=\"[Pr3]\"/>"
                             "<TfrxMemoView Name=\"Memo2\" Left=\"0\" Top=\"45\" Width=\"113.39\" "
                             "Height=\"25\" Memo.UTF8W=\"внизу\"/>"
                             "</TfrxMasterData></TfrxReportPage></TfrxReport>")
                                .toUtf8())
            .value();
    };
    SampleSource source(3);
    source.values["Pr3"] = "Шина";
    QCOMPARE(PreparedReport(layout("Stretched=\"True\""), source).pageCount(), 1);

    source.values["Pr3"] = name + name + name + "конец";
    QCOMPARE(PreparedReport(layout({}), source).pageCount(), 1);
    const PreparedReport report(layout("Stretched=\"True\""), source);
    QCOMPARE(report.cutTexts(), QStringList());
    QCOMPARE(report.pageCount(), 2);

    const QTemporaryDir folder;
    const QString fileName = folder.filePath("label.pdf");
    QCOMPARE(saveReportPdf(report, fileName, {}), "");
    const auto file = Poppler::Document::load(fileName);
    QList<double> ends, tails;
    for (const auto &word : file->page(0)->textList()) {
        if (word->text() == "конец")
            ends << word->boundingBox().bottom();
        else if (word->text() == "внизу")
            tails << word->boundingBox().top();
    }
    QCOMPARE(ends.size(), 2);
    QCOMPARE(tails.size(), 2);
    QVERIFY(ends[0] <= tails[0] && tails[0] < ends[1] && ends[1] <= tails[1]);
}

void TestLabelTexts::emptyLinesAtTheEndTakeNoRoom()
{
    SampleSource source(1);
    source.values["Pr3"] = "Шина";
    source.values["Pr30"] = " ";
    const QString middle = "VAlign=\"vaBottom\" Memo.UTF8W=\"[Pr3]";
    const PreparedReport one(labelWith({middle + "\""}), source);
    const PreparedReport two(labelWith({middle + "&#13;&#10;[Pr30]&#13;&#10;[Pr31]\""}), source);
    QCOMPARE(drawn(two), drawn(one));
}

void TestLabelTexts::tagsAreAppliedOrLeftOut()
{
    SampleSource source(1);
    const QString text =
        "Memo.UTF8W=\"&lt;b&gt;R16&lt;/b&gt; &lt;nowrap&gt;a&lt;5&lt;/nowrap&gt;\"";
    const PreparedReport tagged(labelWith({"AllowHTMLTags=\"True\" " + text}), source);
    const PreparedReport plain(labelWith({"Memo.UTF8W=\"R16 a&lt;5\""}), source);
    QCOMPARE(wordsOn(tagged), QStringList({"R16", "a<5"}));
    QVERIFY(drawn(tagged) != drawn(plain)); // the bold part
    QCOMPARE(wordsOn(PreparedReport(labelWith({text}), source)).first(), "<b>R16</b>");
}

void TestLabelTexts::reportAnswersDateAndPage()
{
    SampleSource source(3);
    const QString day = dateText(now().date());
    const PreparedReport report(labelWith({"Memo.UTF8W=\"[Date] [Page#]/[TotalPages#]\""}), source);
    QCOMPARE(wordsOn(report, 1), QStringList({day, "2/3"}));
    QVERIFY(source.asked.filter("Page").isEmpty());
}

REGISTER_TEST(TestLabelTexts)
#include "test_label_texts.moc"
