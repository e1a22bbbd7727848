#include "terminal_line.h"

#include "code_field.h"
#include "marking_code.h"

namespace
{
/// GTIN and the signs of it and of the serial number are as many digits as a package code has.
bool isOfGoods(QStringView text)
{
    constexpr qsizetype shortestCode = 24;
    return text.size() >= shortestCode && text.startsWith(u"01") &&
           text.sliced(16).startsWith(u"21");
}

QString withoutQuotes(QStringView field)
{
    field = field.sliced(1);
    if (field.endsWith(u'"'))
        field.chop(1);
    return field.toString().replace(u"\"\""_qs, u"\""_qs);
}
} // namespace

QString terminalCode(QStringView line)
{
    line = withoutMarker(line);
    // A package's code is followed by the number of its pieces. Serial numbers may hold a
    // semicolon, so that the codes of goods don't end at the first one.
    const qsizetype semicolon = line.indexOf(u';');
    if (semicolon >= 0 && !isOfGoods(line) && !toSscc20(line.first(semicolon)).isEmpty())
        return line.first(semicolon).toString();

    QStringView field = codeField(line);
    if (const qsizetype tab = field.indexOf(u'\t'); tab >= 0)
        field.truncate(tab);
    field = field.trimmed();
    const QString code = field.startsWith(u'"') ? withoutQuotes(field) : field.toString();
    if (!code.startsWith(u'('))
        return code;
    const QString bare = withoutBrackets(code);
    return codeField(bare).toString();
}
