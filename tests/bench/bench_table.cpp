/*
 * Measures the code table at work: sorting, finding repeats, searching, scrolling and its memory.
 * The first four are set against the plainest way to do the same with the standard library or Qt.
 * growth() compares the table with itself on a smaller file, to notice work that grows too fast.
 * For memory the program starts itself again, and showCodes() goes through loading, showing and
 * sorting there and prints the peak.
 */
#include "bench_table.h"

#include "code_checks.h"
#include "code_colours.h"
#include "code_files.h"
#include "code_grid.h"
#include "code_table.h"
#include "measure.h"

#include <QCoreApplication>
#include <QHeaderView>
#include <QProcess>
#include <QScrollBar>
#include <QSet>

#include <algorithm>
#include <cstdio>

namespace
{
constexpr int checkPart = 2; // the column

void load(CodeTable &table, const QString &fileName)
{
    CodeImport import = readCodeFiles({fileName}, CodeFileKind::Station, CodeForms::Usual);
    table.load(std::move(import.rows), import.layout(), TableSource::CZ, import.description,
               import.fileName);
}

// Copies the texts in the table's present order, so what the caller sorted by before decides the
// order of the keys.
std::vector<QString> identifiers(const CodeTable &table)
{
    std::vector<QString> texts;
    for (int row = 0; row < table.rows(); ++row)
        texts.push_back(table.text(row, CodeTable::Identifier));
    return texts;
}

bool sorting(const QString &fileName)
{
    // Sorted by another column before, the rows lie scattered in the memory, as they soon do.
    CodeTable table;
    load(table, fileName);
    table.sortBy(checkPart);
    const std::vector<QString> keys = identifiers(table);
    // The table is put back into the other order before each try, outside the clock. Otherwise
    // every try after the first would sort rows already in order.
    const auto sortTable = [&] {
        table.sortBy(checkPart);
        return milliseconds([&] { table.sortBy(CodeTable::Identifier); });
    };
    const auto sortKeys = [&] {
        // A fresh copy each time, for the same reason, and also made before the clock starts.
        std::vector<QString> sorted = keys;
        return milliseconds([&] { std::sort(sorted.begin(), sorted.end()); });
    };
    return compare("Sorting the table / std::sort of its keys", 3, sortTable, sortKeys);
}

bool repeats(const QString &fileName)
{
    CodeTable table;
    load(table, fileName);
    const std::vector<QString> keys = identifiers(table);
    const auto find = [&] {
        return milliseconds([&] {
            // The file is expected to hold no code twice, so any repeat found is an error and the
            // search can't end early.
            if (!repeatedRows(table, CodeTable::Identifier).empty())
                qFatal("There are no repeats");
        });
    };
    const auto collect = [&] {
        return milliseconds([&] {
            // Hashing and inserting each key once is about the least that finding repeats needs.
            QSet<QString> known;
            for (const QString &key : keys)
                known.insert(key);
        });
    };
    return compare("Finding repeats / filling a QSet", 4, find, collect);
}

bool searching(const QString &fileName)
{
    CodeTable table;
    load(table, fileName);
    // A text that occurs nowhere makes both sides go through all rows.
    const QString wanted = "no such text";
    const auto search = [&] {
        return milliseconds([&] {
            if (findRow(table, wanted, 0) >= 0)
                qFatal("Found what is not there");
        });
    };
    const auto lookThrough = [&] {
        return milliseconds([&] {
            int found = 0;
            for (int row = 0; row < table.rows(); ++row) {
                const QStringList &cells = table.row(row);
                // Adding instead of || has both cells searched in every row.
                found += cells.at(1).contains(wanted) + cells.at(2).contains(wanted);
            }
            if (found > 0)
                qFatal("Found what is not there");
        });
    };
    return compare("Searching the table / looking through it", 4, search, lookThrough);
}

bool scrolling(const QString &fileName)
{
    CodeTable table;
    load(table, fileName);
    // The statuses come in turn, so rows next to each other differ and the colouring has work all
    // over the window.
    table.setDetails(codeLayout(TableContent::Statuses).first(5));
    table.editRows([](std::vector<QStringList> &rows) {
        const QStringList statuses = {"ЭМИТИРОВАН", "НАНЕСЕН", "В ОБОРОТЕ", "ВЫБЫЛ", "НЕ НАЙДЕН"};
        for (std::size_t i = 0; i < rows.size(); ++i)
            rows[i] += {statuses.at(i % 5), QString()};
    });
    CodeGrid coloured;
    coloured.setTable(table);
    dressCodeTable(coloured, table);
    // Model, font and row height are the same in both views, so what differs is the work of
    // CodeGrid and its colours. The table is declared before the views and so outlives them.
    QTableView plain;
    plain.setModel(&table);
    plain.setFont(coloured.font());
    plain.verticalHeader()->hide();
    plain.verticalHeader()->setDefaultSectionSize(coloured.verticalHeader()->defaultSectionSize());

    const auto scroll = [](QTableView &view) {
        view.resize(1366, 768);
        view.show();
        // The first picture is drawn outside the clock, so setting up the view doesn't count.
        view.grab();
        return milliseconds([&view] {
            constexpr int pages = 50;
            for (int page = 0; page < pages; ++page) {
                // The division comes first and drops the remainder: a maximum of 29 980 gives
                // steps of 599 and a last position of 49 * 599 = 29 351. Page 0 brings the view
                // back to the top for the next try.
                view.verticalScrollBar()->setValue(view.verticalScrollBar()->maximum() / pages *
                                                   page);
                view.grab();
            }
        });
    };
    return compare(
        "Scrolling coloured rows / Qt's own table", 4, [&] { return scroll(coloured); },
        [&] { return scroll(plain); });
}

/// Eight times as many codes take ten times as long where time grows with n log n, and up to twice
/// that once they no longer fit into the processor's own memory. With its square it would be 64.
bool growth(const QString &what, const QString &fileName, const QString &smallFile,
            const std::function<void(CodeTable &)> &work)
{
    // Each try loads a new table outside the clock, so the work always meets the rows in the order
    // of the file.
    const auto time = [&](const QString &name) {
        CodeTable table;
        load(table, name);
        return milliseconds([&] { work(table); });
    };
    // For 30 000 codes against 3750, 8 * 14.9 / 11.9 is about 10. Doubled that makes 20, and 24
    // leaves a little room.
    return compare(
        what, 24, [&] { return time(fileName); }, [&] { return time(smallFile); });
}

bool memory(const QString &fileName)
{
    // Earlier benchmarks have already raised this process's own peak, so a new one is measured.
    return holds("Peak memory: file loaded, shown, sorted", "250 MB", [&]() -> Measured {
        QProcess process;
        process.start(QCoreApplication::applicationFilePath(), {"--show", fileName});
        process.waitForFinished(120000);
        bool isNumber = false;
        const QString peak = QString::fromLatin1(process.readAllStandardOutput());
        // Empty output converts to 0, which would be within the limit; isNumber keeps a child that
        // printed nothing from passing.
        const bool isLean = peak.toDouble(&isNumber) <= 250;
        return {peak + " MB", isNumber && isLean};
    });
}
} // namespace

int benchTable(const QString &stationFile, const QString &smallFile)
{
    // Not joined by &&: a broken limit must not hide the others.
    return !sorting(stationFile) + !repeats(stationFile) + !searching(stationFile) +
           !scrolling(stationFile) +
           !growth("Sorting all codes / an eighth of them", stationFile, smallFile,
                   [](CodeTable &table) { table.sortBy(CodeTable::Identifier); }) +
           !growth("Finding repeats in all / in an eighth", stationFile, smallFile,
                   [](CodeTable &table) { repeatedRows(table, CodeTable::Identifier); }) +
           !memory(stationFile);
}

// The grid is connected and dressed while the table is still empty, so loading reaches it as a
// change of its model. Grabbing the grid forces it to be drawn without waiting for the screen,
// before and after the sort, so that the memory for drawing is part of the peak.
int showCodes(const QString &stationFile)
{
    CodeTable table;
    CodeGrid grid;
    grid.setTable(table);
    dressCodeTable(grid, table);
    grid.resize(1366, 768);
    grid.show();
    load(table, stationFile);
    QCoreApplication::processEvents(); // fits the columns
    grid.grab();
    table.sortBy(CodeTable::Identifier);
    grid.grab();

    // No unit and no line end: memory() converts the whole output to a number.
    std::printf("%.0f", peakMegabytes());
    return 0;
}
