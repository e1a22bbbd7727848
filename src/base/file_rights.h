#pragma once

#include <QString>

#include <sys/types.h>

/// Who may read and write a file. A program folder may be shared by several accounts, and every
/// write makes the file anew.
struct FileRights {
    mode_t mode = 0600;
    gid_t group = gid_t(-1); ///< -1: that of whoever makes the file

    /// Those of the file. One that is yet to be made is for those who may put files into its
    /// folder.
    static FileRights of(const QString &fileName);

    /// For a file that only those may read who may write this one.
    FileRights forReaders() const;

    void giveTo(int file) const;
};
