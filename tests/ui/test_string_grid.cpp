#include "string_grid.h"

#include "marking_code.h"
#include "test_registry.h"

#include <QApplication>
#include <QClipboard>
#include <QHeaderView>
#include <QMimeData>
#include <QScrollBar>
#include <QSignalSpy>

namespace
{
/// Three columns and 100 rows: "a0", "b0", "" and so on.
void fill(StringGrid &grid)
{
    std::vector<GridModel::Row> rows;
    for (int row = 0; row < 100; ++row)
        rows.push_back({QString("a%1").arg(row), QString("b%1").arg(row)});
    grid.grid().replaceRows(std::move(rows), 3);
    grid.grid().setTitles({"A", "B", "C"});
}

void click(const StringGrid &grid, int row, Qt::KeyboardModifiers modifiers = {})
{
    const QModelIndex index = grid.model()->index(row, 1);
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, modifiers, grid.visualRect(index).center());
}

void clickTitle(const StringGrid &grid, int column)
{
    const QHeaderView *titles = grid.horizontalHeader();
    const QPoint middle(titles->sectionViewportPosition(column) + titles->sectionSize(column) / 2,
                        titles->height() / 2);
    QTest::mouseClick(titles->viewport(), Qt::LeftButton, {}, middle);
}

QColor backgroundOf(StringGrid &grid, int row)
{
    const QRect cell = grid.visualRect(grid.model()->index(row, 0));
    return grid.viewport()->grab().toImage().pixelColor(cell.bottomRight() - QPoint(4, 3));
}
} // namespace

class TestStringGrid : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_grid = std::make_unique<StringGrid>();
        m_grid->resize(600, 300);
        fill(*m_grid);
        m_grid->show();
    }

    void cleanup() { m_grid.reset(); }

    void keys_data()
    {
        QTest::addColumn<Qt::Key>("key");
        QTest::addColumn<int>("row");

        QTest::newRow("down") << Qt::Key_Down << 3;
        QTest::newRow("up") << Qt::Key_Up << 1;
        QTest::newRow("home") << Qt::Key_Home << 0;
        QTest::newRow("end") << Qt::Key_End << 99;
        QTest::newRow("right") << Qt::Key_Right << 2;
        QTest::newRow("typed by a scanner") << Qt::Key_A << 2;
    }

    void keys()
    {
        QFETCH(Qt::Key, key);
        QFETCH(int, row);
        m_grid->setCurrentRow(2);
        QSignalSpy came(m_grid.get(), &StringGrid::rowClicked);
        QTest::keyClick(m_grid.get(), key);
        QCOMPARE(m_grid->currentRow(), row);
        QCOMPARE(m_grid->selectionModel()->selectedRows().size(), 1);
        QCOMPARE(came.size(), row == 2 ? 0 : 1);
    }

    /// Moving through the rows must not scroll sideways in a wide table.
    void rowsKeepTheSidewaysPosition()
    {
        m_grid->setColumnWidth(1, 2000);
        QCoreApplication::processEvents();
        QTest::keyClick(m_grid.get(), Qt::Key_Right);
        const int left = m_grid->horizontalScrollBar()->value();
        QVERIFY(left > 0);
        QTest::keyClick(m_grid.get(), Qt::Key_End);
        m_grid->setCurrentRow(50);
        QCOMPARE(m_grid->horizontalScrollBar()->value(), left);
        QVERIFY(m_grid->rowAt(1) > 0);
    }

    void clickedRow()
    {
        QSignalSpy came(m_grid.get(), &StringGrid::rowClicked);
        click(*m_grid, 4);
        click(*m_grid, 4);
        QCOMPARE(came, QList<QVariantList>({{4}, {4}}));
        QCOMPARE(m_grid->currentRow(), 4);
    }

    void copiesVisibleCellsOfSelectedRows()
    {
        m_grid->grid().setText(3, 2, "two\nlines \"x\"");
        m_grid->setColumnWidth(0, -1);
        click(*m_grid, 3);
        click(*m_grid, 1, Qt::ControlModifier);
        QTest::keyClick(m_grid.get(), Qt::Key_C, Qt::ControlModifier);
        QCOMPARE(QApplication::clipboard()->text(), "b1\t\nb3\t\"two\nlines \"\"x\"\"\"");
    }

    /// Excel would leave 15 digits of an SSCC, and no zero at the head of a GTIN.
    void copiedCodesAreTextForSpreadsheets_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("isMarked");
        QTest::newRow("SSCC") << "146070430000000123" << true;
        QTest::newRow("GTIN") << "04670000000018" << true;
        QTest::newRow("like a power of ten") << "20555E16" << true;
        QTest::newRow("amount") << "1250,50" << false;
        QTest::newRow("count") << "0" << false;
        QTest::newRow("date") << "05.03.2026" << false;
        QTest::newRow("name") << "Шина <R16> & диск" << false;
    }
    void copiedCodesAreTextForSpreadsheets()
    {
        QFETCH(const QString, text);
        m_grid->grid().setText(1, 1, text);
        click(*m_grid, 1);
        QTest::keyClick(m_grid.get(), Qt::Key_C, Qt::ControlModifier);
        const QString html = QApplication::clipboard()->mimeData()->html();
        QVERIFY(html.contains(text.toHtmlEscaped() + "</td>"));
        QTEST(html.contains("mso-number-format:\"\\@\""), "isMarked");

        // HTML can't hold the separators of a check part, without which no label is scanned.
        m_grid->grid().setText(1, 2, GS + QString("91EE10"));
        QTest::keyClick(m_grid.get(), Qt::Key_C, Qt::ControlModifier);
        QVERIFY(!QApplication::clipboard()->mimeData()->hasHtml());
    }

    void titleTellsAndItsArrowIsTheSorters()
    {
        const QHeaderView *titles = m_grid->horizontalHeader();
        QSignalSpy clicked(m_grid.get(), &StringGrid::titleClicked);
        clickTitle(*m_grid, 1);
        QCOMPARE(clicked, QList<QVariantList>({{1}}));
        QCOMPARE(titles->sortIndicatorSection(), -1);

        m_grid->setSortArrow(1, Qt::DescendingOrder);
        clickTitle(*m_grid, 0);
        QCOMPARE(titles->sortIndicatorSection(), 1);
        QCOMPARE(titles->sortIndicatorOrder(), Qt::DescendingOrder);

        fill(*m_grid);
        QCOMPARE(titles->sortIndicatorSection(), -1);
    }

    void widthsStayWhenRowsAreReplaced()
    {
        m_grid->setColumnWidth(0, 62);
        m_grid->setColumnWidth(1, -1);
        fill(*m_grid);
        QCOMPARE(m_grid->columnWidth(0), 62);
        QCOMPARE(m_grid->columnWidth(1), -1);
        m_grid->setColumnWidth(1, 70);
        QCOMPARE(m_grid->columnWidth(1), 70);
    }

    /// Columns are as wide as their widest text or title; empty ones are hidden, whatever the
    /// title.
    void fittedColumns()
    {
        const QString wide(60, 'W');
        GridModel &model = m_grid->grid();
        model.setColumns(5);
        model.setText(77, 1, wide);
        model.setText(5, 3, "1");
        model.setText(5, 4, "1");
        model.setTitle(4, wide);
        m_grid->CorrektColumn();
        const int textWidth = m_grid->fontMetrics().horizontalAdvance(wide);
        QVERIFY(m_grid->columnWidth(1) > textWidth);
        QVERIFY(m_grid->columnWidth(1) < textWidth + 20);
        QCOMPARE(m_grid->columnWidth(2), -1);
        QVERIFY(m_grid->columnWidth(3) >= 20);
        QVERIFY(m_grid->columnWidth(4) > textWidth);

        model.editRows([](std::vector<GridModel::Row> &rows) {
            for (GridModel::Row &row : rows)
                row.front().clear();
        });
        m_grid->CorrektColumn();
        QCOMPARE(m_grid->columnWidth(0), 19);
    }

    void colours()
    {
        m_grid->setColourRule([](int row) -> std::optional<StringGrid::RowColours> {
            return row == 1 || row == 2 ? std::optional(StringGrid::RowColours{Qt::green})
                                        : std::nullopt;
        });
        m_grid->setCurrentRowColours(StringGrid::RowColours{Qt::yellow, Qt::red});
        m_grid->setCurrentRow(2);
        QCOMPARE(backgroundOf(*m_grid, 0), m_grid->palette().color(QPalette::Base));
        QCOMPARE(backgroundOf(*m_grid, 1), QColor(Qt::green));
        QCOMPARE(backgroundOf(*m_grid, 2), QColor(Qt::yellow));
    }

    /// The current row stays where it was when rows around it go or change.
    void currentRowSurvivesChanges()
    {
        m_grid->setCurrentRow(5);
        m_grid->grid().deleteRow(5);
        QCOMPARE(m_grid->currentRow(), 5);
        QCOMPARE(m_grid->selectionModel()->selectedRows().value(0).row(), 5);
        m_grid->grid().editRows([](std::vector<GridModel::Row> &rows) { rows.resize(50); });
        QCOMPARE(m_grid->currentRow(), 5);
        m_grid->grid().setRows(3);
        QCOMPARE(m_grid->currentRow(), 2);
        fill(*m_grid);
        QCOMPARE(m_grid->currentRow(), 0);

        m_grid->grid().deleteRows(0, m_grid->grid().rows() - 1);
        QCOMPARE(m_grid->currentRow(), -1);
        m_grid->grid().addRow({"first"});
        QCOMPARE(m_grid->currentRow(), 0);
        QCOMPARE(m_grid->selectionModel()->selectedRows().size(), 1);
    }

private:
    std::unique_ptr<StringGrid> m_grid;
};

REGISTER_TEST(TestStringGrid)
#include "test_string_grid.moc"
