#include "code_lines.h"

#include "marking_code.h"
#include "text.h"
#include "whole_file.h"

#include <QStringDecoder>

#include <algorithm>
#include <span>

namespace
{
constexpr qsizetype longestNoCode = 12; // headings, counts, page numbers

bool isMarkerAt(const QByteArray &bytes, qsizetype index)
{
    if (quint8(bytes[index]) != 0xE8 || index + 1 == bytes.size())
        return false;
    const qsizetype before = index > 0 && bytes[index - 1] == '"' ? index - 2 : index - 1;
    const bool startsLine = before < 0 || bytes[before] == '\n' || bytes[before] == '\r';
    const char next = bytes[index + 1];
    return startsLine && (next == '\x1D' || (next >= '0' && next <= '9'));
}

void dropMarkers(QByteArray &bytes)
{
    qsizetype kept = bytes.indexOf('\xE8');
    if (kept < 0)
        return;
    // What stands before a byte is looked at in the source, so that is left as it was.
    const QByteArray source = bytes;
    char *target = bytes.data();
    for (qsizetype i = kept; i < source.size(); ++i) {
        if (!isMarkerAt(source, i))
            target[kept++] = source[i];
    }
    bytes.truncate(kept);
}

/// A file that breaks off may do so inside a letter; that must not change how the rest is read.
void dropBrokenLetter(QByteArray &bytes)
{
    const qsizetype size = bytes.size();
    for (qsizetype length = 1; length <= qMin<qsizetype>(3, size); ++length) {
        const quint8 byte = quint8(bytes[size - length]);
        if (byte < 0x80)
            return;
        if (byte >= 0xC0) {
            const qsizetype whole = byte >= 0xF0 ? 4 : byte >= 0xE0 ? 3 : 2;
            if (length < whole)
                bytes.chop(length);
            return;
        }
    }
}

/// The character that ends lines: only very old files have no line feeds.
QChar lineEnd(QStringView text)
{
    return text.contains(u'\n') ? u'\n' : u'\r';
}

void appendLines(QStringView text, std::vector<QStringView> &lines)
{
    const QChar end = lineEnd(text);
    for (qsizetype begin = 0; begin < text.size();) {
        qsizetype next = text.indexOf(end, begin);
        if (next < 0)
            next = text.size();
        QStringView line = trimmedView(text.sliced(begin, next - begin));
        if (line.startsWith(FNC1))
            line = trimmedView(line.sliced(1));
        if (line.size() > longestNoCode)
            lines.push_back(line);
        begin = next + 1;
    }
}

/// Tables save a separator for each empty column behind the codes. Serial numbers may end in one
/// too, so only those are taken off that all lines have.
void dropEmptyColumns(std::span<QStringView> lines)
{
    constexpr QChar separator = u';';
    constexpr std::size_t fewLines = 3;
    qsizetype common = lines.empty() ? 0 : lines.front().size();
    for (const QStringView line : lines) {
        const auto last =
            std::find_if(line.rbegin(), line.rend(), [](QChar c) { return c != separator; });
        common = qMin<qsizetype>(common, last - line.rbegin());
    }
    const bool isShort = common == 1 && lines.front().size() <= IdentifierLength;
    if (common == 0 || (lines.size() < fewLines && isShort))
        return;
    for (QStringView &line : lines)
        line.chop(common);
}

/// Whether the text ends in the middle of a line: the last one has no end, and it has fewer fields
/// than the others or is shorter than these, which are all of one length.
bool breaksOff(QStringView text, std::span<const QStringView> lines)
{
    const QStringView last = trimmedView(text.sliced(text.lastIndexOf(lineEnd(text)) + 1));
    if (!last.isEmpty() && !lines.empty() && lines.back().data() == last.data())
        lines = lines.first(lines.size() - 1);
    if (last.isEmpty() || lines.size() < 2)
        return false;
    const QStringView first = lines.front();
    return last.count(u'\t') < first.count(u'\t') ||
           (last.size() < first.size() &&
            std::all_of(lines.begin(), lines.end(),
                        [first](QStringView line) { return line.size() == first.size(); }));
}
} // namespace

QString decodeCodeText(QByteArray bytes)
{
    // Spreadsheets call this "Unicode text".
    if (bytes.startsWith("\xFF\xFE") || bytes.startsWith("\xFE\xFF"))
        return QStringDecoder(QStringDecoder::Utf16)(bytes);
    if (bytes.startsWith("\xEF\xBB\xBF"))
        bytes.remove(0, 3);
    // Codes are ASCII, and Russian text in Windows-1251 is never well-formed UTF-8.
    if (auto text = fromUtf8(bytes))
        return *std::move(text);
    dropMarkers(bytes);
    QByteArray whole = bytes;
    dropBrokenLetter(whole);
    if (auto text = fromUtf8(whole))
        return *std::move(text);
    return fromWindows1251(bytes);
}

CodeLines readCodeLines(const QStringList &fileNames)
{
    CodeLines result;
    for (const QString &fileName : fileNames) {
        std::optional<QByteArray> bytes = readWholeFile(fileName);
        if (!bytes) {
            result.error = "Не удалось открыть файл с кодами маркировки";
            return result;
        }
        if (bytes->contains('\0')) {
            result.error =
                "Файл " + fileName +
                " не является текстовым файлом с кодами маркировки или сохранен в кодировке"
                " UTF-16.\r\nСохраните его как csv или txt в кодировке Windows-1251 или UTF-8";
            return result;
        }
        if (bytes->isEmpty())
            continue;
        const QString &text = result.texts.emplace_back(decodeCodeText(*std::move(bytes)));
        const std::size_t known = result.lines.size();
        appendLines(text, result.lines);
        dropEmptyColumns(std::span(result.lines).subspan(known));
        if (breaksOff(text, std::span(result.lines).subspan(known))) {
            result.warning = "Последняя строка файла " + fileName +
                             " короче остальных: возможно, файл получен не полностью";
        }
    }
    return result;
}
