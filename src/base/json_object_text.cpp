#include "json_object_text.h"

#include <algorithm>

namespace
{
void appendText(QByteArray &bytes, const char *text, qsizetype size)
{
    // What needs more than a backslash is rare, and left to the library.
    if (std::any_of(text, text + size, [](char character) { return uchar(character) < ' '; })) {
        bytes += toBytes(Json(std::string(text, std::size_t(size))));
        return;
    }
    bytes += '"';
    const char *const end = text + size;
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
    if (!m_isEmpty)
        m_bytes += ',';
    m_isEmpty = false;
    m_bytes += '"';
    m_bytes += name;
    m_bytes += "\":";
}

void JsonObjectText::add(const char *name, const QString &text)
{
    addName(name);
    appendJson(m_bytes, text);
}

void JsonObjectText::addJson(const char *name, const QByteArray &json)
{
    addName(name);
    m_bytes += json;
}
