#pragma once

#include "ini_file.h"
#include "secrets.h"

/// "Gondavel.ini" with its secrets. Each read is of the file as it stands at that moment.
class Settings : public IniFile
{
public:
    /// The key of the secrets lies beside the settings file.
    explicit Settings(const QString &fileName);

    /// A token, API key or pass phrase. "" when there is none or it can't be read on this computer.
    QString ReadSecret(const QString &section, const QString &key) const;
    bool WriteSecret(const QString &section, const QString &key, const QString &secret);
    /// Makes a secret unreadable that somebody has typed into the file.
    void HideTypedSecret(const QString &section, const QString &key);

private:
    Secrets m_secrets;
};
