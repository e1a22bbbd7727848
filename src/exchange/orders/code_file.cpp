/*
 * Turns the station's answer into codes and the codes into a file. receivedCodes() picks the
 * usable strings out of the JSON, codeFileContent() joins them in Windows-1251 with CRLF, and
 * saveCodes() reserves a file under an unfinished name before finishing it under a free final one.
 */
#include "code_file.h"

#include "code_file_names.h"
#include "reserved_file.h"
#include "text.h"

#include <QDirIterator>
#include <QFile>
#include <QUuid>

namespace
{
constexpr qint64 longestCode = 160;
constexpr qint64 smallFile = 4096;

// unfinishedName() and removeUnfinishedFiles() share these two, so a change to either leaves files
// under the former names uncollected.
const QString unfinishedPrefix = "gondavel_codes_";
const QString unfinishedSuffix = ".part";
} // namespace

QStringList receivedCodes(const Json &answer)
{
    QStringList codes;
    const Json &received = memberOf(answer, "codes");
    if (!received.is_array())
        return codes;
    for (const Json &element : received) {
        // An element that is no string becomes empty and is dropped, so the list may be shorter
        // than the array.
        const QString code = element.is_string() ? textOf(element) : QString();
        // What is no code would only make a line that looks like one.
        if (!code.isEmpty() && !code.contains('\n') && !code.contains('\r'))
            codes << QString(code).replace("\\u001D", "\x1D", Qt::CaseInsensitive);
    }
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
    // Ten codes get 4096 + 10 * 160 = 5696 bytes; the product is computed in 64 bits, as
    // longestCode is a qint64.
    return smallFile + quantity * longestCode;
}

QString unfinishedName(const QString &folder)
{
    return folder + '/' + unfinishedPrefix + QUuid::createUuid().toString(QUuid::Id128) +
           unfinishedSuffix;
}

void removeUnfinishedFiles(const QString &folder)
{
    QDirIterator files(folder, {unfinishedPrefix + "*" + unfinishedSuffix}, QDir::Files);
    while (files.hasNext()) {
        const QString file = files.next();
        if (!ReservedFile::isHeld(file))
            QFile::remove(file);
    }
}
