#include "text_tags.h"

#include <QRegularExpression>

namespace
{
/// What the tag changes; its name is in small letters.
void apply(QTextCharFormat &format, const QString &name, const QString &colour)
{
    if (name == "b")
        format.setFontWeight(QFont::Bold);
    else if (name == "i")
        format.setFontItalic(true);
    else if (name == "u")
        format.setFontUnderline(true);
    else if (name == "strike")
        format.setFontStrikeOut(true);
    else if (name == "sub")
        format.setVerticalAlignment(QTextCharFormat::AlignSubScript);
    else if (name == "sup")
        format.setVerticalAlignment(QTextCharFormat::AlignSuperScript);
    else if (const QColor named(colour); named.isValid())
        format.setForeground(named);
}
} // namespace

TaggedText withoutTags(const QString &text)
{
    static const QRegularExpression tags(
        "<(/?)(b|i|u|strike|sub|sup|nowrap|font)(?:\\s+color\\s*=\\s*[\"']?([#\\w]+)[\"']?)?\\s*>",
        QRegularExpression::CaseInsensitiveOption);
    TaggedText result;
    QList<std::pair<QString, QTextCharFormat>> open = {{{}, {}}}; // each with those around it
    const auto append = [&](const QString &piece) {
        const QTextCharFormat &format = open.last().second;
        if (!piece.isEmpty() && !format.isEmpty())
            result.formats << QTextLayout::FormatRange{int(result.text.size()), int(piece.size()),
                                                       format};
        result.text += piece;
    };
    qsizetype from = 0;
    for (const QRegularExpressionMatch &tag : tags.globalMatch(text)) {
        append(text.sliced(from, tag.capturedStart() - from));
        from = tag.capturedEnd();
        const QString name = tag.captured(2).toLower();
        if (tag.capturedView(1).isEmpty()) {
            open << std::pair(name, open.last().second);
            apply(open.last().second, name, tag.captured(3));
        } else if (open.last().first == name) {
            open.removeLast();
        }
    }
    append(text.sliced(from));
    return result;
}
