#pragma once

#include <QString>

#include <array>

/// Tells whether a file has changed since it was read. Other running programs write to it too.
class FileVersion
{
public:
    FileVersion() = default; ///< nothing has been read
    /// Of the file as it is now. To be taken before it is read.
    explicit FileVersion(const QString &fileName);

    bool isMissing() const { return m_isMissing; }
    /// Whether what was read at that version need not be read again.
    bool isStill(const FileVersion &read) const;

private:
    std::array<qint64, 4> m_marks{};
    bool m_isMissing = false;
    bool m_isSettled = false;
};
