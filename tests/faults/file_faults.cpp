#include "file_faults.h"

#include <QFile>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdarg>
#include <cstdio>

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
std::atomic<FileFaults::Kind> wanted = FileFaults::Kind::None;
std::atomic_int fatalOperation = 0;
std::atomic_int operations = 0;

template <typename Function>
Function *original(const char *name)
{
    return reinterpret_cast<Function *>(dlsym(RTLD_NEXT, name));
}

/// Whether the operation that begins now is to fail. It does not return when the process is to die.
bool fails()
{
    const int operation = ++operations;
    if (wanted == FileFaults::Kind::Killed && operation == fatalOperation)
        ::kill(::getpid(), SIGKILL);
    if (wanted != FileFaults::Kind::DiskFull || operation < fatalOperation)
        return false;
    errno = ENOSPC;
    return true;
}

bool isFile(int file)
{
    struct stat status = {};
    return ::fstat(file, &status) == 0 && S_ISREG(status.st_mode);
}

/// Half of the bytes reach the disk before the process dies.
bool diesWriting()
{
    return wanted == FileFaults::Kind::Killed && operations + 1 == fatalOperation;
}

int opened(const char *function, int folder, const char *name, int flags, mode_t mode)
{
    static const auto open = original<int(int, const char *, int, ...)>(function);
    const bool makesFile = (flags & O_CREAT) != 0 || (flags & O_TMPFILE) == O_TMPFILE;
    return makesFile && fails() ? -1 : open(folder, name, flags, mode);
}

mode_t modeOf(int flags, va_list arguments)
{
    const bool hasMode = (flags & O_CREAT) != 0 || (flags & O_TMPFILE) == O_TMPFILE;
    return hasMode ? mode_t(va_arg(arguments, int)) : 0;
}

void put(const QString &fileName, const QByteArray &bytes)
{
    QFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size())
        qFatal("The test's own file can't be written");
}

QByteArray contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

/// Saves over the old file in a process that is to be killed at this operation. The signal that
/// ended it: SIGALRM if it stood still each time, 0 if it ended by itself.
int signalThatEnds(const std::function<bool()> &save, int operation, const QString &fileName,
                   const QByteArray &before)
{
    int status = 0;
    int tries = 0;
    // A lock that another thread holds during the fork, be it the sanitizer's own, stays locked in
    // the child, which may then wait for ever. So it gets far more time than it needs, and is tried
    // again if it stood still.
    do {
        put(fileName, before);
        const pid_t child = ::fork();
        if (child == 0) {
            ::alarm(10);
            FileFaults::begin(FileFaults::Kind::Killed, operation);
            save();
            ::_exit(0);
        }
        ::waitpid(child, &status, 0);
    } while (WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM && ++tries < 5);
    return WIFSIGNALED(status) ? WTERMSIG(status) : 0;
}
} // namespace

// The functions of the C library.
extern "C" {
ssize_t write(int file, const void *bytes, size_t size)
{
    static const auto real = original<ssize_t(int, const void *, size_t)>("write");
    if (!isFile(file))
        return real(file, bytes, size);
    if (diesWriting())
        real(file, bytes, size / 2);
    return fails() ? -1 : real(file, bytes, size);
}

ssize_t pwrite(int file, const void *bytes, size_t size, off_t at)
{
    static const auto real = original<ssize_t(int, const void *, size_t, off_t)>("pwrite");
    if (diesWriting())
        real(file, bytes, size / 2, at);
    return fails() ? -1 : real(file, bytes, size, at);
}

int fsync(int file)
{
    static const auto real = original<int(int)>("fsync");
    return isFile(file) && fails() ? -1 : real(file);
}

int fdatasync(int file)
{
    static const auto real = original<int(int)>("fdatasync");
    return isFile(file) && fails() ? -1 : real(file);
}

int ftruncate(int file, off_t size)
{
    static const auto real = original<int(int, off_t)>("ftruncate");
    return fails() ? -1 : real(file, size);
}

int fallocate(int file, int mode, off_t from, off_t size)
{
    static const auto real = original<int(int, int, off_t, off_t)>("fallocate");
    return fails() ? -1 : real(file, mode, from, size);
}

int rename(const char *from, const char *to)
{
    static const auto real = original<int(const char *, const char *)>("rename");
    return fails() ? -1 : real(from, to);
}

int renameat2(int fromFolder, const char *from, int toFolder, const char *to, unsigned flags)
{
    static const auto real =
        original<int(int, const char *, int, const char *, unsigned)>("renameat2");
    return fails() ? -1 : real(fromFolder, from, toFolder, to, flags);
}

int link(const char *from, const char *to)
{
    static const auto real = original<int(const char *, const char *)>("link");
    return fails() ? -1 : real(from, to);
}

int linkat(int fromFolder, const char *from, int toFolder, const char *to, int flags)
{
    static const auto real = original<int(int, const char *, int, const char *, int)>("linkat");
    return fails() ? -1 : real(fromFolder, from, toFolder, to, flags);
}

int open(const char *name, int flags, ...)
{
    va_list arguments;
    va_start(arguments, flags);
    const mode_t mode = modeOf(flags, arguments);
    va_end(arguments);
    return opened("openat", AT_FDCWD, name, flags, mode);
}

int open64(const char *name, int flags, ...)
{
    va_list arguments;
    va_start(arguments, flags);
    const mode_t mode = modeOf(flags, arguments);
    va_end(arguments);
    return opened("openat64", AT_FDCWD, name, flags, mode);
}
}

void FileFaults::begin(Kind kind, int operation)
{
    operations = 0;
    fatalOperation = operation;
    wanted = kind;
}

int FileFaults::end()
{
    wanted = Kind::None;
    return operations;
}

QString FileFaults::whatGetsLost(const QString &fileName, const std::function<bool()> &save,
                                 const QByteArray &before)
{
    put(fileName, before);
    begin(Kind::None, 0);
    const bool isSaved = save();
    const int all = end();
    // Documents name the moment at which they were made, so only their length is the same.
    const qsizetype newSize = contentOf(fileName).size();
    if (!isSaved || contentOf(fileName) == before || all == 0)
        return "Nothing is saved even without a fault";

    for (int operation = 1; operation <= all; ++operation) {
        const QString place = " at operation " + QString::number(operation);
        put(fileName, before);
        begin(Kind::DiskFull, operation);
        const bool toldSuccess = save();
        end();
        QByteArray after = contentOf(fileName);
        if (toldSuccess && (after == before || after.size() != newSize))
            return "A full disk" + place + " is no failure";
        if (!toldSuccess && after != before)
            return "A full disk" + place + " spoils the file";

        const int endedBy = signalThatEnds(save, operation, fileName, before);
        if (endedBy == SIGALRM)
            return "A process that is to be killed" + place + " always stands still before it";
        after = contentOf(fileName);
        if (endedBy != SIGKILL || (after != before && after.size() != newSize))
            return "A process killed" + place + " spoils the file";
        if (!save())
            return "A process killed" + place + " leaves no way to save again";
    }
    return {};
}
