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

/// Where the codes of a kept answer stand now; empty when there are none in it, or no room.
QString savedCodes(const ProgramFolder &programFolder, const UnsavedCodes &kept,
                   const QStringList &folders)
{
    const QStringList codes = receivedCodes(parseJson(contentOf(kept.fileName)).value_or(Json()));
    if (codes.isEmpty())
        return {};
    const QString saved = fileWith(codeFileContent(codes), folders);
    if (!saved.isEmpty())
        return saved;
    const SubOrder &subOrder = kept.subOrder;
    return saveCodes(programFolder.subfolder("KIZ"),
                     downloadName(subOrder.orderId, subOrder.gtin, int(codes.size())), codes);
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
