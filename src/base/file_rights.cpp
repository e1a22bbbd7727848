#include "file_rights.h"

#include <QFile>
#include <QFileInfo>

#include <sys/stat.h>
#include <unistd.h>

namespace
{
constexpr mode_t ownersRights = 0600;
constexpr mode_t writableByOthers = S_IWGRP | S_IWOTH;
} // namespace

FileRights FileRights::of(const QString &fileName)
{
    struct stat found = {};
    if (::stat(QFile::encodeName(fileName).constData(), &found) == 0)
        return {found.st_mode & 0777, found.st_gid};
    const QString folder = QFileInfo(fileName).absolutePath();
    // In a folder such as /tmp everybody keeps his own files.
    if (::stat(QFile::encodeName(folder).constData(), &found) != 0 || found.st_mode & S_ISVTX)
        return {};
    const mode_t writers = found.st_mode & writableByOthers;
    return {ownersRights | writers | writers << 1, found.st_gid};
}

FileRights FileRights::forReaders() const
{
    return {ownersRights | (mode & writableByOthers) << 1, group};
}

void FileRights::giveTo(int file) const
{
    // Without the group, its rights would be those of another one.
    const bool hasGroup = group == gid_t(-1) || ::fchown(file, uid_t(-1), group) == 0;
    ::fchmod(file, hasGroup ? mode : mode & ~mode_t(S_IRWXG));
}
