#pragma once

#include "ini_file.h"

/// What an administrator sets for all users of the computer: whether labels are journalled, where,
/// and the password that guards this. Everybody may read the file, only he may write it.
class MachineSettings : private IniFile
{
public:
    explicit MachineSettings(const QString &fileName = "/etc/gondavel/gondavel.ini");

    /// Whether this user is an administrator, for whom the settings are offered.
    bool mayWrite() const;

    bool hasPassword() const;
    /// Whether it is the password. One that an older installation stored as it was typed is
    /// replaced by its hash then.
    bool isPassword(const QString &entered);

    /// Full path of the print journal; "" when there is none.
    QString PrintJournalPath() const;

    // False when the file can't be written; the user has been told by then.
    bool setPrintJournalPath(const QString &path);
    bool setPasswordAndPath(const QString &password, const QString &path);

private:
    bool write(const QList<std::pair<QString, QString>> &values);
};
