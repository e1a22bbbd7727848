#include "code_grid.h"
#include "test_registry.h"

class TestCodeGrid : public QObject
{
    Q_OBJECT

    struct World {
        World() { grid.setTable(table); }
        void load(int rows, TableContent content = TableContent::Codes)
        {
            table.load(std::vector<GridModel::Row>(rows, {"", "0104601234567893", "tail"}),
                       codeLayout(content), TableSource::CZ);
        }
        /// Which columns are seen.
        QString shown()
        {
            QCoreApplication::processEvents();
            QString columns;
            for (int column = 0; column < table.columns(); ++column) {
                if (grid.columnWidth(column) > 0)
                    columns += QString::number(column);
            }
            return columns;
        }

        CodeTable table;
        CodeGrid grid;
    };

private slots:
    void columnsFollowTheTable()
    {
        World world;
        QTRY_COMPARE(world.shown(), "012");
        QCOMPARE(world.grid.columnWidth(2), 790);
        world.load(2, TableContent::Statuses);
        QTRY_COMPARE(world.shown(), "012");
        world.table.setText(1, 4, "Ожидает приемку");
        QTRY_COMPARE(world.shown(), "0124");
        world.grid.showCheckParts(false);
        QTRY_COMPARE(world.shown(), "014");
        world.load(2);
        QTRY_COMPARE(world.shown(), "01");
        world.grid.showCheckParts(true);
        QTRY_COMPARE(world.shown(), "012");
        world.table.clearCodes();
        QTRY_COMPARE(world.shown(), "012");
    }

    /// The first codes of a scanner come one by one into the empty table.
    void scannedCodesShowTheirCheckParts()
    {
        World world;
        world.table.addRow({"1", "146012345600000013"});
        QTRY_COMPARE(world.shown(), "01");
        world.table.addRow({"2", "0104601234567893215Abcdefghijkl", "tail"});
        QTRY_COMPARE(world.shown(), "012");
        QVERIFY(world.grid.columnWidth(1) >
                world.grid.fontMetrics().horizontalAdvance(world.table.text(1, 1)));
    }

    void widthsOfTheUserStay()
    {
        World world;
        world.load(3);
        QTRY_VERIFY(world.grid.columnWidth(2) < 790); // fitted
        world.grid.setColumnWidth(1, 400);
        world.table.deleteRow(0);
        QTest::qWait(50);
        QCOMPARE(world.grid.columnWidth(1), 400);
        world.load(3);
        world.shown();
        QTRY_VERIFY(world.grid.columnWidth(1) != 400);
    }
};

REGISTER_TEST(TestCodeGrid)
#include "test_code_grid.moc"
