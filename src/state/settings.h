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
    /// Makes all secrets unreadable that an older version or the user has written into the file.
    void HideSecrets();

private:
    Secrets m_secrets;
};
