/*
 * Checks the preview of a prepared report: turning pages, zooming, saving as PDF, choosing pages
 * to print and shifting the content on the paper. Numbers answers any variable with the record's
 * number, and labels() makes a report from it with one label to a page, so page numbers and counts
 * can be predicted. Preview shows such a report in a window that the tests work through its
 * actions and boxes; the print dialog is tested alone.
 */
#include "report_preview.h"
#include "report_preview_page.h"
#include "report_preview_pages.h"
#include "report_preview_print.h"
#include "report_source.h"
#include "report_template.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QDoubleSpinBox>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QPushButton>
#include <QRadioButton>
#include <QScrollBar>
#include <QSpinBox>
#include <QTemporaryDir>
#include <QTimer>
#include <QWheelEvent>

class TestReportPreview : public QObject
{
    Q_OBJECT

private slots:
    void goesToPages();
    void zoomsWhereTheMouseIs();
    void savesAllPagesAsPdf();
    void asksForPagesThatExist();
    void movesTheReportOnItsPaper();
};

namespace
{
class Numbers : public ReportSource
{
public:
    explicit Numbers(int count)
        : m_count(count)
    {
    }

    int count() const override { return m_count; }
    // Ignores the variable's name and counts from 1, so record 0 prints as 1.
    std::optional<QString> value(int record, const QString &) override
    {
        return QString::number(record + 1);
    }
    std::optional<QString> symbol(int, const QString &) override { return {}; }
    std::optional<QString> barcode(int, const QString &) override { return {}; }
    bool isVisible(int, const QString &) override { return true; }
    QString code(int record) override { return QString::number(record + 1); }

private:
    int m_count;
};

PreparedReport labels(int count)
{
    ReportObject number;
    number.text = "[Nm]";
    number.place = {5, 5, 20, 10};
    ReportBand band;
    band.height = 40;
    band.repeats = true;
    band.objects = {number};
    ReportPage page;
    page.bands = {band};
    // The source lives only until this function returns, while the report is used long after, so
    // the report must not need it later.
    Numbers numbers(count);
    return PreparedReport({{page}, {}}, numbers);
}

struct Preview {
    explicit Preview(int count = 500)
        : window(labels(count), {"Этикетки", {}}, {})
        , pages(*window.findChild<ReportPreviewPages *>())
    {
        window.resize(1000, 600);
        window.show();
    }

    ReportPreview window;
    ReportPreviewPages &pages;
};
} // namespace

void TestReportPreview::goesToPages()
{
    Preview preview;
    auto *number = preview.window.findChild<QSpinBox *>("sbPage");
    // The box and the view follow each other: a number set here scrolls the pages, and scrolling
    // or an action changes the number.
    number->setValue(300);
    QCOMPARE(preview.pages.page(), 300);
    preview.window.findChild<QAction *>("acNext")->trigger();
    QCOMPARE(number->value(), 301);
    preview.window.findChild<QAction *>("acLast")->trigger();
    QCOMPARE(number->value(), 500);
    preview.pages.verticalScrollBar()->setValue(0); // the number follows what is seen
    QCOMPARE(number->value(), 1);
}

void TestReportPreview::zoomsWhereTheMouseIs()
{
    Preview preview;
    preview.pages.showPage(250);
    const double before = preview.pages.zoom();
    // The turns add up to zero but pass both sides of the start: two steps in, three out, one in.
    // Zoom and page must then be as before, with the mouse at the same point throughout.
    for (const int turn : {120, 120, -120, -120, -120, 120}) {
        QWheelEvent wheel({300, 300}, preview.pages.viewport()->mapToGlobal(QPointF(300, 300)), {},
                          {0, turn}, Qt::NoButton, Qt::ControlModifier, Qt::NoScrollPhase, false);
        QApplication::sendEvent(preview.pages.viewport(), &wheel);
    }
    QVERIFY(qAbs(preview.pages.zoom() - before) < 0.001);
    QCOMPARE(preview.pages.page(), 250);
}

void TestReportPreview::savesAllPagesAsPdf()
{
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("Этикетки.pdf");
    Preview preview(20);
    const ScriptedDialogs dialogs({{"PDF", QStringList(fileName)}});
    preview.window.findChild<QAction *>("acPdf")->trigger();
    QFile file(fileName);
    QVERIFY(file.open(QIODevice::ReadOnly));
    // The page tree of a PDF states its number of pages as /Count, so this finds a page for each
    // of the 20 labels.
    QVERIFY(file.readAll().contains("/Count 20"));
}

void TestReportPreview::asksForPagesThatExist()
{
    ReportPreviewPrint dialog(17, 11, 30, "", nullptr);
    auto *range = dialog.findChild<QLineEdit *>("leRange");
    auto *ok = dialog.findChild<QPushButton *>("pbOk");
    ok->setEnabled(true); // also where there is no printer
    QCOMPARE(dialog.pageRange(), "");
    dialog.findChild<QRadioButton *>("rbCurrent")->click();
    QCOMPARE(dialog.pageRange(), "17");

    // Typing is enough to switch from the current page to the range, as no other button is
    // clicked. Pages 1 to 10 lie before the first one, 11, so OK must not accept.
    QTest::keyClicks(range, "1-10");
    ok->click();
    QCOMPARE(dialog.result(), int(QDialog::Rejected));
    // The hint has to quote the part that cannot be read, without the part before the semicolon.
    QApplication::clipboard()->setText("11–12; 14 до 15");
    range->selectAll();
    QTest::keyClick(range, Qt::Key_V, Qt::ControlModifier);
    ok->click();
    QCOMPARE(dialog.result(), int(QDialog::Rejected));
    QVERIFY(dialog.findChild<QLabel *>("lbHint")->text().contains("«14 до 15»"));
    range->clear();
    QTest::keyClicks(range, "11,13-15");
    ok->click();
    QCOMPARE(dialog.result(), int(QDialog::Accepted));
    QCOMPARE(dialog.pageRange(), "11,13-15");
}

void TestReportPreview::movesTheReportOnItsPaper()
{
    Preview preview;
    // The action returns only after its dialog is closed, so the timer is started first and fires
    // while the dialog is open.
    QTimer::singleShot(0, &preview.window, [&] {
        auto *dialog = preview.window.findChild<ReportPreviewPage *>();
        dialog->findChild<QDoubleSpinBox *>("sbWidth")->setValue(100);
        // Shifts the label by 60 mm: its text, 5 mm from the left edge, then begins at 65 mm, or
        // pixel 650 at the 10 pixels per millimetre used below.
        dialog->findChild<QDoubleSpinBox *>("sbRight")->setValue(60);
        dialog->accept();
    });
    preview.window.findChild<QAction *>("acPage")->trigger();
    const PreparedReport &report = preview.pages.report();
    QCOMPARE(report.pageSize(3), QSizeF(100, 40));

    QImage drawn(1000, 400, QImage::Format_RGB32);
    drawn.fill(Qt::white);
    QPainter painter(&drawn);
    painter.scale(10, 10);
    report.paint(painter, 3);
    painter.end();
    QImage left(600, 400, QImage::Format_RGB32);
    left.fill(Qt::white);
    QCOMPARE(drawn.copy(0, 0, 600, 400), left);
    // The left part is known to be white by now, so any difference means that something is drawn
    // in the right 40 mm.
    QVERIFY(drawn.copy(600, 0, 400, 400) != drawn.copy(0, 0, 400, 400));
}

REGISTER_TEST(TestReportPreview)

#include "test_report_preview.moc"
