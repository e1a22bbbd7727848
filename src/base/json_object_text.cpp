/*
 * Appends JSON straight to a byte array. appendText() quotes and escapes, and both appendJson()
 * overloads pass texts to it. JsonObjectText frames members around them: the constructor opens the
 * brace, each add goes through addName() for comma and name, and the destructor closes the brace.
 * It holds the bytes by reference, so they must outlive it.
 */
#include "json_object_text.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace
{
void appendText(QByteArray &bytes, const char *text, qsizetype size)
{
    const char *const end = text + size;
    bool isPlain = true;
    bool hasControls = false;
    for (const char *character = text; character != end; ++character) {
        isPlain &= *character != '"' && *character != '\\';
        // Without the cast, UTF-8 bytes from 0x80 up would be negative where char is signed, and
        // count as controls.
        hasControls |= uchar(*character) < ' ';
    }
    // What needs more than a backslash is rare, and left to the library.
    if (hasControls) {
        bytes += toBytes(Json(std::string(text, std::size_t(size))));
        return;
    }
    bytes += '"';
    if (isPlain) {
        bytes.append(text, size);
        text = end;
    }
    while (text != end) {
        const char *special = std::find_if(
            text, end, [](char character) { return character == '"' || character == '\\'; });
        bytes.append(text, special - text);
        text = special;
        if (special != end) {
            bytes += '\\';
            bytes += *text++;
        }
    }
    bytes += '"';
}
} // namespace

void appendJson(QByteArray &bytes, const QString &text)
{
    const QByteArray utf8 = text.toUtf8();
    appendText(bytes, utf8.constData(), utf8.size());
}

void appendJson(QByteArray &bytes, const Json &json)
{
    if (const auto *text = json.get_ptr<const std::string *>()) {
        appendText(bytes, text->data(), qsizetype(text->size()));
        return;
    }
    if (!json.is_structured()) {
        bytes += toBytes(json);
        return;
    }
    bytes += json.is_array() ? '[' : '{';
    bool isFirst = true;
    for (const auto &[name, value] : json.items()) {
        if (!std::exchange(isFirst, false))
            bytes += ',';
        if (json.is_object()) {
            appendText(bytes, name.data(), qsizetype(name.size()));
            bytes += ':';
        }
        appendJson(bytes, value);
    }
    bytes += json.is_array() ? ']' : '}';
}

JsonObjectText::JsonObjectText(QByteArray &bytes)
    : m_bytes(bytes)
{
    m_bytes += '{';
}

void JsonObjectText::addName(const char *name)
{
    // Names go in unescaped, so they must hold no quotes, backslashes or control characters.
    m_bytes += std::exchange(m_isEmpty, false) ? "\"" : ",\"";
    m_bytes += name;
    m_bytes += "\":";
}

void JsonObjectText::add(const char *name, const QString &text)
{
    addName(name);
    appendJson(m_bytes, text);
}

void JsonObjectText::add(const char *name, qint64 number)
{
    addName(name);
    // The longest qint64, -9223372036854775808, takes 20 characters, so the conversion can't run
    // out of room and its error code needs no look.
    char digits[24];
    const auto written = std::to_chars(digits, digits + sizeof digits, number);
    m_bytes.append(digits, written.ptr - digits);
}

void JsonObjectText::addJson(const char *name, const QByteArray &json)
{
    addName(name);
    m_bytes += json;
}
