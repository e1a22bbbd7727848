#include "sheet_grid.h"

#include "test_registry.h"

#include <QApplication>
#include <QClipboard>
#include <QLineEdit>
#include <QSignalSpy>
#include <QVBoxLayout>

/// What people do in every spreadsheet.
class TestSheetGrid : public QObject
{
    Q_OBJECT

    std::unique_ptr<SheetGrid> m_grid;

    QString cell(int column, int row) const { return m_grid->text(row, column); }
    void goTo(int column, int row) { m_grid->setCurrentIndex(m_grid->model()->index(row, column)); }
    QPoint place() const { return {m_grid->currentIndex().column(), m_grid->currentIndex().row()}; }
    void type(const QString &text)
    {
        for (const QChar character : text)
            QTest::keyClick(QApplication::focusWidget(), character.toLatin1());
    }

private slots:
    void init()
    {
        m_grid = std::make_unique<SheetGrid>();
        // The first column is not to be edited, the third is hidden.
        m_grid->grid().replaceRows(
            {{"1", "a", "x", "5"}, {"2", "b", "y", "6"}, {"3", "c", "z", "7"}}, 4);
        m_grid->grid().setEditableColumns({1, 2, 3});
        m_grid->setColumnHidden(2, true);
        m_grid->show();
        m_grid->activateWindow();
        m_grid->setFocus();
        QVERIFY(QTest::qWaitForWindowActive(m_grid.get()));
    }
    void cleanup() { m_grid.reset(); }

    void rowsAreTypedOneAfterAnother()
    {
        goTo(1, 0);
        type("new");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        QCOMPARE(place(), QPoint(3, 0));
        type("8");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QTRY_COMPARE(place(), QPoint(1, 1));
        QCOMPARE(m_grid->grid().row(0), QStringList({"1", "new", "x", "8"}));

        type("zzz");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
        QCOMPARE(cell(1, 1), "b");
        QTest::keyClick(m_grid.get(), Qt::Key_Return, Qt::ShiftModifier);
        QCOMPARE(place(), QPoint(1, 0));
    }

    void tabLeavesAtTheEndOfARow()
    {
        QWidget window;
        auto *layout = new QVBoxLayout(&window);
        layout->addWidget(m_grid.get());
        auto *next = new QLineEdit;
        layout->addWidget(next);
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        m_grid->setFocus();
        goTo(1, 0);
        QTest::keyClick(m_grid.get(), Qt::Key_Tab);
        QCOMPARE(place(), QPoint(3, 0));
        QVERIFY(m_grid->hasFocus());
        QTest::keyClick(m_grid.get(), Qt::Key_Tab);
        QVERIFY(next->hasFocus());
        m_grid->setParent(nullptr);
    }

    void blocksAreCopiedAndPasted()
    {
        goTo(1, 0);
        QApplication::clipboard()->setText("\"p \"\"q\"\"\tr\"\t10\r\ns\t11\r\n");
        QSignalSpy steps(m_grid.get(), &SheetGrid::stepBegins);
        QTest::keyClick(m_grid.get(), Qt::Key_V, Qt::ControlModifier);
        QCOMPARE(steps.size(), 1);
        QCOMPARE(m_grid->grid().row(0), QStringList({"1", "p \"q\"\tr", "x", "10"}));
        QCOMPARE(m_grid->grid().row(1), QStringList({"2", "s", "y", "11"}));
        QCOMPARE(m_grid->grid().row(2), QStringList({"3", "c", "z", "7"}));
    }

    void onlyASpreadsheetsOwnQuotesGo_data()
    {
        QTest::addColumn<QString>("block");
        QTest::addColumn<QStringList>("cells");
        QTest::newRow("name in quotes")
            << "\"Кама\" летняя\t10" << QStringList{"\"Кама\" летняя", "10"};
        QTest::newRow("nothing but quotes") << "\"Кама\"\t10" << QStringList{"\"Кама\"", "10"};
        QTest::newRow("quoted once more")
            << "\"\"\"Кама\"\" летняя\"\t10" << QStringList{"\"Кама\" летняя", "10"};
        QTest::newRow("line break inside")
            << "\"Кама\nлетняя\"\t10" << QStringList{"Кама\nлетняя", "10"};
    }
    void onlyASpreadsheetsOwnQuotesGo()
    {
        QFETCH(const QString, block);
        goTo(1, 0);
        QApplication::clipboard()->setText(block);
        QTest::keyClick(m_grid.get(), Qt::Key_V, Qt::ControlModifier);
        QTEST((QStringList{cell(1, 0), cell(3, 0)}), "cells");
    }

    void oneValueFillsTheSelection()
    {
        goTo(3, 0);
        QTest::keyClick(m_grid.get(), Qt::Key_Down, Qt::ShiftModifier);
        QApplication::clipboard()->setText("9");
        QTest::keyClick(m_grid.get(), Qt::Key_V, Qt::ControlModifier);
        QCOMPARE(cell(3, 0) + cell(3, 1) + cell(3, 2), "997");
        QTest::keyClick(m_grid.get(), Qt::Key_Delete);
        QCOMPARE(cell(3, 0) + cell(3, 1) + cell(3, 2), "7");

        goTo(0, 0);
        QTest::keyClick(m_grid.get(), Qt::Key_Delete);
        QCOMPARE(cell(0, 0), "1");
    }
};

REGISTER_TEST(TestSheetGrid)
#include "test_sheet_grid.moc"
