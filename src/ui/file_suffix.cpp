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
    if (suffix.isEmpty() || fileName.isEmpty())
        return fileName;
    // What is inside follows the chosen file type: a workbook called "codes.csv" opens nowhere.
    const auto isWorkbook = [](const QString &name) {
        return name.endsWith("xlsx", Qt::CaseInsensitive);
    };
    if (hasSuffix.match(fileName).hasMatch() && isWorkbook(fileName) == isWorkbook(suffix))
        return fileName;
    return fileName.endsWith('.') ? fileName + suffix : fileName + "." + suffix;
}
