#include "sorted_view.h"
#include "test_registry.h"

#include <QTest>

class TestSortedView : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_view.reset();
        m_list = std::make_unique<GridModel>();
        m_view = std::make_unique<SortedView>(*m_list);
        m_list->replaceRows(
            {{"", "я", "1"}, {"", "ё", "2"}, {"", "Я", "3"}, {"", "ё", "4"}, {"", "10", "5"}}, 3);
    }

    void titlesSortInTurn()
    {
        m_view->sortByTitle(1);
        QCOMPARE(shown(), "5 2 4 3 1"); // as Windows-1251 has them; equal texts as listed
        m_view->sortByTitle(1);
        QCOMPARE(shown(), "1 3 2 4 5");
        QCOMPARE(shown(0), "1 3 2 4 5"); // a row keeps its number
        m_view->sortByTitle(1);
        QCOMPARE(shown(), "1 2 3 4 5");
        m_view->sortByTitle(0);
        m_view->sortByTitle(0);
        QCOMPARE(shown(), "5 4 3 2 1");
    }

    void aFilterHoldsUntilTheNext()
    {
        const auto isSmall = [](const GridModel::Row &row) { return row.at(1) == "ё"; };
        m_view->setFilter(isSmall);
        QCOMPARE(shown(), "2 4");
        QCOMPARE(shown(0), "1 2");
        QCOMPARE(m_view->listRow(1), 3);
        QCOMPARE(m_view->viewRow(3), 1);
        QCOMPARE(m_view->viewRow(0), -1);

        m_list->setText(1, 1, "a");
        m_list->setText(0, 1, "ё");
        m_view->sortByTitle(2);
        QCOMPARE(shown(), "2 4");
        m_list->deleteRows(0, 1);
        QCOMPARE(shown(), "4");
        QCOMPARE(shown(0), "1");
        m_list->addRow({"", "ё", "6"});
        m_list->addRow({"", "b", "7"});
        QCOMPARE(shown(), "4 6");

        m_view->setFilter(nullptr);
        QCOMPARE(shown(), "3 4 5 6 7");
        m_view->setFilter(isSmall);
        m_list->replaceRows({{"", "b", "8"}, {"", "a", "9"}}, 3);
        QCOMPARE(shown(), "8 9");
    }

    void anEmptyListShowsNothing()
    {
        m_list->deleteRows(0, 4);
        QCOMPARE(m_view->rowCount(), 0);
        m_list->addRow({"", "a", "1"});
        m_list->addRow({"", "b", "2"});
        QCOMPARE(shown(0), "1 2");
        m_list->replaceRows({}, 3);
        QCOMPARE(m_view->rowCount(), 0);
    }

private:
    QString shown(int column = 2) const
    {
        QStringList texts;
        for (int row = 0; row < m_view->rowCount(); ++row)
            texts << m_view->index(row, column).data().toString();
        return texts.join(' ');
    }

    std::unique_ptr<GridModel> m_list;
    std::unique_ptr<SortedView> m_view;
};

REGISTER_TEST(TestSortedView)
#include "test_sorted_view.moc"
