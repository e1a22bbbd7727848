#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

/// All bytes of a file, or nothing when it can't be read to its end.
std::optional<QByteArray> readWholeFile(const QString &fileName);

/// Puts the bytes in place of what the file had. When that fails, the file is as it was.
bool writeWholeFile(const QString &fileName, const QByteArray &bytes);
