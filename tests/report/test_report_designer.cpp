/*
 * Drives the report designer's window with simulated clicks, drags and keys, then compares the
 * template it holds, or the file it wrote, with expected places and texts. Designer is the common
 * fixture: it opens the window on a small label, turns millimetres of that label into pixels of
 * the canvas and fetches objects from the window's current template. OneLabel supplies the single
 * record behind the label. The tests share no state, as each builds its own window. Answers to
 * dialogs are set up before the action that raises them.
 */
#include "report_canvas.h"
#include "report_designer_window.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QAction>
#include <QComboBox>
#include <QDoubleSpinBox>
#include <QLabel>
#include <QPlainTextEdit>
#include <QTemporaryDir>
#include <QToolButton>

/// The designer's window, as a clerk uses it.
class TestReportDesigner : public QObject
{
    Q_OBJECT

private slots:
    void movesTheNameAndMakesItBolder();
    void takesWhatIsSeen();
    void keysWhileTheMouseHoldsAnObject();
    void movesByKeyboard();
    void marksWhatCannotBeAnswered();
    // Qt Test calls the slot ending in _data first and then runs the slot of the same name once
    // for each row, so the two names must stay in step.
    void asksForUnsavedChangesToAFile_data();
    void asksForUnsavedChangesToAFile();
    void asksBeforeABuiltInLabelStaysWithoutAFile();
    void sparesFilesThatItCannotRead();
    void beginsAnEmptyTemplate();
    void aFrameIsTakenByItsOutline_data();
    void aFrameIsTakenByItsOutline();
    void showsTheFontSizeThatAFileCanHold();
};

namespace
{
class OneLabel : public ReportSource
{
public:
    int count() const override { return 1; }
    std::optional<QString> value(int, const QString &variable) override
    {
        return variable == "Pr3" ? std::optional<QString>("Шина летняя") : std::nullopt;
    }
    std::optional<QString> symbol(int, const QString &) override { return {}; }
    std::optional<QString> barcode(int, const QString &) override { return {}; }
    // Hides the upper of two objects on the same spot, which lets takesWhatIsSeen tell a plain
    // click from one with Alt.
    bool isVisible(int, const QString &name) override { return name != "Memo3"; }
    QString code(int) override { return {}; }
};

/// The product name, and over it a text that this label does not show.
ReportTemplate editedLabel()
{
    ReportObject name;
    name.name = "Memo6";
    name.text = "[Pr3]";
    name.place = {20, 10, 20, 10};
    // The copy keeps place and text, so only its name and its position in the band differ:
    // object(0) is Memo6 and object(1) is Memo3.
    ReportObject hidden = name;
    hidden.name = "Memo3";
    ReportBand band;
    band.name = "MasterData1";
    band.height = 40;
    band.repeats = true;
    band.objects = {name, hidden};
    ReportPage page;
    page.bands = {band};
    return {{page}, {}};
}

// The label and the file name are passed separately, so a test that names a file has to save the
// same label there first.
struct Designer {
    explicit Designer(const QString &fileName = {}, const ReportTemplate &label = editedLabel())
        : window({label, fileName}, sample)
        , canvas(*window.findChild<ReportCanvas *>())
    {
        // at() depends on the real size of the viewport, and a child's isVisible() stays false
        // until its window is shown.
        window.resize(1200, 700);
        window.show();
    }

    // Fetches the template anew on each call, so it shows the effect of the last action. The
    // reference points into the member and lasts until the next call replaces it.
    const ReportObject &object(int index) const
    {
        designed = window.designed();
        return designed.layout.pages.first().bands.first().objects.at(index);
    }
    /// Where a point of the label is in the middle of the window.
    QPoint at(double x, double y) const
    {
        // Pixels per millimetre, with 25.4 mm to the inch: 96 dpi at a zoom of 2 gives 96 / 25.4 *
        // 2, about 7.56.
        const double scale = canvas.zoom() * canvas.logicalDpiX() / 25.4;
        // The rulers take a strip at the left and the top, and the label is centred in the rest:
        // ruler + (width - ruler) / 2 equals (width + ruler) / 2.
        const QPointF middle(canvas.viewport()->width() + CanvasView::rulerSize,
                             canvas.viewport()->height() + CanvasView::rulerSize);
        // (29, 20) is the middle of a label of 58 by 40 mm, so at(30, 15) lies 1 mm right of the
        // centre and 5 mm above it. This holds only while the label stands centred in the view.
        return (middle / 2 + QPointF(x - 29, y - 20) * scale).toPoint();
    }
    void drag(QPoint from, QPoint to)
    {
        QTest::mousePress(canvas.viewport(), Qt::LeftButton, {}, from);
        QTest::mouseMove(canvas.viewport(), (from + to) / 2);
        QTest::mouseMove(canvas.viewport(), to);
        QTest::mouseRelease(canvas.viewport(), Qt::LeftButton, {}, to);
    }

    // Members are built in the order of declaration: window is given sample, and canvas is looked
    // up in window, so this order must stay.
    OneLabel sample;
    ReportDesignerWindow window;
    ReportCanvas &canvas;
    mutable DesignedReport designed;
};
} // namespace

void TestReportDesigner::movesTheNameAndMakesItBolder()
{
    Designer designer;
    // The mouse goes 5 mm right and 3 mm up, so (20, 10) becomes (25, 7) and the size stays.
    designer.drag(designer.at(30, 15), designer.at(35, 12));
    QCOMPARE(designer.object(0).place, QRectF(25, 7, 20, 10));
    designer.window.findChild<QToolButton *>("tbBold")->click();
    QVERIFY(designer.object(0).bold);

    // The corner now stands at (25 + 20, 7 + 10). Pulling it by 5 and 13 mm makes the object 25
    // wide and 23 high, while its upper left corner keeps its place.
    designer.drag(designer.at(45, 17), designer.at(50, 30)); // its lower right corner
    QCOMPARE(designer.object(0).place, QRectF(25, 7, 25, 23));

    auto *undo = designer.window.findChild<QAction *>("acUndo");
    // One step each for the resize, the bold type and the move. A drag has to count as one step,
    // although the mouse moves twice during it.
    undo->trigger();
    undo->trigger();
    undo->trigger();
    QCOMPARE(designer.object(0).place, QRectF(20, 10, 20, 10));
    QVERIFY(!undo->isEnabled());
}

void TestReportDesigner::takesWhatIsSeen()
{
    Designer designer;
    auto *text = designer.window.findChild<QPlainTextEdit *>("teText");
    // Memo3 covers this spot too but is invisible, so a plain click has to reach Memo6. The text
    // typed next shows which object was taken.
    QTest::mouseClick(designer.canvas.viewport(), Qt::LeftButton, {}, designer.at(30, 15));
    text->setPlainText("Имя");
    QCOMPARE(designer.object(0).text, "Имя");
    QCOMPARE(designer.object(1).text, "[Pr3]");

    // Nothing of it can be seen, yet Alt reaches it.
    QTest::mouseClick(designer.canvas.viewport(), Qt::LeftButton, Qt::AltModifier,
                      designer.at(30, 15));
    text->setPlainText("Вид");
    QCOMPARE(designer.object(1).text, "Вид");
}

void TestReportDesigner::keysWhileTheMouseHoldsAnObject()
{
    Designer designer;
    QWidget *viewport = designer.canvas.viewport();
    QTest::mousePress(viewport, Qt::LeftButton, {}, designer.at(30, 15));
    QTest::mouseMove(viewport, designer.at(35, 15));
    // Selecting all in the middle of a drag ends it. The first 5 mm stay, giving 20 + 5 = 25, and
    // the next 5 mm move neither Memo6 nor Memo3.
    designer.window.findChild<QAction *>("acSelectAll")->trigger();
    QTest::mouseMove(viewport, designer.at(40, 15));
    QTest::mouseRelease(viewport, Qt::LeftButton, {}, designer.at(40, 15));
    QCOMPARE(designer.object(0).place.left(), 25.0);
    QCOMPARE(designer.object(1).place.left(), 20.0);
}

void TestReportDesigner::movesByKeyboard()
{
    Designer designer;
    // Tab selects the first object. An arrow moves it by 0.5 mm, with Ctrl by 0.1 mm, and with
    // Shift it changes the size by 0.5 mm: left 20 + 0.5, top 10 - 0.1, height 10 + 0.5.
    QTest::keyClick(&designer.canvas, Qt::Key_Tab);
    QTest::keyClick(&designer.canvas, Qt::Key_Right);
    QTest::keyClick(&designer.canvas, Qt::Key_Up, Qt::ControlModifier);
    QTest::keyClick(&designer.canvas, Qt::Key_Down, Qt::ShiftModifier);
    QCOMPARE(designer.object(0).place, QRectF(20.5, 9.9, 20, 10.5));
    // Without a limit, 100 steps of 0.5 mm would carry the right edge from 40.5 to 90.5 mm.
    for (int i = 0; i < 100; ++i)
        QTest::keyClick(&designer.canvas, Qt::Key_Right);
    QCOMPARE(designer.object(0).place.right(), 58.0); // the label ends there
}

void TestReportDesigner::marksWhatCannotBeAnswered()
{
    Designer designer;
    QTest::mouseClick(designer.canvas.viewport(), Qt::LeftButton, {}, designer.at(30, 15));
    auto *mark = designer.window.findChild<QLabel *>("lbUnanswered");
    QVERIFY(!mark->isVisible());
    designer.window.findChild<QPlainTextEdit *>("teText")->setPlainText("[Pr3] [Copy(<KM>, 1, 2)]");
    QVERIFY(mark->isVisible());
    QVERIFY(mark->text().contains("[Copy(<KM>, 1, 2)]"));
}

// One key press moves the object from 20 to 20.5. Saving puts that into the file, discarding
// returns the window to the 20 of the file, and cancelling leaves the two different, which is why
// window and file have a column each.
void TestReportDesigner::asksForUnsavedChangesToAFile_data()
{
    QTest::addColumn<QMessageBox::StandardButton>("answer");
    QTest::addColumn<bool>("closes");
    QTest::addColumn<double>("left");
    QTest::addColumn<double>("leftInFile");

    QTest::newRow("save") << QMessageBox::Save << true << 20.5 << 20.5;
    QTest::newRow("give up") << QMessageBox::Discard << true << 20.0 << 20.0;
    QTest::newRow("stay") << QMessageBox::Cancel << false << 20.5 << 20.0;
}

void TestReportDesigner::asksForUnsavedChangesToAFile()
{
    QFETCH(QMessageBox::StandardButton, answer);
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("Шины.fr3");
    QVERIFY(saveTemplate(editedLabel(), fileName));

    Designer designer(fileName);
    QTest::keyClick(&designer.canvas, Qt::Key_Tab);
    QTest::keyClick(&designer.canvas, Qt::Key_Right);
    const ScriptedDialogs dialogs({{"Шины.fr3", answer}});
    designer.window.close();
    QTEST(!designer.window.isVisible(), "closes");
    QTEST(designer.object(0).place.left(), "left");
    const auto file = loadTemplate(fileName);
    QVERIFY(file);
    QFETCH(double, leftInFile);
    // Lengths may change slightly on their way through the file, hence the tolerance, which is far
    // below the step of 0.5 mm.
    QVERIFY(qAbs(file->pages.first().bands.first().objects.first().place.left() - leftInFile) <
            0.01);
}

void TestReportDesigner::asksBeforeABuiltInLabelStaysWithoutAFile()
{
    Designer designer;
    QTest::keyClick(&designer.canvas, Qt::Key_Tab);
    QTest::keyClick(&designer.canvas, Qt::Key_Right);
    const double left = designer.object(0).place.left();
    // Two attempts to close need two answers, in this order. Discard closes the window but, unlike
    // with a file, keeps the change in effect.
    const ScriptedDialogs dialogs(
        {{"до выхода из программы", QMessageBox::Cancel}, {"до выхода", QMessageBox::Discard}});
    designer.window.close();
    QVERIFY(designer.window.isVisible());
    designer.window.close();
    QVERIFY(!designer.window.isVisible());
    QCOMPARE(designer.object(0).place.left(), left); // it prints so until the program ends
}

void TestReportDesigner::sparesFilesThatItCannotRead()
{
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("Чужой.fr3");
    const QByteArray bytes = "<TfrxReport><TfrxReportPage";
    QFile file(fileName);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(bytes);
    file.close();

    Designer designer;
    // The answers follow the order of the dialogs: choose a file to open, confirm the message,
    // choose a file to save to, confirm again. Both choices name the unreadable file, whose bytes
    // must survive.
    const ScriptedDialogs dialogs({{"Выбор файла макета", QStringList(fileName)},
                                   {"Чужой.fr3", QMessageBox::Ok},
                                   {"Сохранение макета", QStringList(fileName)},
                                   {"Чужой.fr3", QMessageBox::Ok}});
    designer.window.findChild<QAction *>("acOpen")->trigger();
    QCOMPARE(designer.object(0).name, "Memo6");
    designer.window.findChild<QAction *>("acSaveAs")->trigger();
    QCOMPARE(designer.window.designed().fileName, "");
    QVERIFY(file.open(QIODevice::ReadOnly));
    QCOMPARE(file.readAll(), bytes);
}

void TestReportDesigner::beginsAnEmptyTemplate()
{
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("Новая.fr3");
    Designer designer;
    designer.window.findChild<QAction *>("acNew")->trigger();
    QCOMPARE(designer.object(0).name, "Memo6"); // what goes on while the new one has no file
    designer.window.findChild<QAction *>("acText")->trigger();
    const ScriptedDialogs dialogs({{"Сохранение макета", QStringList(fileName)}});
    // The new template has no file yet, so saving asks for a name first. From then on designed()
    // gives the new template instead of the old label.
    designer.window.findChild<QAction *>("acSave")->trigger();
    QCOMPARE(designer.window.designed().fileName, fileName);

    const auto file = loadTemplate(fileName);
    QVERIFY(file && file->pages.size() == 1);
    const ReportPage &page = file->pages.first();
    QCOMPARE(page.paper, QSizeF(210, 297));
    QCOMPARE((QList<double>{page.left, page.top, page.right, page.bottom}),
             QList<double>({10, 10, 10, 10}));
    QCOMPARE(page.bands.size(), 1);
    QVERIFY(page.bands.first().repeats);
    const ReportObject &text = page.bands.first().objects.first();
    QCOMPARE(text.fontName + QString::number(text.fontSize), "Arial10");
}

void TestReportDesigner::aFrameIsTakenByItsOutline_data()
{
    // The frame reaches from (1, 1) to (57, 39), so (1, 20) is on its left edge and (10, 5)
    // inside. (2, 2) is in the box around the ellipse but outside the curve: with centre (29, 20)
    // and half axes 28 and 19, the squares of 27/28 and 18/19 add up to about 1.83, more than 1.
    QTest::addColumn<QString>("shape");
    QTest::addColumn<QColor>("background");
    QTest::addColumn<QPointF>("click");
    QTest::addColumn<bool>("isTaken");
    const QPointF middle(10, 5);
    QTest::newRow("edge") << "skRectangle" << QColor() << QPointF(1, 20) << true;
    QTest::newRow("inside") << "skRectangle" << QColor() << middle << false;
    QTest::newRow("inside a filled one") << "skRectangle" << QColor(Qt::yellow) << middle << true;
    QTest::newRow("corner of an ellipse") << "skEllipse" << QColor() << QPointF(2, 2) << false;
}

/// It may stand around the whole label.
void TestReportDesigner::aFrameIsTakenByItsOutline()
{
    QFETCH(const QString, shape);
    QFETCH(const QColor, background);
    QFETCH(const QPointF, click);
    ReportObject frame;
    frame.kind = ReportObject::Kind::Shape;
    frame.place = {1, 1, 56, 38};
    frame.shape = shape;
    frame.background = background;
    ReportTemplate label = editedLabel();
    // The frame replaces both objects, so entry 1 of the object list can only mean that the click
    // took it.
    label.pages.first().bands.first().objects = {frame};
    Designer designer({}, label);
    QTest::mouseClick(designer.canvas.viewport(), Qt::LeftButton, {},
                      designer.at(click.x(), click.y()));
    QTEST(designer.window.findChild<QComboBox *>("cbObject")->currentIndex() == 1, "isTaken");
}

void TestReportDesigner::showsTheFontSizeThatAFileCanHold()
{
    Designer designer;
    QTest::mouseClick(designer.canvas.viewport(), Qt::LeftButton, {}, designer.at(30, 15));
    auto *size = designer.window.findChild<QDoubleSpinBox *>("sbFontSize");
    size->selectAll();
    // 6.5 turns into 7, while 7.5 stays as typed and also survives being written and read again.
    QTest::keyClicks(size, "6.5");
    QCOMPARE(size->value(), 7.0);
    size->selectAll();
    QTest::keyClicks(size, "7.5");
    QCOMPARE(size->value(), 7.5);
    const auto saved = readTemplate(writeTemplate(designer.window.designed().layout));
    QCOMPARE(saved->pages.first().bands.first().objects.first().fontSize, 7.5);
}

REGISTER_TEST(TestReportDesigner)

#include "test_report_designer.moc"
