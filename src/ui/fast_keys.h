#pragma once

#include <QElapsedTimer>

/// Counts keys that follow one another faster than a hand presses them: a scanner types them.
class FastKeys
{
public:
    static constexpr int FastestHand = 50; ///< ms between two keys

    explicit FastKeys(int longestGap = FastestHand)
        : m_longestGap(longestGap)
    {
    }

    /// 0 when the next key may be a hand's.
    int count() const
    {
        return m_sinceLast.isValid() && m_sinceLast.elapsed() <= m_longestGap ? m_count : 0;
    }
    /// One more; returns how many there are now.
    int add()
    {
        m_count = count() + 1;
        m_sinceLast.start();
        return m_count;
    }
    void forget() { m_count = 0; }

private:
    int m_longestGap;
    int m_count = 0;
    QElapsedTimer m_sinceLast;
};
