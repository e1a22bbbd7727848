#include "settings.h"

#include <QFileInfo>

namespace
{
/// Keys whose values are secrets, in whichever section they stand.
const QStringList secretKeys = {"TokenCRPT", "Token", "apikeyGS", "UserKey"};

QString keyFileBeside(const QString &settingsFile)
{
    const QFileInfo file(settingsFile);
    return file.absolutePath() + '/' + file.completeBaseName() + ".key";
}
} // namespace

Settings::Settings(const QString &fileName)
    : IniFile(fileName)
    , m_secrets(keyFileBeside(fileName), fileName)
{
}

QString Settings::ReadSecret(const QString &section, const QString &key) const
{
    Q_ASSERT(secretKeys.contains(key));
    return m_secrets.open(ReadString(section, key)).value_or("");
}

bool Settings::WriteSecret(const QString &section, const QString &key, const QString &secret)
{
    Q_ASSERT(secretKeys.contains(key));
    const std::optional<QString> sealed = m_secrets.seal(secret);
    return sealed ? WriteString(section, key, *sealed) : tellWriteFailure(m_secrets.keyFileName());
}

void Settings::HideSecrets()
{
    bool hasKey = true;
    Revise([&] {
        QList<Change> changes;
        for (const QString &section : ReadSections()) {
            for (const QString &key : secretKeys) {
                const QString stored = ReadString(section, key);
                if (stored.isEmpty() || m_secrets.open(stored) != stored)
                    continue;
                const std::optional<QString> sealed = m_secrets.seal(stored);
                hasKey = hasKey && sealed;
                if (sealed)
                    changes << Change{section, key, sealed};
            }
        }
        return changes;
    });
    if (!hasKey)
        tellWriteFailure(m_secrets.keyFileName());
}
