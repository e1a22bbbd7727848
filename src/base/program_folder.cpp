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
    return ProgramFolder(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) +
                         "/gondavel");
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
