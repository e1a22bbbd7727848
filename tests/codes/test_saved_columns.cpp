/*
 * Checks that a table written to a workbook and read back tells the same facts about its codes,
 * and that sheets made elsewhere are understood as far as expected. One test fills each kind in
 * madeTables with text naming its own row and column, saves it, loads it into other tables and
 * compares row by row. The others build a sheet or an import by hand and look at what the loaded
 * table knows. Rows are compared through factsOf, so a column may move as long as its fact does
 * not.
 */
#include "code_export.h"
#include "code_files.h"
#include "code_table.h"
#include "saved_columns.h"
#include "test_registry.h"
#include "xlsx.h"

#include <QTemporaryDir>

namespace
{
/// A table as the program makes it.
struct Made {
    QString name;
    TableContent content;
    TableSource kind = TableSource::CZ;
};
const QList<Made> madeTables = {
    {"codes", TableContent::Codes},
    {"act", TableContent::Act},
    {"accepted", TableContent::AcceptedGoods},
    {"producer", TableContent::ProducerCodes},
    {"invoice", TableContent::InvoiceCodes},
    {"Wildberries", TableContent::Sales, TableSource::WB},
    {"Ozon", TableContent::Sales, TableSource::OZ},
    {"packages", TableContent::Packages, TableSource::Agregat},
    {"package codes", TableContent::PackageCodes},
    {"receipts", TableContent::Receipts},
    {"gtins", TableContent::Gtins},
    {"found", TableContent::FoundCodes},
    {"sold", TableContent::SoldCodes},
    {"reported", TableContent::ReportedCodes},
    {"comparison", TableContent::Comparison},
};
// Each is laid over a made table by setDetails. ReportedCodes is a kind of made table as well, so
// it is also laid over itself.
const QList<TableContent> checksAndFillings = {
    TableContent::Statuses,     TableContent::ShippedCodes, TableContent::CheckedSales,
    TableContent::Goods,        TableContent::Catalogue,    TableContent::CardOfGroup,
    TableContent::ReportedCodes};

/// Every cell says where it stands and what it tells.
void fill(CodeTable &table, int firstColumn)
{
    const CodeLayout layout = table.layout();
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (std::size_t row = 0; row < rows.size(); ++row) {
            for (int column = firstColumn; column < layout.size(); ++column) {
                const Fact fact = layout.at(column).fact;
                // The test sets the mark itself, on one row, so it must not be filled here.
                if (layout.at(column).title.isEmpty() || fact == &CodeFacts::mark)
                    continue;
                // Row 1, column 4 gets 1.4, so a value that lands in a wrong row or column can't
                // equal the right one.
                const QString place = QString("%1.%2").arg(row).arg(column);
                const bool isCheckPart =
                    fact == &CodeFacts::checkPart || fact == &CodeFacts::packageCheckPart;
                // A check part is given with its separators: row 0, column 2 gets 1D, 910.2, 1D,
                // 92x. The literals are cut after \x1D because the hex escape would swallow the
                // digits that follow.
                GridModel::put(rows[row], column,
                               isCheckPart ? "\x1D"
                                             "91" +
                                                 place +
                                                 "\x1D"
                                                 "92x"
                                           : place);
            }
        }
    });
}

void make(CodeTable &table, const Made &made)
{
    const QString code = "0104601234567893215!pQ8sAbCdE%1";
    // Two rows, whose codes end in 1 and 2. Column 0 is left empty and column 1 holds the code, so
    // filling starts at column 2 and leaves the codes as they are.
    table.load({{"", code.arg(1)}, {"", code.arg(2)}}, codeLayout(made.content), made.kind);
    fill(table, 2);
}
} // namespace

class TestSavedColumns : public QObject
{
    Q_OBJECT

private slots:
    /// Whatever a table holds, and whatever has been asked about its codes, it tells the same when
    /// it is opened again, in whichever table.
    void savedTablesTellTheSame_data()
    {
        QTest::addColumn<int>("made");
        for (int made = 0; made < madeTables.size(); ++made)
            QTest::newRow(qPrintable(madeTables.at(made).name)) << made;
    }
    void savedTablesTellTheSame()
    {
        QFETCH(int, made);
        const Made &kind = madeTables.at(made);
        const QTemporaryDir folder;
        const QString fileName = folder.filePath("table.xlsx");
        // The user's columns have a title but no fact; the first choice adds none.
        const QList<CodeLayout> usersColumns = {
            {}, {{nullptr, "Цена"}, {nullptr, "Партия"}, {nullptr, "Дата"}}};
        // Eight choices of a check, none among them, times two of the user's columns make 16
        // steps. The remainder picks the columns and the quotient the check: step 5 has the user's
        // columns and check 5 / 2 - 1 = 1, ShippedCodes.
        for (int step = 0; step < (checksAndFillings.size() + 1) * usersColumns.size(); ++step) {
            CodeTable table;
            make(table, kind);
            if (const CodeLayout users = usersColumns.at(step % usersColumns.size());
                !users.isEmpty())
                fill(table, table.addColumns(users));
            // This is -1 at steps 0 and 1, which go without a check.
            const qsizetype check = step / usersColumns.size() - 1;
            if (check >= 0)
                fill(table, table.setDetails(codeLayout(checksAndFillings.at(check))));
            // Even steps are those without the user's columns, so a mark and such columns are
            // never saved together. Row 1 stays unmarked, which would show a mark that spreads.
            if (step % 2 == 0)
                table.setText(0, table.needColumn(&CodeFacts::mark), "НАЙДЕН");
            QVERIFY(exportTable(table, fileName, {}).ok);

            // Nothing of the earlier table may show after loading. Step 0 tries all 15 kinds as
            // the earlier table and later steps only the first, which makes 30 openings for each
            // saved kind.
            for (const Made &before : madeTables) {
                CodeTable opened;
                make(opened, before);
                readCodeWorkbook(fileName).loadInto(opened);
                const QString steps = QString("step %1 after %2").arg(step).arg(before.name);
                // The source has to come from the file, not from the table it is loaded into.
                QVERIFY2(opened.SourceKind() == kind.kind, qPrintable(steps));
                for (int row = 0; row < table.rows(); ++row) {
                    if (factsOf(opened, row) == factsOf(table, row))
                        continue;
                    QStringList titles;
                    // A question mark goes before a column that has no fact, such as ?Цена, so the
                    // failure shows which title was not recognised.
                    for (const CodeColumn &column : opened.layout())
                        titles << (column.fact ? QString() : u"?"_qs) + column.title;
                    QFAIL(qPrintable(steps + ": " + titles.join('|')));
                }
                if (step > 0)
                    break; // the table before makes no difference
            }
        }
    }

    /// Saved without titles, for the next aggregation.
    void codesStayInTheirPackages()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath("packages.xlsx");
        const QString code = "0104601234567893215!pQ8sAbCdE%1";
        const QString tail = "\x1D"
                             "91Key1";
        Xlsx::Sheet sheet;
        sheet.name = "Описания упаковок";
        // There is no title row: the first row is data already, so both must be loaded.
        sheet.rows = {{code.arg(1), "00046070000000000076", tail, ""},
                      {code.arg(2), "00046070000000000083", tail, ""}};
        QVERIFY(Xlsx::write(fileName, {sheet}));

        CodeTable opened;
        readCodeWorkbook(fileName).loadInto(opened);
        QCOMPARE(opened.SourceKind(), TableSource::Agregat);
        QCOMPARE(opened.rows(), 2);
        // The second row has a package of its own: one carried down from the row above would end
        // in 76.
        const CodeFacts second = factsOf(opened, 1);
        QCOMPARE(second.identifier, code.arg(2));
        QCOMPARE(second.package, "00046070000000000083");
        QCOMPARE(second.checkPart, tail);
    }

    /// What older versions have saved, and lists that people make. Each cell says what it is.
    void otherTables_data()
    {
        // The cells begin at the third column, since otherTables puts an empty number and the code
        // before them. The first cell thus stands under the third title, and titles missing at the
        // end are made empty.
        QTest::addColumn<QStringList>("titles");
        QTest::addColumn<QStringList>("cells");
        QTest::addColumn<QString>("told");
        const QStringList codes = {"№", "КИ (код идентификации)", "Ключ и код проверки"};
        const QString tail = "\x1D"
                             "91Key1";
        // Unlike the tail, this stays the same in both rows, because only 91Key1 is replaced
        // there.
        const QString ofPackage = "\x1D"
                                  "91Pack";
        QTest::newRow("packages") << QStringList{"№", "Вложения", "Упаковки"}
                                  << QStringList{"box", tail, ofPackage}
                                  << "check part, package, package's check part";
        QTest::newRow("only packages have check parts")
            << QStringList{"№", "КИ (код идентификации)", "Групповая упаковка (КИГУ)", "Статус"}
            << QStringList{"box", "status", "", "", "", ofPackage}
            << "status, package, package's check part";
        // Facts are told in the order of the list in otherTables, not of the columns: the owner is
        // in the last column here but is named third.
        QTest::newRow("checked sales")
            << codes +
                   QStringList{"Статус", "", "№ чека", "", "", "Цена", "Операция", "ИНН владельца"}
            << QStringList{tail, "status", "", "receipt", "", "", "price", "", "owner"}
            << "check part, status, owner, price, receipt";
        QTest::newRow("checked act")
            << codes + QStringList{"Статус", "Описание ошибки", "Наименование", "", "", "", "",
                                   "",       "ИНН Владельца"}
            << QStringList{"", "status", "", "act's name", "", "", "", "", "", "owner"}
            << "status, owner, act's name";
        // The cell with the name is filled, yet it must not be told as the act's name.
        QTest::newRow("checked and reported")
            << codes + QStringList{"Статус", "Статус обработки", "Наименование (Pr3)", "", "", "",
                                   "",       "",                 "",                   "ИНН владельца (10)"}
            << QStringList{tail, "status", "", "name", "", "", "", "", "", "", "owner"}
            << "check part, status, owner";
        // Price and status must stay untold here, although their titles occur in the tables above.
        QTest::newRow("a column of somebody's") << codes + QStringList{"Склад", "Цена", "Статус"}
                                                << QStringList{tail, "1", "2", "3"} << "check part";
        // 9300 must be taken neither for a check part nor for a price.
        QTest::newRow("prices beside the codes")
            << QStringList{codes.at(0), codes.at(1), "Цена"} << QStringList{"9300"} << "";
        QTest::newRow("somebody's table") << QStringList{"№", "КИЗ", "Ключ", "Статус", "Цена"}
                                          << QStringList{tail, "1", "2"} << "check part";
    }
    void otherTables()
    {
        QFETCH(QStringList, titles);
        QFETCH(QStringList, cells);
        const QList<std::pair<QString, Fact>> facts = {
            {"check part", &CodeFacts::checkPart},
            {"status", &CodeFacts::status},
            {"owner", &CodeFacts::ownerInn},
            {"price", &CodeFacts::price},
            {"receipt", &CodeFacts::receiptNumber},
            {"act's name", &CodeFacts::actName},
            {"package", &CodeFacts::package},
            {"package's check part", &CodeFacts::packageCheckPart}};
        CodeImport import;
        for (const QString &code : QStringList{"a", "b"}) {
            QStringList row = QStringList{"", code} + cells;
            // Gives each code a check part of its own, 91Keya and 91Keyb.
            row.replaceInStrings("91Key1", "91Key" + code);
            import.rows.push_back(row);
        }
        import.titles = titles;
        import.titles.resize(cells.size() + 2);
        CodeTable table;
        std::move(import).loadInto(table);
        QStringList told;
        for (const auto &[name, fact] : facts) {
            // A Fact points to a member of CodeFacts, so one loop can read them all. Row 1 is the
            // code b.
            if (!(factsOf(table, 1).*fact).isEmpty())
                told << name;
        }
        QTEST(told.join(", "), "told");
    }
};

// The class with Q_OBJECT stands in a .cpp file, so its moc file has to be included after it.
REGISTER_TEST(TestSavedColumns)
#include "test_saved_columns.moc"
