#include "code_field.h"

#include "marking_code.h"

#include <algorithm>
#include <array>

namespace
{
/// The longer one first, which escapes the other.
constexpr std::array<QStringView, 4> written = {u"_x005F_x001D_", u"_x001D_", u"\\u001D",
                                                u"\u241D"};

bool isSeparator(QChar c)
{
    return c == u';' || c == u',' || c == u'\t';
}

bool startsCode(QStringView text)
{
    constexpr qsizetype serialNumber = 16;
    const auto isDigit = [](QChar c) { return c >= u'0' && c <= u'9'; };
    return text.size() > serialNumber + 2 && text.startsWith(u"01") &&
           text.sliced(serialNumber).startsWith(u"21") &&
           std::all_of(text.begin(), text.begin() + serialNumber, isDigit);
}

/// The end of a field in quotes, whose own quotes are doubled; -1 when the line has them otherwise.
qsizetype endOfQuoted(QStringView field)
{
    for (qsizetype at = 1; at < field.size(); ++at) {
        if (field[at] != u'"')
            continue;
        if (at + 1 == field.size() || isSeparator(field[at + 1]))
            return at + 1;
        if (field[++at] != u'"')
            return -1;
    }
    return -1;
}

/// Serial numbers may have the characters that separate fields, check parts have none behind their
/// key.
qsizetype endOfBare(QStringView field)
{
    constexpr qsizetype keyLength = 7; // with its separator
    const qsizetype checkPart = field.indexOf(GS);
    if (checkPart > IdentifierLength && isSeparator(field[IdentifierLength]))
        return IdentifierLength; // it has a field of its own
    qsizetype from = checkPart >= 0 ? checkPart + keyLength : IdentifierLength;
    if (checkPart < 0 && field.size() > from && !isSeparator(field[from]))
        from += keyLength - 1; // a code that has lost its separators
    if (from >= field.size())
        return field.size();
    return std::find_if(field.begin() + from, field.end(), isSeparator) - field.begin();
}
} // namespace

qsizetype startOfCode(QStringView line)
{
    const auto begins = [line](qsizetype at) {
        return startsCode(line.sliced(at)) ||
               (line.sliced(at).startsWith(u'"') && startsCode(line.sliced(at + 1)));
    };
    if (begins(0))
        return 0;
    for (qsizetype at = 1; at < line.size(); ++at) {
        if (isSeparator(line[at - 1]) && begins(at))
            return at;
    }
    return -1;
}

QStringView codeField(QStringView line)
{
    const qsizetype start = startOfCode(line);
    if (start < 0)
        return line;
    const QStringView field = line.sliced(start);
    const qsizetype end = field.startsWith(u'"') ? endOfQuoted(field) : endOfBare(field);
    return end < 0 ? line : field.first(end);
}

bool hasWrittenSeparators(QStringView text)
{
    return std::any_of(written.begin(), written.end(), [text](QStringView separator) {
        return text.contains(separator, Qt::CaseInsensitive);
    });
}

QString withWrittenSeparators(QString text)
{
    for (const QStringView separator : written)
        text.replace(separator.toString(), QString(GS), Qt::CaseInsensitive);
    return text;
}
