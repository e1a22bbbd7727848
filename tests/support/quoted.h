#pragma once

#include <QByteArray>

/// JSON as tests write it down: 'name':'value'. (Qt's moc stumbles over quotes in raw strings.)
inline QByteArray quoted(QByteArray text)
{
    return text.replace('\'', '"');
}
