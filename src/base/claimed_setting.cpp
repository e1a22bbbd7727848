#include "claimed_setting.h"

#include <algorithm>
#include <utility>

std::optional<QString> ClaimedSetting::stored(const IniFile::Change &change) const
{
    const QString value = m_settings.ReadString(change.section, change.key);
    return value.isEmpty() ? std::nullopt : std::optional(value);
}

bool ClaimedSetting::claim(const std::function<QList<IniFile::Change>()> &changes)
{
    release();
    const bool isWritten = m_settings.Revise([&] {
        m_claimed = changes();
        m_before = m_claimed;
        for (IniFile::Change &change : m_before)
            change.value = stored(change);
        return m_claimed;
    });
    if (!isWritten)
        m_claimed.clear();
    return isWritten;
}

void ClaimedSetting::release()
{
    const QList<IniFile::Change> claimed = std::exchange(m_claimed, {});
    if (claimed.isEmpty())
        return;
    m_settings.Revise([&] {
        const bool isLeft =
            std::all_of(claimed.begin(), claimed.end(), [this](const IniFile::Change &change) {
                return stored(change) == change.value;
            });
        return isLeft ? m_before : QList<IniFile::Change>();
    });
}
