#pragma once

#include <QString>

/// Where the program's files lie: settings, logs, templates, downloaded codes.
namespace Folders
{
/// Beside the executable when "Gondavel.ini" lies there (an existing installation), else the user's
/// own data folder. Made when missing.
QString programFolder();

/// Tests and the command line choose another one.
void setProgramFolder(const QString &folder);

/// "Gondavel.ini"
QString settingsFile();

/// A folder in the program folder, such as "KIZ" or "Шаблоны", made when missing.
QString subfolder(const QString &name);

/// A name made of typed or received parts (an INN, an order id) as one file name: separators and
/// control characters become "_", "." and ".." are no names, and what is longer than the system
/// takes is shortened before its extension. Names that need none of this stay the same.
QString checkedFileName(const QString &name);
} // namespace Folders
