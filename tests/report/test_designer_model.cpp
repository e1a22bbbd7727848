#include "report_designer_model.h"
#include "test_registry.h"

/// The designer's editing, without its window.
class TestDesignerModel : public QObject
{
    Q_OBJECT

private slots:
    void takesBackStepByStep();
    void knowsWhetherTheFileHasIt();
    void addsUnderFreeNames();
    void keepsTheSelectionWhenOrderChanges();
    void movesEdges_data();
    void movesEdges();
    void resizesThePaper();
};

namespace
{
ReportObject textAt(const QString &name, const QRectF &place)
{
    ReportObject object;
    object.name = name;
    object.place = place;
    return object;
}

/// A label of 58 x 40 mm with Memo1, Memo2 and the marking code.
ReportTemplate label()
{
    ReportObject symbol = textAt("Picture1", {2, 2, 22, 22});
    symbol.kind = ReportObject::Kind::Picture;
    ReportBand band;
    band.height = 40;
    band.repeats = true;
    band.objects = {textAt("Memo1", {26, 2, 30, 5}), textAt("Memo2", {26, 10, 30, 5}), symbol};
    ReportPage page;
    page.bands = {band};
    return {{page}, {}};
}

QStringList names(const DesignerModel &model)
{
    QStringList names;
    for (const ObjectRef ref : model.objects())
        names << model.object(ref).name;
    return names;
}

void typeText(DesignerModel &model, const QString &text)
{
    model.changeSelected("text", [&](ReportObject &object) { object.text = text; });
}
} // namespace

void TestDesignerModel::takesBackStepByStep()
{
    DesignerModel model(label());
    model.select({{0, 0}});
    typeText(model, "Ш");
    typeText(model, "Шина");
    model.select({{0, 1}});
    typeText(model, "Диск");
    model.removeSelected();
    QCOMPARE(names(model), QStringList({"Memo1", "Picture1"}));

    model.undo();
    QCOMPARE(model.object({0, 1}).text, "Диск");
    QCOMPARE(model.selection(), QList<ObjectRef>({{0, 1}}));
    model.undo();
    QCOMPARE(model.object({0, 1}).text, "");
    model.undo(); // all letters of the first text together
    QCOMPARE(model.object({0, 0}).text, "");
    QVERIFY(!model.canUndo());

    model.redo();
    QCOMPARE(model.object({0, 0}).text, "Шина");
    typeText(model, "Обод");
    QVERIFY(!model.canRedo());
}

void TestDesignerModel::knowsWhetherTheFileHasIt()
{
    DesignerModel model(label());
    model.selectAll();
    typeText(model, "1");
    QVERIFY(model.isModified());
    model.setSaved();
    QVERIFY(!model.isModified());
    typeText(model, "2"); // goes on typing after saving
    QVERIFY(model.isModified());
    model.undo();
    QVERIFY(!model.isModified());
    model.undo();
    typeText(model, "3"); // the saved state can't come back
    QVERIFY(model.isModified());
    model.undo();
    QVERIFY(model.isModified());
}

void TestDesignerModel::addsUnderFreeNames()
{
    DesignerModel model(label());
    model.selectAll();
    model.add(model.selectedObjects(), {2, 2});
    // A second picture of the marking code would stay empty.
    QCOMPARE(names(model), QStringList({"Memo1", "Memo2", "Picture1", "Memo11", "Memo12"}));
    QCOMPARE(model.selection(), QList<ObjectRef>({{0, 3}, {0, 4}}));
    QCOMPARE(model.object({0, 3}).place, QRectF(28, 4, 30, 5));

    model.select({{0, 2}});
    const QList<ReportObject> cut = model.selectedObjects();
    model.removeSelected();
    model.add(cut);
    QCOMPARE(names(model).last(), "Picture1");
}

void TestDesignerModel::keepsTheSelectionWhenOrderChanges()
{
    DesignerModel model(label());
    model.select({{0, 0}});
    model.bringToFront();
    QCOMPARE(names(model), QStringList({"Memo2", "Picture1", "Memo1"}));
    QCOMPARE(model.object(model.selection().first()).name, "Memo1");
    model.sendToBack();
    QCOMPARE(names(model), QStringList({"Memo1", "Memo2", "Picture1"}));
    QCOMPARE(model.object(model.selection().first()).name, "Memo1");
}

void TestDesignerModel::movesEdges_data()
{
    QTest::addColumn<QRectF>("place");
    QTest::addColumn<int>("edges");
    QTest::addColumn<QPointF>("by");
    QTest::addColumn<QRectF>("moved");

    using Side = ReportObject::Side;
    const QRectF place(10, 10, 20, 5);
    QTest::newRow("snaps") << place << int(Side::Right) << QPointF(1.3, 9)
                           << QRectF(10, 10, 21.5, 5);
    QTest::newRow("corner") << place << int(Side::Left | Side::Top) << QPointF(-2, -3)
                            << QRectF(8, 7, 22, 8);
    QTest::newRow("not past the other edge")
        << place << int(Side::Left) << QPointF(50, 0) << QRectF(29.5, 10, 0.5, 5);
    QTest::newRow("line stays flat")
        << QRectF(10, 10, 20, 0) << int(Side::Right) << QPointF(5, 3) << QRectF(10, 10, 25, 0);
}

void TestDesignerModel::movesEdges()
{
    QFETCH(QRectF, place);
    QFETCH(int, edges);
    QFETCH(QPointF, by);
    QTEST(withEdgesMoved(place, edges, by, 0.5), "moved");
}

void TestDesignerModel::resizesThePaper()
{
    ReportPage page = label().pages.first();
    setPaper(page, {58, 60});
    QCOMPARE(labelSize(page), QSizeF(58, 60)); // or the second label would begin at 40 mm
    setMargin(page, &ReportPage::top, 35);
    QCOMPARE(labelSize(page), QSizeF(58, 25));
    setMargin(page, &ReportPage::top, 0);
    QCOMPARE(labelSize(page), QSizeF(58, 60));

    setPaper(page, {210, 297});
    setLabelColumns(page, 3);
    setLabelHeight(page, 30);
    QCOMPARE(labelSize(page), QSizeF(70, 30));
    setPaper(page, {210, 148});
    QCOMPARE(labelSize(page), QSizeF(70, 30));
}

REGISTER_TEST(TestDesignerModel)

#include "test_designer_model.moc"
