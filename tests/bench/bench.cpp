#include "code_colours.h"
#include "code_files.h"
#include "code_table.h"
#include "text.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QRandomGenerator>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>

// Measures the program with 150 000 codes. Times are ratios to the bare work underneath, taken in
// turns in one run, so that the limits hold on any computer.

namespace
{
constexpr int codeCount = 150000;
constexpr int repetitions = 9;

void writeCodes(const QString &fileName)
{
    QRandomGenerator random(1);
    const auto characters = [&random](int count) {
        static const QByteArray alphabet =
            "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/!%&'*";
        QByteArray text;
        while (text.size() < count)
            text.append(alphabet.at(random.bounded(int(alphabet.size()))));
        return text;
    };
    QFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        qFatal("The code file can't be written");
    for (int i = 0; i < codeCount; ++i) {
        file.write("0104601234567890"
                   "21" +
                   characters(13) +
                   "\x1D"
                   "91" +
                   characters(4) +
                   "\x1D"
                   "92" +
                   characters(44) + "\r\n");
    }
}

double milliseconds(const std::function<void()> &work)
{
    QElapsedTimer timer;
    timer.start();
    work();
    return double(timer.nsecsElapsed()) / 1e6;
}

double median(std::vector<double> values)
{
    std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
    return values[values.size() / 2];
}

/// A line of the table that is printed; false when the limit is broken.
bool report(const char *what, const QString &measured, const QString &limit, bool holds)
{
    std::printf("%-42s %-30s %-10s %s\n", what, qPrintable(measured), qPrintable(limit),
                holds ? "ok" : "TOO MUCH");
    std::fflush(stdout);
    return holds;
}

/// The median of work's times over that of the bare work.
bool compare(const char *what, double limit, const std::function<double()> &work,
             const std::function<double()> &bareWork)
{
    std::vector<double> times;
    std::vector<double> bareTimes;
    for (int i = 0; i < repetitions; ++i) {
        times.push_back(work());
        bareTimes.push_back(bareWork());
    }
    const double time = median(times);
    const double bareTime = median(bareTimes);
    const double ratio = time / bareTime;
    const QString measured = QString("%1 times (%2 / %3 ms)")
                                 .arg(ratio, 0, 'f', 1)
                                 .arg(time, 0, 'f', 1)
                                 .arg(bareTime, 0, 'f', 1);
    return report(what, measured, QString("%1 times").arg(limit), ratio <= limit);
}

void load(CodeTable &table, const QString &fileName)
{
    CodeImport import = readCodeFiles({fileName}, CodeFileKind::Station, "tires");
    table.load(std::move(import.rows), import.titles, TableSource::CZ, import.description,
               import.fileName);
    if (table.codeCount() != codeCount)
        qFatal("%d codes were loaded", table.codeCount());
}

bool loading(const QString &fileName)
{
    const auto loadCodes = [&] {
        CodeTable table;
        return milliseconds([&] { load(table, fileName); });
    };
    const auto readLines = [&] {
        QStringList lines;
        return milliseconds([&] {
            QFile file(fileName);
            if (file.open(QIODevice::ReadOnly))
                lines = fromWindows1251(file.readAll()).split('\n');
        });
    };
    return compare("Loading a file / reading its lines", 4, loadCodes, readLines);
}

bool sorting(const QString &fileName)
{
    // Sorted by another column before, the rows lie scattered in the memory, as they soon do.
    CodeTable table;
    load(table, fileName);
    table.sortBy(CodeTable::CheckPart);
    std::vector<QString> keys;
    for (int row = 0; row < table.rows(); ++row)
        keys.push_back(table.cell(CodeTable::Identifier, row));

    const auto sortTable = [&] {
        table.sortBy(CodeTable::CheckPart);
        return milliseconds([&] { table.sortBy(CodeTable::Identifier); });
    };
    const auto sortKeys = [&] {
        std::vector<QString> sorted = keys;
        return milliseconds([&] { std::sort(sorted.begin(), sorted.end()); });
    };
    return compare("Sorting the table / std::sort of its keys", 3, sortTable, sortKeys);
}

/// Loads the file and shows it, as the program does, and prints the peak memory in megabytes.
int showCodes(const QString &fileName)
{
    CodeTable table;
    StringGrid grid;
    grid.setGrid(&table);
    dressCodeTable(grid);
    grid.resize(1366, 768);
    grid.show();
    load(table, fileName);
    grid.CorrektColumn();
    grid.grab();
    table.sortBy(CodeTable::Identifier);
    grid.grab();

    QFile status("/proc/self/status");
    if (!status.open(QIODevice::ReadOnly))
        return 1;
    for (const QByteArray &line : status.readAll().split('\n')) {
        if (line.startsWith("VmHWM:"))
            std::printf("%.1f", line.simplified().split(' ').at(1).toDouble() / 1024);
    }
    return 0;
}

bool memory(const QString &fileName)
{
    QProcess process;
    process.start(QCoreApplication::applicationFilePath(), {"--show", fileName});
    process.waitForFinished(120000);
    bool isNumber = false;
    const double peak = process.readAllStandardOutput().toDouble(&isNumber);
    constexpr double limit = 250;
    return report("Peak memory: file loaded, shown, sorted", QString("%1 MB").arg(peak, 0, 'f', 0),
                  QString("%1 MB").arg(limit), isNumber && peak <= limit);
}
} // namespace

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() == 3 && arguments.at(1) == "--show")
        return showCodes(arguments.at(2));

    const QTemporaryDir folder;
    const QString fileName = folder.filePath("codes.csv");
    writeCodes(fileName);
    std::printf("%-42s %-30s %s\n", "150 000 codes", "measured", "limit");
    // Not joined by &&: a broken limit must not hide the others.
    const int broken = !loading(fileName) + !sorting(fileName) + !memory(fileName);
    return broken == 0 ? 0 : 1;
}
