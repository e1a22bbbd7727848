#pragma once

#include "json.h"

// JSON as toBytes() writes it, several times faster for what documents consist of: short texts.

void appendJson(QByteArray &bytes, const QString &text);
void appendJson(QByteArray &bytes, const Json &json);

/// Writes an object of texts and numbers member by member, without any tree.
class JsonObjectText
{
public:
    /// The object is added to the bytes, and complete once this goes.
    explicit JsonObjectText(QByteArray &bytes);
    ~JsonObjectText() { m_bytes += '}'; }
    JsonObjectText(const JsonObjectText &) = delete;
    JsonObjectText &operator=(const JsonObjectText &) = delete;

    void add(const char *name, const QString &text);
    void add(const char *name, qint64 number);
    /// A value that is JSON already.
    void addJson(const char *name, const QByteArray &json);

private:
    void addName(const char *name);

    QByteArray &m_bytes;
    bool m_isEmpty = true;
};
