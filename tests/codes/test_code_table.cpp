/*
 * Exercises a CodeTable through loading, deleting, sorting and numbering, and follows the signals
 * it sends meanwhile. The helper fill loads small tables of four columns, while codes and numbers
 * join a column into one string, so that a single comparison covers both the order and the count
 * of rows. Several tests are one long sequence in which each step starts from the rows the
 * previous step left, so steps can't be moved or dropped on their own.
 */
#include "code_table.h"

#include "test_registry.h"

#include <QSignalSpy>

namespace
{
const QStringList threeTitles = {"№", "КИ (код идентификации)", "Ключ и код проверки"};

/// A table whose column 1 holds the texts and whose column 3 holds a status.
void fill(CodeTable &table, const QStringList &codes, const QStringList &statuses = {},
          TableSource kind = TableSource::CZ)
{
    std::vector<CodeTable::Row> rows;
    // The size of rows is read before push_back adds to it, so it is the index of the row being
    // built. QStringList::value gives an empty string past the end, which lets callers leave out
    // the statuses. The number cell stays blank because load fills it in.
    for (const QString &code : codes)
        rows.push_back({"", code, "", statuses.value(int(rows.size()))});
    // Keeps the first four columns of the layout, the last of them being the status in column 3.
    table.load(std::move(rows), codeLayout(TableContent::Statuses).first(4), kind,
               "Загружен файл: ", "codes.csv");
}

QString column(const CodeTable &table, int column)
{
    QStringList cells;
    for (int row = 0; row < table.rows(); ++row)
        cells.append(table.text(row, column));
    return cells.join(' ');
}

QString codes(const CodeTable &table)
{
    return column(table, CodeTable::Identifier);
}

QString numbers(const CodeTable &table)
{
    return column(table, CodeTable::Number);
}
} // namespace

class TestCodeTable : public QObject
{
    Q_OBJECT

private slots:
    /// Listeners of both signals find everything in place, whichever they hear first.
    void loadingAndClearing()
    {
        CodeTable table;
        QVERIFY(table.isEmpty());
        QCOMPARE(table.rows(), 0);
        QCOMPARE(table.title(1), threeTitles.at(1));

        QStringList heard;
        // Records the state as a listener sees it during the signal. Two equal entries therefore
        // mean that rows, columns, file name and titles were all set before the first signal went
        // out.
        const auto hear = [&] {
            heard.append(QString("%1 %2 %3 %4")
                             .arg(table.rows())
                             .arg(table.columns())
                             .arg(table.fileName(), table.title(3)));
        };
        connect(&table, &CodeTable::contentChanged, this, hear);
        connect(&table, &CodeTable::sourceChanged, this, hear);
        fill(table, {"a", "b"}, {}, TableSource::WB);
        QCOMPARE(heard, QStringList({"2 4 codes.csv Статус", "2 4 codes.csv Статус"}));
        QCOMPARE(numbers(table), "1 2");
        QCOMPARE(table.SourceKind(), TableSource::WB);

        heard.clear();
        table.clearCodes();
        // An empty table falls back to three columns, so title(3) is out of range and gives an
        // empty string, as does the file name. That leaves the two spaces at the end.
        QCOMPARE(heard, QStringList({"0 3  ", "0 3  "}));
        QVERIFY(table.isEmpty());
        QCOMPARE(table.SourceKind(), TableSource::WB);
        QCOMPARE(table.description(), "");
    }

    /// Which package a code lies in is lost with the table, until a file or the operator has it.
    void unsavedRowsAreNeitherSavedNorSent()
    {
        CodeTable table;
        table.load({{"", "a", "box"}, {"", "b", "box"}, {"", "c", "other"}},
                   codeLayout(TableContent::Packages), TableSource::Agregat);
        QVERIFY(table.unsavedRows().isEmpty());
        table.markPacked();
        table.codesSaved();
        // Saving the codes alone doesn't settle the packages, so all three rows are still unsaved.
        QCOMPARE(table.unsavedRows(), QSet<int>({0, 1, 2}));
        table.packagesSent({"a", "b"});
        QCOMPARE(table.unsavedRows(), QSet<int>({2}));
        table.tableSaved();
        QVERIFY(table.unsavedRows().isEmpty());
        table.deleteRows({0}); // the box that was saved holds one more
        // Now b is row 0 and c is row 1. Only b shared the box with the deleted code, so c stays
        // saved.
        QCOMPARE(table.unsavedRows(), QSet<int>({0}));

        // A scanned code is a loss in any table, a package only in one of packages.
        table.markPacked();
        table.markScanned("b");
        // The scanned mark follows the code and not the row: b was row 0 before this load and is
        // row 1 after it.
        fill(table, {"a", "b"});
        QCOMPARE(table.unsavedRows(), QSet<int>({1}));
    }

    void blankIdentifierIsNoCode()
    {
        CodeTable table;
        // QString::trimmed() would take off the space but leave the separator \x1D, so trimming
        // alone doesn't show that this identifier is blank.
        fill(table, {" \x1D"});
        QVERIFY(table.isEmpty());
    }

    void deletingNumbersTheRest()
    {
        CodeTable table;
        fill(table, {"a", "b", "c", "d", "e"});
        QSignalSpy changed(&table, &CodeTable::contentChanged);
        table.deleteRows(1, 2);
        QCOMPARE(codes(table), "a d e");
        QCOMPARE(numbers(table), "1 2 3");
        QCOMPARE(changed.size(), 1);

        // Both ends of the range are included: 0 to 2 removes all three rows that are left.
        // Deleting the last row also resets the columns and the file name, as clearing does.
        table.deleteRows(0, 2);
        QVERIFY(table.isEmpty());
        QCOMPARE(table.columns(), 3);
        QCOMPARE(table.fileName(), "");
    }

    /// Whatever happens to the rows, their numbers go on from the one that the user has chosen.
    void numbersStayThoseThatTheUserSees()
    {
        CodeTable table;
        fill(table, {"d", "c", "b", "a", "e"});
        table.setFirstNumber(10);
        QSignalSpy renumbered(&table, &CodeTable::renumbered);
        const auto coded = [&table](int first, int last) {
            // A range without rows must come back with last below first, or the loop would read a
            // row. Numbers past the end are cut off: 14 to 99 gives just row 4, numbered 14.
            const CodeTable::RowRange range = table.rowsWithNumbers(first, last);
            QString found;
            for (int row = range.first; row <= range.last; ++row)
                found += table.text(row, CodeTable::Identifier);
            return found;
        };
        QCOMPARE(numbers(table), "10 11 12 13 14");
        QCOMPARE(coded(10, 12), "dcb");
        QCOMPARE(coded(14, 99), "e");
        QCOMPARE(coded(1, 9) + coded(15, 20) + coded(12, 11), "");

        // Removing the last row changes no other row's number, so renumbered stays silent.
        // Deleting from the middle, as further down, does send it.
        table.deleteRows(4, 4);
        QCOMPARE(renumbered.size(), 0);
        table.sortBy(CodeTable::Identifier);
        QCOMPARE(coded(10, 11), "ab");
        QCOMPARE(renumbered.size(), 1);
        table.deleteRows({1});
        QCOMPARE(numbers(table), "10 11 12");
        QCOMPARE(renumbered.size(), 2);

        // A new load starts again at 1 and is not reported as renumbering.
        fill(table, {"a", "b"});
        QCOMPARE(table.firstNumber(), 1);
        QCOMPARE(renumbered.size(), 2);
    }

    void sorting_data()
    {
        QTest::addColumn<int>("column");
        QTest::addColumn<TableSource>("kind");
        QTest::addColumn<QString>("expected");

        QTest::newRow("identifier") << 1 << TableSource::CZ << "A1 A a c@d";
        QTest::newRow("equal rows keep their order") << 3 << TableSource::CZ << "c@d a A A1";
        // "В ОБОРОТЕ" sorts before "ВЫБЫЛ" because a space comes before a letter. Within each
        // status the loaded order holds: c@d before a, then A before A1.
        QTest::newRow("number") << 0 << TableSource::CZ << "c@d A a A1";
        QTest::newRow("outside") << 4 << TableSource::CZ << "c@d A a A1";
        // Sets and packages keep their loaded order even when sorting by identifier is asked for.
        QTest::newRow("sets") << 1 << TableSource::NABOR << "c@d A a A1";
        QTest::newRow("packages") << 1 << TableSource::Agregat << "c@d A a A1";
    }

    void sorting()
    {
        QFETCH(int, column);
        QFETCH(TableSource, kind);
        CodeTable table;
        // Just the codes beginning with a capital A get "ВЫБЫЛ", so the loop at the end can tell
        // whether each status moved along with its code.
        fill(table, {"c@d", "A", "a", "A1"}, {"В ОБОРОТЕ", "ВЫБЫЛ", "В ОБОРОТЕ", "ВЫБЫЛ"}, kind);
        QSignalSpy changed(&table, &CodeTable::contentChanged);
        table.sortBy(column);
        QTEST(codes(table), "expected");
        QCOMPARE(numbers(table), "1 2 3 4");
        // A sort that leaves the order as it was may send no signal at all.
        QVERIFY(changed.size() <= 1);
        for (int row = 0; row < table.rows(); ++row) // rows stay whole
            QCOMPARE(table.text(row, 3) == "ВЫБЫЛ", table.text(row, 1).startsWith('A'));
    }
};

REGISTER_TEST(TestCodeTable)
#include "test_code_table.moc"
