/*
 * Cuts a text file with codes into numbered files with a fixed number of lines each.
 * SplitCodeFile() reads the source whole, splits it into views of its lines, works out all names
 * and settles every conflict with existing files before it writes the first part. The views point
 * into the bytes that were read, so these have to live until the last part is written.
 */
#include "code_file_split.h"

#include "whole_file.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

#include <algorithm>
#include <span>
#include <vector>

namespace
{
constexpr int nameLength = 14;

/// The file's name without its last extension; empty when there is no such file.
QString FileNameNoExt(const QString &path)
{
    const QFileInfo file(path);
    return file.isFile() ? file.completeBaseName() : QString();
}

// The lines stay bytes, so that the parts are written in the code page of the whole file.
std::vector<QByteArrayView> codeLines(QByteArrayView bytes)
{
    // Either character ends a line, so "A\r\nB" has an empty line between its two codes. It is
    // dropped here together with blank ones. Other lines keep the spaces around them.
    std::vector<QByteArrayView> lines;
    const auto isEnd = [](char character) { return character == '\n' || character == '\r'; };
    for (auto begin = bytes.begin(); begin != bytes.end();) {
        const auto end = std::find_if(begin, bytes.end(), isEnd);
        const QByteArrayView line(begin, end);
        if (!line.trimmed().isEmpty())
            lines.push_back(line);
        begin = end == bytes.end() ? end : end + 1;
    }
    return lines;
}

QStringList partNames(const QString &sourceFile, const QString &folder, int parts)
{
    const QString start = FileNameNoExt(sourceFile).left(nameLength) + "_N";
    // Numbers are padded to the width of the last one, so that the parts sort in order by name: 12
    // parts of codes_of_order_5.txt run from codes_of_order_N01.csv to codes_of_order_N12.csv.
    const auto digits = QString::number(parts).size();
    QStringList names;
    for (int part = 1; part <= parts; ++part) {
        const QString number = QString::number(part).rightJustified(digits, '0');
        names << QDir(folder).filePath(start + number + ".csv");
    }
    return names;
}

bool write(const QString &fileName, std::span<const QByteArrayView> lines)
{
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        return false;
    // The results of write() need no test, because QSaveFile remembers a failed one and then
    // refuses to commit.
    for (const QByteArrayView line : lines) {
        file.write(line.data(), line.size());
        file.write("\r\n");
    }
    return commitWhole(file);
}
} // namespace

bool canBeSplit(const QString &fileName)
{
    // Goes by the extension alone, in capitals or not; the content is tested by SplitCodeFile().
    const QString suffix = QFileInfo(fileName).suffix().toLower();
    return suffix == "csv" || suffix == "txt";
}

CodeFileSplit SplitCodeFile(const QString &sourceFile, const QString &folder, int codesPerPart,
                            const std::function<bool(const QStringList &)> &mayReplace,
                            const std::function<void(int, int)> &progress)
{
    if (!QFileInfo(sourceFile).isFile())
        return {0, "Файл " + sourceFile + " не найден"};
    QFile source(sourceFile);
    const QByteArray bytes = source.open(QIODevice::ReadOnly) ? source.readAll() : QByteArray();
    const std::vector<QByteArrayView> lines = codeLines(bytes);
    // A zero byte is found in workbooks and the like, never in a text with codes.
    if (source.error() != QFile::NoError || lines.empty() || bytes.contains('\0'))
        return {0, "Не удалось открыть файл с кодами маркировки"};
    // Has to come before the conversion and division below: 0 would divide by zero, and -1 would
    // become a huge unsigned number.
    if (codesPerPart < 1)
        return {0, "Не указано количество кодов в блоке"};

    const std::size_t size = codesPerPart;
    // Rounds up: 250 codes in blocks of 100 give (250 + 99) / 100 = 3 parts.
    const QStringList names = partNames(sourceFile, folder, int((lines.size() + size - 1) / size));
    QStringList existing;
    for (const QString &name : names) {
        const QFileInfo part(name);
        if (!part.exists())
            continue;
        // A part that is split once more can bear the very name of a new one.
        if (part.canonicalFilePath() == QFileInfo(sourceFile).canonicalFilePath()) {
            // Happens with a source such as codes_of_order_N1.csv, whose first 14 characters lead
            // to the same name again. Writing that part would replace the source.
            return {0, "Один из новых файлов получил бы имя исходного: " + part.fileName() +
                           "\r\nПереименуйте исходный файл"};
        }
        existing << name;
    }
    // Asked once for all files. The empty result, without an error, tells the caller that the user
    // called it off.
    if (!existing.isEmpty() && !mayReplace(existing))
        return {};

    // From here on files are written. If one fails, the parts before it stay in the folder
    // although the result says 0.
    for (int part = 0; part < names.size(); ++part) {
        // Called before each part with the number already done, so 3 parts report 0, 1 and 2.
        if (progress)
            progress(part, int(names.size()));
        const std::size_t first = part * size;
        // The last part takes what is left: with 250 codes in blocks of 100 it starts at 200 and
        // gets 50.
        const std::size_t count = std::min(size, lines.size() - first);
        if (!write(names.at(part), std::span(lines).subspan(first, count)))
            return {0, "Не удалось записать файл " + names.at(part)};
    }
    return {int(names.size()), {}};
}
