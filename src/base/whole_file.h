#pragma once

#include "file_rights.h"

#include <QByteArray>

#include <optional>

class QFileDevice;
class QSaveFile;

/// All bytes of a file, or nothing when it can't be read to its end.
std::optional<QByteArray> readWholeFile(const QString &fileName);

/// Puts the bytes in place of what the file had. When that fails, the file is as it was. Rights are
/// given to files that other accounts write to as well.
bool writeWholeFile(const QString &fileName, const QByteArray &bytes,
                    const std::optional<FileRights> &rights = {});

/// Adds a note to a file that other programs and accounts write to as well. When that fails, errno
/// tells why.
bool appendNote(const QString &fileName, const QByteArray &note);

/// Whether all that was written is on the disk by now. A network drive tells only then that it has
/// no room.
bool isOnDisk(QFileDevice &file);

/// The end of every file that is written in pieces: puts it in its place, once all of it is on the
/// disk. QSaveFile::commit() alone also reports success when the last bytes found no room there.
bool commitWhole(QSaveFile &file);

/// What the system's number of an error means to the user: "нет прав на запись".
QString whyNotWritten(int error);
