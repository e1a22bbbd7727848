#include "kept_answer.h"

#include "code_file_names.h"
#include "dates.h"
#include "folders.h"
#include "text.h"

#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QRegularExpression>
#include <QUuid>

namespace
{
constexpr qint64 longestCode = 160;
constexpr qint64 smallFile = 4096;

const QString unfinished = ".part";
const QString unfinishedCodes = "gondavel_codes_";

QString answerName(const SubOrder &subOrder)
{
    return Folders::checkedFileName("order_" + subOrder.orderId + "_gtin_" + subOrder.gtin +
                                    "_quantity_" + QString::number(subOrder.quantity) + "_" +
                                    now().toString("ddMMyy_HHmm") + ".txt");
}

std::optional<SubOrder> subOrderOf(const QString &answerName)
{
    static const QRegularExpression pattern(
        R"(\Aorder_(.+)_gtin_(.*)_quantity_(\d+)_\d{6}_\d{4}(?:\(\d+\))?\.txt(?:\.part)?\z)");
    const QRegularExpressionMatch match = pattern.match(answerName);
    if (!match.hasMatch())
        return std::nullopt;
    return SubOrder{match.captured(1), match.captured(2), match.captured(3).toInt()};
}

QByteArray contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

/// The folders and those in them: the order options may put every download into one of its own.
QStringList withSubfolders(const QStringList &folders)
{
    QStringList all;
    for (const QString &folder : folders) {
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

/// An answer without codes in it. What can't be read is left for support staff.
void putAside(const QString &answerFile)
{
    const QString logs = Folders::subfolder("Logs");
    const QString name = QFileInfo(answerFile).fileName();
    if (QFileInfo(answerFile).size() == 0 ||
        !QFile::rename(answerFile, logs + '/' + freeFileName(logs, name)))
        QFile::remove(answerFile);
}

void removeUnfinishedFiles(const QStringList &folders)
{
    for (const QString &folder : folders) {
        QDirIterator files(folder, {unfinishedCodes + "*" + unfinished}, QDir::Files);
        while (files.hasNext()) {
            const QString file = files.next();
            if (!ReservedFile::isHeld(file))
                QFile::remove(file);
        }
    }
}
} // namespace

KeptAnswer::KeptAnswer(const SubOrder &subOrder)
{
    const QString folder = Folders::programFolder();
    m_fileName = folder + '/' + freeFileName(folder, answerName(subOrder));
    // The answer has more in it than the codes, and writes their separators out.
    m_ready = m_file.reserve(m_fileName + unfinished, 2 * codeFileRoom(subOrder.quantity));
}

void KeptAnswer::keep(const QByteArray &answer)
{
    m_kept = m_file.finish(m_fileName, answer);
}

void KeptAnswer::discard()
{
    if (m_kept)
        QFile::remove(m_fileName);
}

QStringList receivedCodes(const Json &answer)
{
    QStringList codes;
    const Json &received = memberOf(answer, "codes");
    if (!received.is_array())
        return codes;
    for (const Json &code : received)
        codes << textOf(code).replace("\\u001D", "\x1D", Qt::CaseInsensitive);
    return codes;
}

QByteArray codeFileContent(const QStringList &codes)
{
    QByteArray content;
    for (const QString &code : codes)
        content += toWindows1251(code) + "\r\n";
    return content;
}

QString saveCodes(const QString &folder, const QString &name, const QStringList &codes)
{
    const QByteArray content = codeFileContent(codes);
    const QString path = folder + '/' + freeFileName(folder, name);
    ReservedFile file;
    const bool saved =
        file.reserve(unfinishedName(folder), content.size()) && file.finish(path, content);
    return saved ? path : QString();
}

qint64 codeFileRoom(int quantity)
{
    return smallFile + quantity * longestCode;
}

QString unfinishedName(const QString &folder)
{
    return folder + '/' + unfinishedCodes + QUuid::createUuid().toString(QUuid::Id128) + unfinished;
}

RestoredCodes restoreCodes(QStringList folders)
{
    const QString target = Folders::subfolder("KIZ");
    folders = withSubfolders(folders << target);
    removeUnfinishedFiles(folders);

    RestoredCodes restored;
    const QDir programFolder(Folders::programFolder());
    for (const QString &name : programFolder.entryList({"order_*.txt", "order_*.txt" + unfinished},
                                                       QDir::Files, QDir::Name)) {
        const QString path = programFolder.filePath(name);
        const std::optional<SubOrder> subOrder = subOrderOf(name);
        if (!subOrder || ReservedFile::isHeld(path))
            continue;
        const std::optional<Json> answer = parseJson(contentOf(path));
        const QStringList codes = receivedCodes(answer.value_or(Json()));
        if (codes.isEmpty()) {
            if (!answer)
                restored.unanswered << *subOrder;
            putAside(path);
            continue;
        }
        QString saved = fileWith(codeFileContent(codes), folders);
        if (saved.isEmpty())
            saved = saveCodes(
                target, downloadName(subOrder->orderId, subOrder->gtin, subOrder->quantity), codes);
        if (saved.isEmpty())
            continue; // the next start tries again
        restored.files << saved;
        QFile::remove(path);
    }
    return restored;
}
