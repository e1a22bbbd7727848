/*
 * Checks which column of each kind of table content holds which fact about a code, and that a
 * loaded table keeps its facts when columns are added. A fact is a pointer to a member of
 * CodeFacts: columnOf finds its column in a layout, and factsOf reads a whole row back into a
 * CodeFacts. The first two tests need only layouts; the last two load a table and then call
 * setDetails on it.
 */
#include "code_table.h"
#include "test_registry.h"

class TestCodeLayout : public QObject
{
    Q_OBJECT

    static constexpr int contents = int(TableContent::SoldCodes) + 1;

private slots:
    void everyContentHasItsLayout()
    {
        // Runs over the values 0 to SoldCodes, so a content declared after SoldCodes is not
        // covered.
        for (int content = 0; content < contents; ++content) {
            const CodeLayout &layout = codeLayout(TableContent(content));
            QCOMPARE(columnOf(layout, &CodeFacts::number), int(CodeTable::Number));
            QCOMPARE(columnOf(layout, &CodeFacts::identifier), int(CodeTable::Identifier));
            for (int column = 0; column < layout.size(); ++column) {
                if (const Fact fact = layout.at(column).fact) // none stands twice
                    QCOMPARE(columnOf(layout, fact), column);
            }
        }
    }

    /// The two checks tell name and INN of the owner in opposite order.
    void ownersAreNotSwapped()
    {
        GridModel::Row row(16);
        row[11] = "ООО Колесо";
        row[12] = "7707083893";
        const CodeFacts checked = factsOf(codeLayout(TableContent::Statuses), row);
        QCOMPARE(checked.ownerName + " " + checked.ownerInn, "ООО Колесо 7707083893");
        // With the two cells swapped, ShippedCodes has to give the same owner: it takes the INN
        // from cell 11 and the name from cell 12.
        std::swap(row[11], row[12]);
        const CodeFacts shipped = factsOf(codeLayout(TableContent::ShippedCodes), row);
        QCOMPARE(shipped.ownerName + " " + shipped.ownerInn, "ООО Колесо 7707083893");
        QCOMPARE(factsOf(codeLayout(TableContent::Receipts), row).ownerName, "");
    }

    /// Label variables go by the number of the column.
    void marksStandBehindEverythingElse()
    {
        CodeTable table;
        table.load({{"", "a", "tail"}, {"", "b"}}, codeLayout(TableContent::Codes),
                   TableSource::CZ);
        table.setText(0, table.needColumn(&CodeFacts::mark), "НАЙДЕН");
        QCOMPARE(table.addColumns({{nullptr, "Партия"}}), labelColumn(1));
        // The mark was there first, yet its text comes last, behind the empty cell of the column
        // just added.
        QCOMPARE(table.row(0), GridModel::Row({"1", "a", "tail", "", "НАЙДЕН"}));

        table.setDetails(codeLayout(TableContent::Statuses));
        QCOMPARE(factsOf(table, 0).mark, "НАЙДЕН");
        QCOMPARE(table.title(labelColumn(1)), "Партия");
        QCOMPARE(variableIn(table.title(table.column(&CodeFacts::productName))), 3);
        QCOMPARE(table.column(&CodeFacts::mark), table.columns() - 1);
    }

    void packagesOutliveAStatusCheck()
    {
        CodeTable table;
        table.load({{"", "a", "box", "tail", "tail of the box"}},
                   codeLayout(TableContent::Packages), TableSource::Agregat);
        // The new layout brings a place for the status but no value, so the status reads empty
        // while the loaded texts stay.
        table.setDetails(codeLayout(TableContent::Statuses));
        const CodeFacts facts = factsOf(table, 0);
        QCOMPARE(facts.package, "box");
        QCOMPARE(facts.checkPart, "tail");
        QCOMPARE(facts.packageCheckPart, "tail of the box");
        QCOMPARE(facts.status, "");
    }
};

REGISTER_TEST(TestCodeLayout)
#include "test_code_layout.moc"
