/*
 * Takes a file's inode, size and modification time as its marks and compares two such sets,
 * relying only on one that was taken well after the last write.
 */
#include "file_version.h"

#include <QDateTime>
#include <QFile>

#include <cerrno>
#include <cstdlib>

#include <sys/stat.h>

FileVersion::FileVersion(const QString &fileName)
{
    struct stat file = {};
    if (::stat(QFile::encodeName(fileName).constData(), &file) != 0) {
        // Only ENOENT is a settled absence. After any other error isStill() is false against this
        // version, so the file is read again.
        m_isMissing = m_isSettled = errno == ENOENT;
        return;
    }
    m_marks = {qint64(file.st_ino), qint64(file.st_size), qint64(file.st_mtim.tv_sec),
               qint64(file.st_mtim.tv_nsec)};
    // What was written just now could change once more without getting another time stamp.
    constexpr qint64 clockTicks = 50;
    const qint64 written = qint64(file.st_mtim.tv_sec) * 1000 + file.st_mtim.tv_nsec / 1'000'000;
    m_isSettled = std::abs(QDateTime::currentMSecsSinceEpoch() - written) >= clockTicks;
}

bool FileVersion::isStill(const FileVersion &read) const
{
    return read.m_isSettled && m_isMissing == read.m_isMissing && m_marks == read.m_marks;
}
