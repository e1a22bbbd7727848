#pragma once

#include <QString>

/// The folder of a file, held against other copies of the program that write to the same file, so
/// that none overwrites what the other one has just written. An IniFile locks by itself; whoever
/// holds the lock must not write to one beside the file.
class LockedFolder
{
public:
    explicit LockedFolder(const QString &fileName);
    ~LockedFolder();
    LockedFolder(const LockedFolder &) = delete;
    LockedFolder &operator=(const LockedFolder &) = delete;

    /// Makes a renamed file outlast a power cut.
    void sync() const;

private:
    int m_folder = -1;
};
