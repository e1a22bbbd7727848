/*
 * Turns bytes into text and back, and cuts, splits and reads short texts. Both directions of
 * Windows-1251 use tables built at compile time, the second derived from the first, so that they
 * can't disagree. The other functions are independent of these tables and keep no state; those for
 * document numbers build on trimmedView().
 */
#include "text.h"

#include <algorithm>
#include <array>
#include <utility>

namespace
{
// The upper half of the code page. Byte 0x98 is not assigned; as the control character of the same
// number it survives reading and writing.
constexpr std::array<char16_t, 128> upperHalf = {
    0x0402, 0x0403, 0x201A, 0x0453, 0x201E, 0x2026, 0x2020, 0x2021, // 80
    0x20AC, 0x2030, 0x0409, 0x2039, 0x040A, 0x040C, 0x040B, 0x040F, // 88
    0x0452, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014, // 90
    0x0098, 0x2122, 0x0459, 0x203A, 0x045A, 0x045C, 0x045B, 0x045F, // 98
    0x00A0, 0x040E, 0x045E, 0x0408, 0x00A4, 0x0490, 0x00A6, 0x00A7, // A0
    0x0401, 0x00A9, 0x0404, 0x00AB, 0x00AC, 0x00AD, 0x00AE, 0x0407, // A8
    0x00B0, 0x00B1, 0x0406, 0x0456, 0x0491, 0x00B5, 0x00B6, 0x00B7, // B0
    0x0451, 0x2116, 0x0454, 0x00BB, 0x0458, 0x0405, 0x0455, 0x0457, // B8
    0x0410, 0x0411, 0x0412, 0x0413, 0x0414, 0x0415, 0x0416, 0x0417, // C0
    0x0418, 0x0419, 0x041A, 0x041B, 0x041C, 0x041D, 0x041E, 0x041F, // C8
    0x0420, 0x0421, 0x0422, 0x0423, 0x0424, 0x0425, 0x0426, 0x0427, // D0
    0x0428, 0x0429, 0x042A, 0x042B, 0x042C, 0x042D, 0x042E, 0x042F, // D8
    0x0430, 0x0431, 0x0432, 0x0433, 0x0434, 0x0435, 0x0436, 0x0437, // E0
    0x0438, 0x0439, 0x043A, 0x043B, 0x043C, 0x043D, 0x043E, 0x043F, // E8
    0x0440, 0x0441, 0x0442, 0x0443, 0x0444, 0x0445, 0x0446, 0x0447, // F0
    0x0448, 0x0449, 0x044A, 0x044B, 0x044C, 0x044D, 0x044E, 0x044F, // F8
};

// The lower half is ASCII, where byte and character have the same number.
constexpr std::array<char16_t, 256> characterOfByte = [] {
    std::array<char16_t, 256> table{};
    for (std::size_t byte = 0; byte < table.size(); ++byte)
        table[byte] = byte < 128 ? char16_t(byte) : upperHalf[byte - 128];
    return table;
}();

// Up to the last character of the code page, "™".
constexpr std::array<char, 0x2123> byteOfCharacter = [] {
    std::array<char, 0x2123> table{};
    // Characters that no byte stands for keep this "?".
    table.fill('?');
    for (std::size_t byte = 0; byte < characterOfByte.size(); ++byte)
        table[characterOfByte[byte]] = char(byte);
    return table;
}();
} // namespace

QString fromWindows1251(QByteArrayView bytes)
{
    QString text(bytes.size(), Qt::Uninitialized);
    // `char` may be signed: without the cast, bytes from 0x80 up would give a negative index.
    std::transform(bytes.begin(), bytes.end(), text.data(),
                   [](char byte) { return QChar(characterOfByte[uchar(byte)]); });
    return text;
}

QByteArray toWindows1251(QStringView text)
{
    // No unit makes more than one byte, so this size is enough. Surrogate pairs make fewer, and
    // the rest is cut off at the end.
    QByteArray bytes(text.size(), Qt::Uninitialized);
    char *end = bytes.data();
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t unit = text[i].unicode();
        *end++ = unit < byteOfCharacter.size() ? byteOfCharacter[unit] : '?';
        // One character beyond the basic plane is two units, but one "?".
        if (QChar::isHighSurrogate(unit) && i + 1 < text.size() && text[i + 1].isLowSurrogate())
            ++i;
    }
    bytes.truncate(end - bytes.constData());
    return bytes;
}

std::optional<QString> fromUtf8(QByteArrayView bytes)
{
    if (!bytes.isValidUtf8())
        return std::nullopt;
    return QString::fromUtf8(bytes);
}

QString trimmedText(QStringView text)
{
    return trimmedView(text).toString();
}

// The result points into the caller's text, which must outlive it. A no-break space (0xA0) lies
// above the blank and stays.
QStringView trimmedView(QStringView text)
{
    while (!text.isEmpty() && text.front() <= u' ')
        text = text.sliced(1);
    while (!text.isEmpty() && text.back() <= u' ')
        text.chop(1);
    return text;
}

QString documentNumber(QStringView typed)
{
    const QStringView number = trimmedView(typed);
    // For "№ 15" this is "15". A lone "№" leaves nothing behind it and is then returned as it was
    // typed.
    const QStringView behindSign = number.startsWith(u'№') ? trimmedView(number.sliced(1)) : number;
    return (behindSign.isEmpty() ? number : behindSign).toString();
}

QString numberText(QStringView number)
{
    // A sign that was typed is taken off first, so "№ 15" doesn't get a second one.
    return u"№ "_qs + documentNumber(number);
}

bool containsText(QStringView text, QStringView part, Qt::CaseSensitivity cs)
{
    // Qt finds an empty part in every text, hence the first condition.
    return !part.isEmpty() && text.contains(part, cs);
}

QString cutText(QStringView text, qsizetype from, qsizetype count)
{
    // A position below 1 counts as 1 and doesn't shorten the count: from 0, two characters of
    // "abcdef" are "ab"; from 3 they are "cd".
    const qsizetype start = std::max<qsizetype>(from, 1) - 1;
    if (start >= text.size() || count < 1)
        return {};
    // The count is compared with what is left, not added to the start: the default count is the
    // largest number and would overflow.
    return text.sliced(start, std::min(count, text.size() - start)).toString();
}

QString SplitOff(QString &text, const QString &separator)
{
    // An empty separator would be found at 0 and leave the text as long as before, so that a loop
    // over the parts would not end. It counts as missing. Otherwise "a;b;c" returns "a" and keeps
    // "b;c".
    const qsizetype position = separator.isEmpty() ? -1 : text.indexOf(separator);
    if (position < 0)
        return std::exchange(text, {});
    const QString part = text.first(position);
    text.remove(0, position + separator.size());
    return part;
}

// Reads a;"b;""c""" as the two fields a and b;"c". An empty line is one empty field, and each
// semicolon outside quotes starts another, so empty fields at the end are kept.
QStringList separatedFields(QStringView line)
{
    QStringList fields = {QString()};
    bool isQuoted = false;
    for (qsizetype i = 0; i < line.size(); ++i) {
        const QChar character = line.at(i);
        const bool isDoubled = isQuoted && line.sliced(i).startsWith(u"\"\"");
        // A quote opens a field only at its start; within an unquoted one, as in 5" pipe, it is a
        // character like others.
        if (character == '"' && !isDoubled && (isQuoted || fields.last().isEmpty())) {
            isQuoted = !isQuoted;
        } else if (character == ';' && !isQuoted) {
            fields << QString();
        } else {
            fields.last() += character;
            // Steps over the second quote of a pair, which would otherwise close the field.
            i += isDoubled;
        }
    }
    return fields;
}

std::optional<int> toInteger(QStringView text)
{
    const bool negative = text.startsWith(u'-');
    if (negative || text.startsWith(u'+'))
        text = text.sliced(1);
    const bool hexadecimal = text.startsWith(u"0x", Qt::CaseInsensitive);
    if (hexadecimal)
        text = text.sliced(2);

    const auto isDigit = [hexadecimal](QChar c) {
        return (c >= u'0' && c <= u'9') ||
               (hexadecimal && ((c >= u'a' && c <= u'f') || (c >= u'A' && c <= u'F')));
    };
    // Qt's conversion would also take blanks and a second sign, so "- 5" and "--5" are refused
    // here. An empty text passes, but fails in the conversion.
    if (!std::all_of(text.begin(), text.end(), isDigit))
        return std::nullopt;

    bool ok = false;
    const qlonglong size = text.toLongLong(&ok, hexadecimal ? 16 : 10);
    // The sign comes before the range check, so that -2147483648 fits while 2147483648 doesn't.
    // "-0x1F" is -31.
    const qlonglong number = negative ? -size : size;
    if (!ok || number != int(number))
        return std::nullopt;
    return int(number);
}
