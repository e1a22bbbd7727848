/*
 * Reads and writes files so that a failure at any step reaches the caller. New contents go through
 * QSaveFile and replace the old file at the commit, after a sync; notes are appended in place.
 */
#include "whole_file.h"

#include <QFile>
#include <QSaveFile>

#include <cerrno>

#include <unistd.h>

std::optional<QByteArray> readWholeFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray bytes = file.readAll();
    // readAll() returns what it got before an error, so the bytes alone don't tell.
    if (file.error() != QFileDevice::NoError)
        return {};
    return bytes;
}

bool writeWholeFile(const QString &fileName, const QByteArray &bytes,
                    const std::optional<FileRights> &rights)
{
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        return false;
    if (rights)
        rights->giveTo(file.handle());
    return file.write(bytes) == bytes.size() && commitWhole(file);
}

bool appendNote(const QString &fileName, const QByteArray &note)
{
    // Asked before open(), which creates a missing file. An existing one keeps its rights.
    const bool isNew = !QFile::exists(fileName);
    const FileRights rights = FileRights::of(fileName);
    QFile file(fileName);
    // Unbuffered, so that a full disk shows in write() itself.
    if (!file.open(QFile::Append | QFile::Unbuffered))
        return false;
    if (isNew)
        rights.giveTo(file.handle());
    return file.write(note) == note.size() && isOnDisk(file);
}

bool isOnDisk(QFileDevice &file)
{
    // Some file systems can't sync at all.
    return file.flush() && (::fsync(file.handle()) == 0 || errno == EINVAL);
}

bool commitWhole(QSaveFile &file)
{
    const bool isWhole = isOnDisk(file);
    if (!isWhole)
        file.cancelWriting();
    // After cancelWriting(), commit() discards the temporary file and returns false, which leaves
    // the old file in place.
    return file.commit() && isWhole;
}

QString whyNotWritten(int error)
{
    switch (error) {
    case ENOSPC:
    case EDQUOT:
    case EFBIG:
        return "не хватает места на диске";
    case EACCES:
    case EPERM:
    case EROFS:
        return "нет прав на запись";
    case ENOENT:
    case ENOTDIR:
        return "папка недоступна";
    case ENAMETOOLONG:
        return "слишком длинное название";
    default:
        return "диск не принимает файл";
    }
}
