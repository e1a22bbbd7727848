#pragma once

#include "ini_file.h"

/// Values in the settings, such as the next free number, that move on before it is certain that
/// something comes of it. No other copy of the program takes what was taken meanwhile, and it is
/// free again when nothing has become of it.
class ClaimedSetting
{
public:
    explicit ClaimedSetting(IniFile &settings)
        : m_settings(settings)
    {
    }
    ~ClaimedSetting() { release(); }
    Q_DISABLE_COPY_MOVE(ClaimedSetting)

    /// The changes are worked out by what the file holds then; without any nothing is claimed.
    /// False when they can't be written.
    bool claim(const std::function<QList<IniFile::Change>()> &changes);
    /// Something has become of it.
    void keep() { m_claimed.clear(); }
    /// Gives back what isn't kept, unless somebody has gone on from it.
    void release();

private:
    std::optional<QString> stored(const IniFile::Change &change) const;

    IniFile &m_settings;
    QList<IniFile::Change> m_claimed;
    QList<IniFile::Change> m_before;
};
