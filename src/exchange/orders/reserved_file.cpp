/*
 * Claims disk space for a file before its content exists, then fills it and moves it to its final
 * name. reserve() has to succeed before finish(), because it opens the descriptor that the writing
 * and the lock depend on. A failed system call leaves its reason in errno, and fail() turns that
 * into the text for the user.
 */
#include "reserved_file.h"

#include "whole_file.h"

#include <QFile>
#include <QFileInfo>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdio>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace
{
template <typename Call>
auto untilDone(Call call)
{
    auto result = call();
    while (result < 0 && errno == EINTR)
        result = call();
    return result;
}

bool writeZeros(int file, qint64 size)
{
    const std::array<char, 65536> zeros{};
    // pwrite() may take less than it was given, so the position moves by what was really written.
    // A size of 100000 needs at least two rounds, 65536 bytes and then 34464.
    for (qint64 at = 0; at < size;) {
        const size_t part = size_t(std::min<qint64>(size - at, zeros.size()));
        const ssize_t written = untilDone([&] { return ::pwrite(file, zeros.data(), part, at); });
        if (written <= 0)
            return false;
        at += written;
    }
    return ::fsync(file) == 0;
}

/// The file stays empty all the same: its size tells whether something has been written.
bool takeRoom(int file, qint64 size)
{
    if (untilDone([&] { return ::fallocate(file, FALLOC_FL_KEEP_SIZE, 0, size); }) == 0)
        return true;
    // Any other error, a full disk for example, is a real refusal; only a missing fallocate()
    // leads on to the zeros.
    if (errno != EOPNOTSUPP && errno != ENOSYS)
        return false;
    // Such a disk can't set room aside. Having had it a moment ago is the next best thing.
    return writeZeros(file, size) && ::ftruncate(file, 0) == 0;
}

// A new or renamed entry is kept in the folder, so syncing the file alone would not make its name
// last.
bool syncFolderOf(const QString &fileName)
{
    const QByteArray folder = QFile::encodeName(QFileInfo(fileName).absolutePath());
    const int descriptor = ::open(folder.constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return false;
    // Some network folders can't be synced, and answer EINVAL.
    const bool synced = ::fsync(descriptor) == 0 || errno == EINVAL;
    ::close(descriptor);
    return synced;
}

// The flag makes the kernel refuse an existing target within the rename itself; the check by hand
// below is for file systems and kernels that don't know the flag.
bool renameToNew(const char *from, const char *to)
{
    if (::renameat2(AT_FDCWD, from, AT_FDCWD, to, RENAME_NOREPLACE) == 0)
        return true;
    if (errno != EINVAL && errno != ENOSYS)
        return false;
    if (::access(to, F_OK) == 0) {
        // access() has succeeded and left no error of its own, while fail() takes its reason from
        // errno.
        errno = EEXIST;
        return false;
    }
    return ::rename(from, to) == 0;
}
} // namespace

ReservedFile::~ReservedFile()
{
    if (m_file < 0)
        return;
    // Removed before the descriptor is closed, so the lock lasts until the name is gone.
    if (!m_finished)
        QFile::remove(m_fileName);
    ::close(m_file);
}

bool ReservedFile::reserve(const QString &fileName, qint64 size)
{
    const QByteArray name = QFile::encodeName(fileName);
    m_file = untilDone(
        [&] { return ::open(name.constData(), O_CREAT | O_EXCL | O_RDWR | O_CLOEXEC, 0666); });
    if (m_file < 0)
        return fail(fileName);
    // Set only after the open has succeeded: when O_EXCL meets an existing file, m_file stays
    // negative and the destructor doesn't touch that file.
    m_fileName = fileName;
    ::flock(m_file, LOCK_EX | LOCK_NB);
    return (takeRoom(m_file, size) && syncFolderOf(fileName)) || fail(fileName);
}

bool ReservedFile::finish(const QString &fileName, const QByteArray &content)
{
    // The content is synced before the rename, so the final name never stands for half a file.
    // Finishing anew under the same name skips the rename, which would be refused because of the
    // file itself.
    if (!write(content) ||
        (fileName != m_fileName && !renameToNew(QFile::encodeName(m_fileName).constData(),
                                                QFile::encodeName(fileName).constData())))
        return fail(fileName);
    m_fileName = fileName;
    m_finished = true;
    // The file is complete; what could still be lost by a power cut is its name.
    return syncFolderOf(fileName) || fail(fileName);
}

void ReservedFile::remove()
{
    m_finished = true;
    QFile::remove(m_fileName);
}

bool ReservedFile::write(const QByteArray &content) const
{
    for (qint64 at = 0; at < content.size();) {
        const ssize_t written = untilDone([&] {
            return ::pwrite(m_file, content.constData() + at, size_t(content.size() - at), at);
        });
        if (written <= 0)
            return false;
        at += written;
    }
    // Also gives back what was reserved too much.
    return ::ftruncate(m_file, content.size()) == 0 && ::fsync(m_file) == 0;
}

bool ReservedFile::fail(const QString &fileName)
{
    m_error = QFileInfo(fileName).absolutePath() + ": " + whyNotWritten(errno);
    return false;
}

bool ReservedFile::isHeld(const QString &fileName)
{
    const int file =
        ::open(QFile::encodeName(fileName).constData(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    if (file < 0)
        return false;
    // A lock gained here ends with the close below. flock() locks belong to the opening and not to
    // the process, so a file reserved by this very program counts as held too.
    const bool held = ::flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    ::close(file);
    return held;
}
