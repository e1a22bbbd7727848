#include "file_name.h"

namespace
{
// A system's 255 bytes, less what the name of the temporary file needs while one is being written.
const qsizetype longestName = 255 - 7;

// What follows the last dot of a longer text is an extension only when it looks like one.
const qsizetype longestExtension = 16;

/// The text's beginning, as long as its UTF-8 has no more bytes than given.
QString beginning(const QString &text, qsizetype bytes)
{
    const QByteArray utf8 = text.toUtf8();
    if (utf8.size() <= bytes)
        return text;
    const auto isInsideCharacter = [&](qsizetype at) { return (utf8.at(at) & 0xC0) == 0x80; };
    while (bytes > 0 && isInsideCharacter(bytes))
        --bytes;
    return QString::fromUtf8(utf8.first(bytes));
}
} // namespace

QString checkedFileName(const QString &name)
{
    QString checked = name;
    for (QChar &character : checked) {
        if (character == '/' || character == '\\' || character.category() == QChar::Other_Control)
            character = '_';
    }
    if (checked.isEmpty() || checked == "." || checked == "..")
        return "_";

    if (checked.toUtf8().size() <= longestName)
        return checked;
    const qsizetype dot = checked.lastIndexOf('.');
    QString extension = dot > 0 ? checked.sliced(dot) : QString();
    if (extension.size() > longestExtension)
        extension.clear();
    const QString stem = checked.chopped(extension.size());
    return beginning(stem, longestName - extension.toUtf8().size()) + extension;
}
