#include "escaping.h"

#include "text.h"

QString EscapeQuotes(QString text)
{
    return text.replace('"', "\\\"");
}

QString PercentEncode(QString text)
{
    static const QString encoded = R"(%!\"&'*+-./_,:;=<>?())";
    QString result;
    result.reserve(text.size() * 2);
    for (const QChar c : text) {
        if (encoded.contains(c))
            result += '%' + QString::number(c.unicode(), 16).toUpper();
        else
            result += c;
    }
    return result;
}

QString SafeFileName(QString text)
{
    for (QChar &c : text) {
        if (c == '\\' || c == '/')
            c = '-';
        else if (c == ':')
            c = '_';
        else if (containsText(u"*?\"<>+|%!@", QStringView(&c, 1)))
            c = ' ';
    }
    return trimmedText(text);
}

QString XMLtoString(QString text)
{
    // Services send texts that were encoded twice; this order undoes most of that.
    static const std::pair<const char *, const char *> entities[] = {
        {"&lt;", "<"},  {"&#60;", "<"},  {"&gt;", ">"},  {"&#62;", ">"},   {"&amp;", "&"},
        {"&#38;", "&"}, {"&apos;", "'"}, {"&#39;", "'"}, {"&quot;", "\""}, {"&#34;", "\""},
    };
    for (const auto &[entity, character] : entities)
        text.replace(QLatin1String(entity), QLatin1String(character), Qt::CaseInsensitive);
    return text;
}

QString escapedForXml(const QString &text)
{
    return text.toHtmlEscaped().replace('\'', "&apos;");
}

QString WrapInfoLine(const QString &line)
{
    constexpr int width = 87;
    const QString indent(40, ' ');

    QString result = line.left(width);
    QString rest = line.mid(width);
    while (!rest.isEmpty()) {
        if (rest.startsWith(' '))
            rest.remove(0, 1);
        rest.prepend(indent);
        result += "\r\n" + rest.left(width);
        rest.remove(0, width);
    }
    return result;
}
