#pragma once

#include <QString>

/// Where the program's files lie: settings, logs, templates, downloaded codes.
class ProgramFolder
{
public:
    /// Made when missing.
    explicit ProgramFolder(const QString &path);

    /// Beside the executable when "Gondavel.ini" lies there (an existing installation), else the
    /// user's own data folder.
    static ProgramFolder usual();

    const QString &path() const { return m_path; }
    QString file(const QString &name) const { return m_path + '/' + name; }

    /// A folder in the program folder, such as "KIZ" or "Шаблоны", made when missing.
    QString subfolder(const QString &name) const;

    QString settingsFile() const;

private:
    QString m_path;
};
