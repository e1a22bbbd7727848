#include "settings.h"

#include <QFileInfo>

namespace
{
QString keyFileBeside(const QString &settingsFile)
{
    const QFileInfo file(settingsFile);
    return file.absolutePath() + '/' + file.completeBaseName() + ".key";
}
} // namespace

Settings::Settings(const QString &fileName)
    : IniFile(fileName)
    , m_secrets(keyFileBeside(fileName))
{
}

QString Settings::ReadSecret(const QString &section, const QString &key) const
{
    return m_secrets.open(ReadString(section, key)).value_or("");
}

bool Settings::WriteSecret(const QString &section, const QString &key, const QString &secret)
{
    const std::optional<QString> sealed = m_secrets.seal(secret);
    return sealed ? WriteString(section, key, *sealed) : tellWriteFailure(m_secrets.keyFileName());
}

void Settings::HideTypedSecret(const QString &section, const QString &key)
{
    const QString stored = ReadString(section, key);
    if (!stored.isEmpty() && m_secrets.open(stored) == stored)
        WriteSecret(section, key, stored);
}
