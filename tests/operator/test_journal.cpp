/*
 * Drives a Journal through its own calls and through the widgets inside it, and compares what the
 * grid shows with what the list holds. Two numberings meet here: currentRow(), deleteRow() and
 * list() count rows of the whole list, while the grid counts rows as they are shown after a
 * filter, a search or a sort. The tests fill the journal with show() or from a saved file and then
 * filter, sort, search, delete or export. They share no data, since init() builds everything anew.
 */
#include "journal.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "test_state.h"
#include "text.h"
#include "xlsx.h"

#include <QComboBox>
#include <QFile>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTest>
#include <QToolButton>

/// What the user sees and does in the operator form's journal, and what commands that hold rows of
/// it may rely on.
class TestJournal : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void theSameRowWhateverIsShown();
    void rowsAreDeletedUnderAFilter();
    void clicksOnATitleSortInTurn();
    void cellsMayHoldAnything();
    void searchFindsAnyCase();
    void savedGoodsAreShown();
    void savedWorkbook();
    void rowsHaveTheColourOfTheirStatus_data();
    void rowsHaveTheColourOfTheirStatus();

private:
    void showOrders();
    // Reads a column from the grid, not from the list, so the texts come in the order and
    // selection that the user sees.
    QStringList shown(int column = 1) const;
    template <typename Widget>
    Widget *child(const QString &name) const
    {
        return m_journal->findChild<Widget *>(name);
    }
    // The result of findChild() is used without a check, so the journal has to contain a
    // StringGrid with this object name.
    StringGrid &grid() const { return *child<StringGrid>("sgZakaz"); }

    // Members are destroyed from the last to the first: the journal goes before the state it was
    // built on, and that before the TestState that started it.
    std::unique_ptr<TestState> m_test;
    std::unique_ptr<ProgramState> m_state;
    std::unique_ptr<Journal> m_journal;
};

void TestJournal::init()
{
    // Qt Test calls init() before each test and each data row. The old journal and state are
    // dropped first, because replacing m_test would otherwise destroy the TestState while they
    // still exist.
    m_journal.reset();
    m_state.reset();
    m_test = std::make_unique<TestState>();
    m_state = m_test->start();
    // This number becomes part of the file names that savedGoodsAreShown() and savedWorkbook()
    // expect.
    m_state->participant.setInn("7701234567");
    m_journal = std::make_unique<Journal>(*m_state);
}

// Column 1 is out of order on purpose, so that sorting shows. The closed order d is row 1 of the
// list, so a filter on "Активен" leaves a gap: rows 0, 2 and 3.
void TestJournal::showOrders()
{
    m_journal->show(ZakazGridMode::ZAKAZ, {"№", "", "", "GTIN", "", "", "Статус"},
                    {{"", "b", "", "2", "", "", "Активен"},
                     {"", "d", "", "4", "", "", "Закрыт"},
                     {"", "a", "", "1", "", "", "Активен"},
                     {"", "c", "", "3", "", "", "Активен"}});
}

QStringList TestJournal::shown(int column) const
{
    QStringList texts;
    for (int row = 0; row < grid().model()->rowCount(); ++row)
        texts << grid().text(row, column);
    return texts;
}

void TestJournal::theSameRowWhateverIsShown()
{
    showOrders();
    m_journal->setFilter([](const GridModel::Row &row) { return row.value(6) == "Активен"; });
    QCOMPARE(shown(), QStringList({"b", "a", "c"}));
    // Column 0 numbers the rows as shown, 1 to 3, although they are rows 0, 2 and 3 of the list.
    QCOMPARE(shown(0), QStringList({"1", "2", "3"}));

    // Row 3 of the list is c. Sorting puts a (2), b (0) and c (3) in this order, and the current
    // row must stay 3, whatever its place in the grid.
    m_journal->setCurrentRow(3);
    emit grid().titleClicked(1);
    QCOMPARE(shown(), QStringList({"a", "b", "c"}));
    QCOMPARE(m_journal->shownRows(), std::vector<int>({2, 0, 3}));
    QCOMPARE(m_journal->currentRow(), 3);

    // A command goes on with the row that it began with, shown or not.
    m_journal->list().setText(0, 6, "Получен");
    // Row 1 is hidden by the filter and is changed all the same. Row 0 no longer passes the filter
    // after its change but stays in view, as the filter is not applied again at each edit.
    m_journal->list().setText(1, 6, "Отклонен");
    QCOMPARE(shown(6), QStringList({"Активен", "Получен", "Активен"}));

    // Taking the filter away also ends the sort: the rows are back in list order, with both
    // changes in them.
    m_journal->setFilter(nullptr);
    QCOMPARE(shown(), QStringList({"b", "d", "a", "c"}));
    QCOMPARE(shown(6), QStringList({"Получен", "Отклонен", "Активен", "Активен"}));
    QCOMPARE(m_journal->currentRow(), 3);
}

void TestJournal::rowsAreDeletedUnderAFilter()
{
    showOrders();
    m_journal->setFilter([](const GridModel::Row &row) { return row.value(6) == "Активен"; });
    m_journal->setCurrentRow(2);
    // Created after the row was chosen, so it records only what the deletions cause.
    const QSignalSpy chosen(m_journal.get(), &Journal::rowChosen);

    // Deleting d moves a from row 2 to row 1, and the current row has to follow it.
    m_journal->deleteRow(1); // not shown
    QCOMPARE(shown(), QStringList({"b", "a", "c"}));
    QCOMPARE(m_journal->list().text(m_journal->currentRow(), 1), "a");

    // With the current row itself gone, the next one, c, takes its place, and the signal carries
    // its new number in the list.
    m_journal->deleteRow(m_journal->currentRow());
    QCOMPARE(shown(), QStringList({"b", "c"}));
    QCOMPARE(shown(0), QStringList({"1", "2"}));
    QCOMPARE(m_journal->list().text(m_journal->currentRow(), 1), "c");
    QCOMPARE(chosen.last().first().toInt(), m_journal->currentRow());

    // The higher row goes first, so that the number of the other still holds. An empty list has
    // the current row -1, and the signal says so too.
    m_journal->deleteRow(1);
    m_journal->deleteRow(0);
    QCOMPARE(m_journal->listRows(), 0);
    QCOMPARE(m_journal->currentRow(), -1);
    QCOMPARE(chosen.last().first().toInt(), -1);
}

void TestJournal::clicksOnATitleSortInTurn()
{
    std::vector<GridModel::Row> rows;
    // 5 and 12 have no common factor, so the twelve letters are all different and come mixed: a,
    // f, k, d and so on.
    for (int i = 0; i < 12; ++i)
        rows.push_back({"", QString(QChar('a' + (i * 5) % 12))});
    m_journal->show(ZakazGridMode::DOKUMENT, {"№", "Номер"}, rows);
    const QStringList unsorted = shown();
    QStringList sorted = unsorted;
    sorted.sort();

    emit grid().titleClicked(1);
    QCOMPARE(shown(), sorted);
    emit grid().titleClicked(1);
    std::reverse(sorted.begin(), sorted.end());
    QCOMPARE(shown(), sorted);
    // The third click gives the list order back. Twelve rows are enough to reveal row numbers
    // sorted as text, which would put 10 right after 1.
    emit grid().titleClicked(1);
    QCOMPARE(shown(), unsorted); // 10 after 9

    emit grid().titleClicked(1);
    // Right after one click on another title, a click on № shows the list backwards, from row 12
    // to row 1.
    emit grid().titleClicked(0);
    QCOMPARE(shown(), QStringList(unsorted.rbegin(), unsorted.rend()));
}

void TestJournal::cellsMayHoldAnything()
{
    // The "@" and the line break must survive the sort unchanged, and the reasons must move along
    // with their numbers.
    m_journal->show(ZakazGridMode::DOKUMENT, {"№", "Номер", "Причина"},
                    {{"", "b@1", "две\r\nстроки"}, {"", "a@2", "одна"}});
    emit grid().titleClicked(1);
    QCOMPARE(shown(1), QStringList({"a@2", "b@1"}));
    QCOMPARE(shown(2), QStringList({"одна", "две\r\nстроки"}));
}

void TestJournal::searchFindsAnyCase()
{
    m_journal->show(ZakazGridMode::GTIN, {"№", "GTIN", "Наименование"},
                    {{"", "04600000000017", "Шина Зимняя"},
                     {"", "04600000000024", "Шина летняя"},
                     {"", "04600000000031", "Камера 17"}});
    m_journal->search("ЗИМН");
    QCOMPARE(m_journal->shownRows(), std::vector<int>({0}));
    // Matches the GTIN of row 0 and the name of row 2; with a title given, as below, only that
    // column is searched and row 0 drops out.
    m_journal->search("17");
    QCOMPARE(m_journal->shownRows(), std::vector<int>({0, 2}));
    m_journal->search("17", "Наименование");
    QCOMPARE(m_journal->shownRows(), std::vector<int>({2}));
    {
        const ScriptedDialogs dialogs(
            {{"По фильтру велосипед ни чего не найдено", QMessageBox::Ok}});
        m_journal->search("велосипед");
    }
    // A search that finds nothing leaves the earlier result in view.
    QCOMPARE(m_journal->shownRows(), std::vector<int>({2}));
    // Typed rather than cleared by a call, as QLineEdit emits textEdited() only for the user's own
    // edits. The empty field brings all rows back.
    QTest::keyClick(child<QLineEdit>("edSearch"), Qt::Key_A, Qt::ControlModifier);
    QTest::keyClick(child<QLineEdit>("edSearch"), Qt::Key_Delete);
    QCOMPARE(m_journal->shownRows(), std::vector<int>({0, 1, 2}));
}

void TestJournal::savedGoodsAreShown()
{
    showOrders();
    m_journal->showSavedGoods();
    QCOMPARE(m_journal->mode(), ZakazGridMode::ZAKAZ); // nothing has been saved

    // The name is made of the product group and the number set in init(), and the file lies in the
    // test's own folder.
    QFile file(m_test->folder.filePath("Gtin_tires_7701234567.txt"));
    QVERIFY(file.open(QIODevice::WriteOnly));
    // Quotes inside a cell come in two forms, &quot; and doubled, and both have to be read as one
    // quote. The semicolon within the quoted cell doesn't split it.
    file.write(toWindows1251(u"№;GTIN;\"Наименование товара\";Бренд;\"\"\r\n"
                             "1;04600000000017;\"Шина &quot;Кама&quot;; \"\"зимняя\"\"\";;x\r\n"));
    // Closing writes out what QFile still buffers, before the journal reads the file.
    file.close();
    m_journal->showSavedGoods();
    QCOMPARE(m_journal->mode(), ZakazGridMode::GTIN);
    QCOMPARE(m_journal->listRows(), 1);
    QCOMPARE(m_journal->list().row(0),
             GridModel::Row({"1", "04600000000017", "Шина \"Кама\"; \"зимняя\"", "", "x"}));
    QCOMPARE(m_journal->list().title(2), "Наименование товара");
    QCOMPARE(child<QComboBox>("cbSearch")->count(),
             4); // the hint, and the titles that say something
    // Column 3 has a title but no value in any row, and is expected to get the width -1.
    QCOMPARE(grid().columnWidth(3), -1);
}

void TestJournal::savedWorkbook()
{
    m_journal->show(ZakazGridMode::GTIN, {"№", "GTIN", "Наименование", "Бренд"},
                    {{"", "04600000000017", "Шина", ""}, {"", "04600000000024", "Камера", ""}});
    // The workbook takes the rows in view, so the search leaves it one of the two goods.
    m_journal->search("Камера");
    const QString name = m_test->folder.filePath("goods.xlsx");
    {
        // The answer is the file to save to, and must be ready before the click opens the dialog.
        const ScriptedDialogs dialogs({{"Excel", QStringList(name)}});
        child<QToolButton>("sbSaveGtinXls")->click();
        QCOMPARE(dialogs.fileQuestions().first().fileName, "Описание GTIN Gondavel ИНН 7701234567");
    }
    const auto sheets = Xlsx::read(name);
    QVERIFY(sheets);
    QCOMPARE(sheets->first().name, "Описания товаров");
    // The title № is replaced in the sheet, and the row has three cells under four titles, because
    // its empty last cell isn't read back.
    QCOMPARE(sheets->first().rows,
             QList<QStringList>({{"Количество", "GTIN", "Наименование", "Бренд"},
                                 {"", "04600000000024", "Камера"}}));
}

void TestJournal::rowsHaveTheColourOfTheirStatus_data()
{
    QTest::addColumn<QString>("status");
    QTest::addColumn<QString>("ordered");
    QTest::addColumn<QColor>("colour");
    QTest::newRow("refused") << "Ошибка обработки: нет владельца"
                             << "" << QColor(255, 170, 170);
    QTest::newRow("in the order") << ""
                                  << "1" << QColor(204, 255, 204);
    QTest::newRow("signed") << "Подписан"
                            << "" << QColor(204, 255, 204);
    // Begins like the status above but has another colour, so a check of the beginning alone would
    // mix the two up.
    QTest::newRow("signed and sent") << "Подписан. Отправлен в ГИС МТ"
                                     << "" << QColor(238, 255, 255);
    // An invalid QColor stands for a row without a colour of its own.
    QTest::newRow("any other") << "Новый"
                               << "" << QColor();
}

void TestJournal::rowsHaveTheColourOfTheirStatus()
{
    QFETCH(const QString, status);
    QFETCH(const QString, ordered);
    // Made with 22 empty cells so that the Status and Ordered columns exist before they are set by
    // index.
    GridModel::Row row(22);
    row[1] = "04600000000017";
    row[Journal::Status] = status;
    row[Journal::Ordered] = ordered;
    m_journal->show(ZakazGridMode::GTIN, {"№", "GTIN"}, {row});
    // A row may have no colours at all; this is turned into an invalid QColor to compare with the
    // table.
    const auto colours = grid().coloursOf(0);
    QTEST(colours ? colours->background : QColor(), "colour");
}

REGISTER_TEST(TestJournal)
#include "test_journal.moc"
