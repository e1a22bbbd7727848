#include "damaged_bytes.h"
#include "readers.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>

#include <sys/time.h>

#include <cstdio>

// "damage 8" gives all readers damaged inputs for 8 seconds together; "damage 600 templates" takes
// one of them; "damage templates FILE" repeats what went wrong.
// A reader must neither crash, nor take more seconds or memory than any honest file needs. What it
// makes of the rest is up to the tests of its room.

namespace
{
/// Seconds of work for one input. A PDF's drawing may take 60 without the sanitizers.
constexpr int longest = 120;

/// The program ends with "Profiling timer expired" when the reader does not come to its end.
void readInTime(const Reader &reader, const QByteArray &bytes)
{
    const itimerval limit = {{0, 0}, {longest, 0}};
    setitimer(ITIMER_PROF, &limit, nullptr);
    reader.read(bytes);
    const itimerval none = {};
    setitimer(ITIMER_PROF, &none, nullptr);
}

int repeat(const Reader &reader, const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return 2;
    readInTime(reader, file.readAll());
    return 0;
}

/// The input is on the disk before it is read: nobody can write it down after a crash.
void damageFor(const Reader &reader, double seconds, const QString &keptName)
{
    std::printf("%-24s the last input is %s\n", qPrintable(reader.name), qPrintable(keptName));
    std::fflush(stdout);
    for (const QByteArray &sample : reader.samples)
        readInTime(reader, sample);
    std::mt19937 random(std::random_device{}());
    QElapsedTimer time;
    time.start();
    int count = 0;
    for (; double(time.elapsed()) < seconds * 1000; ++count) {
        const qsizetype chosen = qsizetype(random() % quint64(reader.samples.size()));
        const QByteArray bytes = damaged(reader.samples.at(chosen), random);
        QFile kept(keptName);
        if (!kept.open(QIODevice::WriteOnly) || kept.write(bytes) != bytes.size())
            qFatal("The input can't be kept");
        kept.close();
        readInTime(reader, bytes);
    }
    QFile::remove(keptName);
    std::printf("%24s %d inputs\n", "", count);
}
} // namespace

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    Q_INIT_RESOURCE(layouts);
    const QStringList arguments = application.arguments().sliced(1);
    const QTemporaryDir folder;
    std::vector<Reader> readers = allReaders(folder.path());

    if (arguments.size() == 2 && arguments.first().toDouble() == 0) {
        for (const Reader &reader : readers) {
            if (arguments.first() == reader.name)
                return repeat(reader, arguments.last());
        }
        return 2;
    }
    if (arguments.size() == 2) {
        std::erase_if(readers,
                      [&](const Reader &reader) { return arguments.last() != reader.name; });
    }
    const double seconds = arguments.value(0, "8").toDouble() / double(readers.size());
    for (const Reader &reader : readers)
        damageFor(reader, seconds, QDir::tempPath() + "/damaged " + reader.name);
    return 0;
}
