#include "restored_codes.h"

#include "code_file.h"
#include "code_file_names.h"
#include "dates.h"
#include "program_folder.h"

#include <QDirIterator>
#include <QFile>
#include <QFileInfo>

namespace
{
// The station closes a taken order after two days, and nobody can do anything about it then. Older
// notes still mark the journal's rows.
constexpr int toldForDays = 14;

/// Far more than the largest sub-order takes. What is larger was not written by this program.
constexpr qint64 largestAnswer = 256 << 20;

QByteArray contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.read(largestAnswer) : QByteArray();
}

/// The folders and those in them: the order options may put every download into one of its own.
QStringList withSubfolders(const QStringList &folders)
{
    QStringList all;
    for (const QString &folder : folders) {
        if (folder.isEmpty())
            continue;
        all << folder;
        QDirIterator inside(folder, QDir::Dirs | QDir::NoDotAndDotDot);
        while (inside.hasNext())
            all << inside.next();
    }
    all.removeDuplicates();
    return all;
}

/// A file that has this content already: the program died after it had saved the codes.
QString fileWith(const QByteArray &content, const QStringList &folders)
{
    for (const QString &folder : folders) {
        QDirIterator files(folder, {"*.csv"}, QDir::Files);
        while (files.hasNext()) {
            const QString file = files.next();
            if (files.fileInfo().size() == content.size() && contentOf(file) == content)
                return file;
        }
    }
    return {};
}

QStringList codesOf(const UnsavedCodes &kept)
{
    return receivedCodes(parseJson(contentOf(kept.fileName)).value_or(Json()));
}

/// The name tells when the codes came: whoever finds the file later must not take them for new
/// ones.
QString saveDated(const ProgramFolder &programFolder, const UnsavedCodes &kept,
                  const QStringList &codes)
{
    const SubOrder &subOrder = kept.subOrder;
    QString name = downloadName(subOrder.orderId, subOrder.gtin, int(codes.size()));
    if (kept.since.isValid())
        name.insert(name.lastIndexOf('.'), "_от_" + dateText(kept.since.date()));
    return saveCodes(programFolder.subfolder("KIZ"), name, codes);
}

/// Where the codes of a kept answer stand now; empty when there are none in it, or no room.
QString savedCodes(const ProgramFolder &programFolder, const UnsavedCodes &kept,
                   const QStringList &folders)
{
    const QStringList codes = codesOf(kept);
    if (codes.isEmpty())
        return {};
    const QString saved = fileWith(codeFileContent(codes), folders);
    return saved.isEmpty() ? saveDated(programFolder, kept, codes) : saved;
}
} // namespace

RestoredCodes restoreCodes(const ProgramFolder &programFolder, QStringList folders)
{
    folders = withSubfolders(folders << programFolder.subfolder("KIZ"));
    for (const QString &folder : folders)
        removeUnfinishedFiles(folder);

    RestoredCodes restored;
    for (const UnsavedCodes &kept : unsavedCodes(programFolder)) {
        const QString saved = savedCodes(programFolder, kept, folders);
        if (!saved.isEmpty()) {
            restored.files << saved;
            QFile::remove(kept.fileName);
            continue;
        }
        if (QFileInfo(kept.fileName).size() == 0)
            QFile::resize(kept.fileName, 0); // gives back the room that it had reserved
        if (kept.since.daysTo(now()) <= toldForDays)
            restored.unanswered << kept.subOrder;
    }
    return restored;
}

QList<UnsavedCodes> unsavedOldAnswers(const ProgramFolder &programFolder, QStringList folders)
{
    folders = withSubfolders(folders << programFolder.subfolder("KIZ"));
    QList<UnsavedCodes> unsaved;
    for (UnsavedCodes kept : oldAnswers(programFolder)) {
        const QStringList codes = codesOf(kept);
        kept.subOrder.quantity = int(codes.size());
        if (!codes.isEmpty() && fileWith(codeFileContent(codes), folders).isEmpty())
            unsaved << kept;
    }
    return unsaved;
}

QStringList saveOldAnswers(const ProgramFolder &programFolder, const QList<UnsavedCodes> &answers)
{
    QStringList files;
    for (const UnsavedCodes &kept : answers)
        files << saveDated(programFolder, kept, codesOf(kept));
    files.removeAll(QString());
    return files;
}
