#include "file_suffix.h"

#include <QRegularExpression>

QString suffixFor(const QString &filter, const QString &usual)
{
    static const QRegularExpression pattern(R"(\(\s*\*\.(\w+)\s*[);, ])");
    const QRegularExpressionMatch own = pattern.match(filter);
    return !usual.isEmpty() && own.hasMatch() ? own.captured(1) : usual;
}

QString withSuffix(const QString &fileName, const QString &suffix)
{
    static const QRegularExpression hasSuffix(R"([^/]\.(?=[0-9]*[A-Za-z])[A-Za-z0-9]{1,5}$)");
    if (suffix.isEmpty() || fileName.isEmpty() || hasSuffix.match(fileName).hasMatch())
        return fileName;
    return fileName.endsWith('.') ? fileName + suffix : fileName + "." + suffix;
}
