/*
 * The print journal's path and the password live in one section of an ini file. Values are read
 * directly through IniFile, but every change goes through write(), which edits a copy beside the
 * file and renames it into place.
 */
#include "machine_settings.h"

#include "password_hash.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QTemporaryFile>

#include <cstdio>

namespace
{
const QString journalSection = "PrintJournal";
// The names that these values have always had.
const QString passwordKey = "ID_v";
const QString pathKey = "ID_Path";

constexpr auto readableByAll =
    QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup | QFile::ReadOther;
constexpr auto openToAll = readableByAll | QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther;

bool makeFolder(const QString &folder)
{
    return QFileInfo(folder).isDir() ||
           (QDir().mkpath(folder) && QFile::setPermissions(folder, openToAll));
}
} // namespace

MachineSettings::MachineSettings(const QString &fileName)
    : IniFile(fileName)
{
}

bool MachineSettings::mayWrite() const
{
    // The file is replaced when it is written, so its folder counts, or where that would be made.
    QFileInfo folder(QFileInfo(fileName()).absolutePath());
    // Climbs to the nearest folder that exists: without "/etc/a", the file "/etc/a/b.ini" needs a
    // writable "/etc".
    while (!folder.exists() && !folder.isRoot())
        folder.setFile(folder.absolutePath());
    return folder.isDir() && folder.isWritable();
}

bool MachineSettings::hasPassword() const
{
    return !ReadString(journalSection, passwordKey).isEmpty();
}

bool MachineSettings::isPassword(const QString &entered)
{
    const QString stored = ReadString(journalSection, passwordKey);
    // Without a stored password nothing fits, not even an empty entry.
    if (stored.isEmpty())
        return false;
    if (isPasswordHash(stored))
        return fitsPasswordHash(entered, stored);
    if (entered != stored)
        return false;
    // The entry was right whether or not the hash can be stored, so the result of write() doesn't
    // count here.
    if (const QString hash = passwordHash(entered); !hash.isEmpty())
        write({{passwordKey, hash}});
    return true;
}

QString MachineSettings::PrintJournalPath() const
{
    return ReadString(journalSection, pathKey);
}

bool MachineSettings::setPrintJournalPath(const QString &path)
{
    return write({{pathKey, path}});
}

bool MachineSettings::setPasswordAndPath(const QString &password, const QString &path)
{
    const QString hash = passwordHash(password);
    // An empty value would read as "no password" in hasPassword(), so nothing is written, the path
    // included.
    if (hash.isEmpty())
        return tellWriteFailure(fileName());
    return write({{passwordKey, hash}, {pathKey, path}});
}

/// All values appear at once, and no reader ever finds the file closed to him.
bool MachineSettings::write(const QList<std::pair<QString, QString>> &values)
{
    if (!makeFolder(QFileInfo(fileName()).absolutePath()))
        return tellWriteFailure(fileName());

    // It stands in the same folder because rename() can't cross file systems. Until the rename,
    // each early return removes it by its destructor.
    QTemporaryFile copy(fileName() + ".XXXXXX");
    if (!copy.open())
        return tellWriteFailure(fileName());
    // The whole content is taken over first, so that other keys and sections survive.
    if (QFile present(fileName()); present.exists()) {
        if (!present.open(QIODevice::ReadOnly))
            return tellWriteFailure(fileName());
        copy.write(present.readAll());
    }
    copy.close();
    if (copy.error() != QFile::NoError)
        return tellWriteFailure(fileName());

    IniFile changed(copy.fileName());
    for (const auto &[key, value] : values) {
        if (!changed.WriteString(journalSection, key, value))
            return false;
    }
    const QByteArray from = QFile::encodeName(copy.fileName());
    const QByteArray to = QFile::encodeName(fileName());
    // The temporary file is made for its owner alone. Opening it to readers has to come before the
    // rename, or they would be shut out for a moment.
    return (QFile::setPermissions(copy.fileName(), readableByAll) &&
            std::rename(from.constData(), to.constData()) == 0) ||
           tellWriteFailure(fileName());
}
