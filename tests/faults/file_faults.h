#pragma once

#include <QByteArray>
#include <QString>

#include <functional>

/// Lets the file operations of this process go wrong, one after the other: a program that links
/// this has its own open(), write(), rename() and so on, which Qt and the room under test call too.
namespace FileFaults
{
enum class Kind {
    None,     ///< only counts
    DiskFull, ///< the n-th operation and all later ones find no room
    Killed,   ///< the process dies in the middle of the n-th operation
};

void begin(Kind kind, int operation);
/// The number of operations since begin().
int end();

/// Saves over a file with other content, once for each operation that can go wrong. What is wrong
/// about the way it is saved, or "": the file has to be the old one or the new one, and success
/// must be told of the new one alone. save() tells whether it did.
QString whatGetsLost(const QString &fileName, const std::function<bool()> &save,
                     const QByteArray &before = "before");
} // namespace FileFaults
