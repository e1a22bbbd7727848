#include "locked_folder.h"

#include <QFile>
#include <QFileInfo>

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

LockedFolder::LockedFolder(const QString &fileName)
{
    // A link is followed: what counts is the folder in which the file is replaced.
    const QFileInfo file(fileName);
    const QString target = file.isSymLink() ? file.symLinkTarget() : file.absoluteFilePath();
    const QByteArray folder = QFile::encodeName(QFileInfo(target).absolutePath());
    m_folder = ::open(folder.constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Some network folders can't be locked; they are written to all the same.
    while (m_folder >= 0 && ::flock(m_folder, LOCK_EX) != 0 && errno == EINTR) {
    }
}

LockedFolder::~LockedFolder()
{
    if (m_folder >= 0)
        ::close(m_folder);
}

void LockedFolder::sync() const
{
    if (m_folder >= 0)
        ::fsync(m_folder);
}
