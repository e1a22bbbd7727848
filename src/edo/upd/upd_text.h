#pragma once

#include <QByteArray>
#include <QString>

// УПД files are windows-1251. Marketplaces and other programs also make them in UTF-8, whatever
// their declaration says.

QString updText(const QByteArray &file);

/// The file with the text: exactly one declaration, which names windows-1251. Characters that the
/// code page lacks become character references.
QByteArray updFile(const QString &text);
