/*
 * Turns the bytes of a УПД file into text and text back into bytes. Reading tells the encoding
 * from the bytes and pays no heed to the declaration. Writing first puts the declaration right,
 * then encodes, and encodes a second time with character references only when the first pass lost
 * something.
 */
#include "upd_text.h"

#include "text.h"

#include <QRegularExpression>

namespace
{
const QString declaration = R"(<?xml version="1.0" encoding="windows-1251"?>)";

bool isLost(QChar character, char byte)
{
    return byte == '?' && character != '?';
}

QString withReferences(const QString &text)
{
    QString result;
    // Goes by whole code points, so a surrogate pair gives one reference: U+1F600 becomes
    // &#128512;.
    for (const char32_t character : text.toUcs4()) {
        const QString one = QString::fromUcs4(&character, 1);
        if (isLost(one.front(), toWindows1251(one).front()))
            result += "&#" + QString::number(uint(character)) + ';';
        else
            result += one;
    }
    return result;
}

QString declared(const QString &text)
{
    static const QRegularExpression pattern(R"(\A\s*<\?xml\s[^>]*\?>)");
    static const QRegularExpression isRight(R"(\A<\?xml[^>]*encoding=["']windows-1251["'])",
                                            QRegularExpression::CaseInsensitiveOption);
    if (isRight.match(text).hasMatch())
        return text;
    // The pattern also takes white space in front, so a right declaration after a blank line is
    // replaced too and then stands first.
    const QRegularExpressionMatch wrong = pattern.match(text);
    return wrong.hasMatch() ? declaration + text.sliced(wrong.capturedLength())
                            : declaration + '\n' + text;
}
} // namespace

QString updText(const QByteArray &file)
{
    const std::optional<QString> text = fromUtf8(file);
    if (!text)
        return fromWindows1251(file);
    // A byte order mark left in front would hide the declaration from declared(), which would then
    // add a second one.
    return text->startsWith(QChar(QChar::ByteOrderMark)) ? text->sliced(1) : *text;
}

QByteArray updFile(const QString &text)
{
    const QString whole = declared(text);
    const QByteArray bytes = toWindows1251(whole);
    // Two units of a character beyond the basic plane become one byte.
    const bool isComplete =
        bytes.size() == whole.size() &&
        std::equal(bytes.begin(), bytes.end(), whole.begin(),
                   [](char byte, QChar character) { return !isLost(character, byte); });
    return isComplete ? bytes : toWindows1251(withReferences(whole));
}
