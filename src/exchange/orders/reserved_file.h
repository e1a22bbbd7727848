#pragma once

#include <QByteArray>
#include <QString>

/// A new file for which the disk has already given the room.
///
/// Codes are paid for when the station hands them out, so whether they can be saved has to be known
/// before they are asked for. The file stands under a name of its own until it is complete and
/// synced; a program that dies leaves nothing that looks like a finished one. While the object
/// lives the file is locked, which tells another start of the program that it is being worked on.
class ReservedFile
{
public:
    ReservedFile() = default;
    ~ReservedFile(); ///< removes the file unless it has been finished
    ReservedFile(const ReservedFile &) = delete;
    ReservedFile &operator=(const ReservedFile &) = delete;

    /// Makes the file, which must not exist yet.
    bool reserve(const QString &fileName, qint64 size);
    /// Writes the whole content, gives it the final name and syncs both file and folder. An
    /// existing file is never replaced. After a failure another name may be tried; a finished file
    /// may be finished anew.
    bool finish(const QString &fileName, const QByteArray &content);
    void remove();
    /// From now on the file stays, whatever it holds, unless it is removed.
    void leave() { m_finished = true; }

    /// Why the last call failed, for the user.
    const QString &error() const { return m_error; }

    /// Whether some program has the file reserved at this moment.
    static bool isHeld(const QString &fileName);

private:
    bool write(const QByteArray &content) const;
    bool fail(const QString &fileName);

    QString m_fileName;
    QString m_error;
    int m_file = -1;
    bool m_finished = false;
};
