/*
 * Puts a GridModel through its changes and checks its text, the signals that views rely on, and
 * contentChanged. A table of changes runs against the same four rows under Qt's model tester,
 * while a persistent index holds on to the last row as a view would. Separate slots cover access
 * outside the grid, the empty table, discarded columns and typing.
 */
#include "grid_model.h"

#include "test_registry.h"

#include <QAbstractItemModelTester>
#include <QSignalSpy>

namespace
{
std::vector<GridModel::Row> lines(const QStringList &texts)
{
    std::vector<GridModel::Row> rows;
    for (const QString &text : texts)
        rows.push_back(text.split(','));
    return rows;
}

// Commas join cells and blanks join rows, so an empty model and one with a single blank cell both
// give an empty text; rowCount or isEmpty must tell them apart.
QString text(const GridModel &model)
{
    QStringList rows;
    for (int r = 0; r < model.rows(); ++r) {
        QStringList cells;
        for (int c = 0; c < model.columns(); ++c)
            cells.append(model.text(r, c));
        rows.append(cells.join(','));
    }
    return rows.join(' ');
}
} // namespace

class TestGridModel : public QObject
{
    Q_OBJECT

private slots:
    /// What each change leaves, that views are told of it correctly, and that it is told once.
    void changes_data()
    {
        using Change = std::function<void(GridModel &)>;
        using Rows = std::vector<GridModel::Row>;
        QTest::addColumn<Change>("change");
        QTest::addColumn<QString>("expected");
        QTest::addColumn<QString>("rowOfD"); ///< where a view that holds on to row d,4 finds it

        const auto add = [](const char *name, const Change &change, const char *expected,
                            const char *rowOfD) {
            QTest::newRow(name) << change << QString::fromLatin1(expected)
                                << QString::fromLatin1(rowOfD);
        };
        add(
            "cell", [](GridModel &m) { m.setText(0, 1, "x"); }, "a,x b,2 c,3 d,4", "3");
        add(
            "more rows", [](GridModel &m) { m.setRows(5); }, "a,1 b,2 c,3 d,4 ,", "3");
        add(
            "fewer rows", [](GridModel &m) { m.setRows(1); }, "a,1", "gone");
        add(
            "no rows", [](GridModel &m) { m.setRows(0); }, "", "gone");
        add(
            "fewer columns", [](GridModel &m) { m.setColumns(1); }, "a b c d", "3");
        // At least one column stays, so this ends as setColumns(1) does.
        add(
            "no columns", [](GridModel &m) { m.setColumns(0); }, "a b c d", "3");
        add(
            "more columns", [](GridModel &m) { m.setColumns(3); }, "a,1, b,2, c,3, d,4,", "3");
        add(
            "new row",
            [](GridModel &m) {
                m.addRow({"e", "5", "6"});
            },
            "a,1 b,2 c,3 d,4 e,5", "3");
        add(
            "delete", [](GridModel &m) { m.deleteRow(1); }, "a,1 c,3 d,4", "2");
        add(
            "delete range", [](GridModel &m) { m.deleteRows(1, 2); }, "a,1 d,4", "1");
        // The second number is the last row, not a count, and is limited to the table: 99 means
        // row 3 here.
        add(
            "delete past the end", [](GridModel &m) { m.deleteRows(2, 99); }, "a,1 b,2", "gone");
        add(
            "delete all", [](GridModel &m) { m.deleteRows(0, 3); }, "", "gone");
        add(
            "move down", [](GridModel &m) { m.moveRow(0, 2); }, "b,2 c,3 a,1 d,4", "3");
        add(
            "move up", [](GridModel &m) { m.moveRow(3, 0); }, "d,4 a,1 b,2 c,3", "0");
        add(
            "reorder",
            [](GridModel &m) {
                // Each number names the old row that comes to this place: the first is 2, so c
                // moves to the top, and d, old row 3, goes to row 1.
                m.reorderRows({2, 3, 1, 0});
            },
            "c,3 d,4 b,2 a,1", "1");
        add(
            "replace",
            [](GridModel &m) {
                // Only one column is asked for, so y is dropped. Held rows are lost even though
                // new ones take their places.
                m.replaceRows(lines({"x,y", "z"}), 1);
            },
            "x z", "gone");
        add(
            "replace by nothing", [](GridModel &m) { m.replaceRows({}, 2); }, "", "gone");
        add(
            "edit", [](GridModel &m) { m.editRows([](Rows &r) {
                                           // The third cell lies outside the two columns and is
                                           // cut off.
                                           r[2] = {"x", "y", "z"};
                                       }); },
            "a,1 b,2 x,y d,4", "3");
        // After editRows a held index keeps its place, not its content: with one row less, place 3
        // is gone although d is still there in row 2.
        add(
            "edit to fewer", [](GridModel &m) { m.editRows([](Rows &r) { r.erase(r.begin()); }); },
            "b,2 c,3 d,4", "gone");
        // Likewise d now stands in row 5, yet the index stays at 3.
        add(
            "edit to more",
            [](GridModel &m) { m.editRows([](Rows &r) {
                                   r.insert(r.begin(), {{"x"}, {"y"}});
                               }); },
            "x, y, a,1 b,2 c,3 d,4", "3");
        add(
            "edit to nothing", [](GridModel &m) { m.editRows([](Rows &r) { r.clear(); }); }, "",
            "gone");
        add(
            "several as one",
            [](GridModel &m) {
                // The guard holds contentChanged back until it is destroyed at the end of the
                // lambda. Without it the two changes would send two signals, and changes() demands
                // one. The row numbered 0 below is b's, as a is deleted by then.
                const GridModel::OneChange change(m);
                m.deleteRow(0);
                m.setText(0, 0, "x");
            },
            "x,2 c,3 d,4", "2");
    }

    void changes()
    {
        QFETCH(std::function<void(GridModel &)>, change);
        QFETCH(QString, rowOfD);
        GridModel model;
        // Filled before the spy is made, so that only the tested change is counted.
        model.replaceRows(lines({"a,1", "b,2", "c,3", "d,4"}), 2);
        const QAbstractItemModelTester tester(
            &model, QAbstractItemModelTester::FailureReportingMode::Fatal);
        // Qt moves this index along with the row changes the model announces and makes it invalid
        // when its row is removed, so a wrong announcement shows in its row number.
        const QPersistentModelIndex d = model.index(3, 0);
        QSignalSpy changed(&model, &GridModel::contentChanged);

        change(model);

        QTEST(text(model), "expected");
        QCOMPARE(changed.size(), 1);
        QCOMPARE(d.isValid() ? QString::number(d.row()) : "gone", rowOfD);
    }

    void outsideIsEmptyAndStaysSo()
    {
        GridModel model;
        QVERIFY(model.isEmpty());
        QSignalSpy changed(&model, &GridModel::contentChanged);
        // The pairs are column and row. With no rows each of them lies outside, and a write there
        // must neither enlarge the table nor send a signal.
        for (const auto &[column, row] : {std::pair(1, 0), {0, 1}, {-1, 0}, {0, -1}}) {
            model.setText(row, column, "x");
            QCOMPARE(model.text(row, column), "");
        }
        model.deleteRow(7);
        model.moveRow(0, 3);
        QVERIFY(model.row(9).isEmpty());
        QVERIFY(changed.isEmpty());
        QVERIFY(model.isEmpty());
    }

    /// Empty means no rows: a blank one is a row like any other, also when it is the only one.
    void anEmptyTableHasNoRows()
    {
        GridModel model;
        const QAbstractItemModelTester tester(
            &model, QAbstractItemModelTester::FailureReportingMode::Fatal);
        QCOMPARE(model.rowCount(), 0);
        model.numberRows();
        QVERIFY(model.isEmpty());

        model.addRow({});
        QVERIFY(!model.isEmpty());
        model.addRow({"b"});
        // A blank row, the separating blank, then b.
        QCOMPARE(text(model), " b");
        model.deleteRow(0);
        model.deleteRow(0);
        QCOMPARE(model.rowCount(), 0);
        QVERIFY(model.isEmpty());
    }

    void discardedCellsAndTitlesDoNotComeBack()
    {
        GridModel model;
        model.replaceRows(lines({"a,1"}), 2);
        model.setTitles({"A", "B"});
        // Narrowing must erase cells and titles, not hide them, or widening again would bring back
        // 1 and B.
        model.setColumns(1);
        model.setColumns(2);
        QCOMPARE(text(model), "a,");
        QCOMPARE(model.headerData(0, Qt::Horizontal).toString(), "A");
        QCOMPARE(model.title(1), "");
    }

    void onlyEditableColumnsAreTypedInto()
    {
        GridModel model;
        model.replaceRows(lines({"a,1"}), 2);
        model.setEditableColumns({1});
        // Qt's views store what is typed through setData, so a refusal here protects the column
        // from typing.
        QVERIFY(!model.setData(model.index(0, 0), "x"));
        QVERIFY(model.setData(model.index(0, 1), "y"));
        QCOMPARE(text(model), "a,y");
    }
};

REGISTER_TEST(TestGridModel)
#include "test_grid_model.moc"
