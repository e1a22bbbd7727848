/*
 * Settles on the folder for the program's files and builds paths within it. usual() chooses by
 * where the settings file lies, and the constructor makes the path absolute, so that later changes
 * of the working directory don't matter.
 */
#include "program_folder.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>

namespace
{
const QString settingsName = "Gondavel.ini";
} // namespace

ProgramFolder::ProgramFolder(const QString &path)
    : m_path(QDir(path).absolutePath())
{
    QDir().mkpath(m_path);
}

ProgramFolder ProgramFolder::usual()
{
    const QString besideExecutable = QCoreApplication::applicationDirPath();
    if (QFile::exists(besideExecutable + '/' + settingsName))
        return ProgramFolder(besideExecutable);
    const QString data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    const QString usual = data + "/gondavel";
    // Who brings an old folder along may have spelt it as the program's name is written.
    const QString copied = data + "/Gondavel";
    const auto isInUse = [](const QString &folder) {
        return QFile::exists(folder + '/' + settingsName);
    };
    // The capitalised folder is taken only when it alone holds settings; with both or neither, the
    // lower-case one wins.
    return ProgramFolder(!isInUse(usual) && isInUse(copied) ? copied : usual);
}

QString ProgramFolder::subfolder(const QString &name) const
{
    const QString folder = file(name);
    QDir().mkpath(folder);
    return folder;
}

QString ProgramFolder::settingsFile() const
{
    return file(settingsName);
}
