#include "cell_typing.h"

#include "test_registry.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QTableWidget>
#include <QTest>
#include <QToolButton>

class TestCellTyping : public QObject
{
    Q_OBJECT

private slots:
    void aCommandFindsWhatIsTyped()
    {
        const CellTyping typing;
        QWidget window;
        QTableWidget table(1, 1);
        QToolButton button;
        auto *layout = new QHBoxLayout(&window);
        layout->addWidget(&table);
        layout->addWidget(&button);
        table.setItem(0, 0, new QTableWidgetItem("1"));
        QString found;
        connect(&button, &QToolButton::clicked, &table, [&] { found = table.item(0, 0)->text(); });
        window.show();
        QApplication::setActiveWindow(&window);

        table.editItem(table.item(0, 0));
        QVERIFY(QApplication::focusWidget() != &table);
        QTest::keyClicks(QApplication::focusWidget(), "25");
        QTest::mouseClick(&button, Qt::LeftButton);
        QCOMPARE(found, "25");
    }
};

REGISTER_TEST(TestCellTyping)
#include "test_cell_typing.moc"
