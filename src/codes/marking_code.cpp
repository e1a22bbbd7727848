#include "marking_code.h"

#include "check_digits.h"
#include "text.h"

#include <algorithm>

namespace
{
MarkingCode splitAt(QStringView text, qsizetype identifierLength)
{
    return {text.first(identifierLength).toString(), text.sliced(identifierLength).toString()};
}

bool has(QStringView text, qsizetype index, QStringView part)
{
    return index < text.size() && text.sliced(index).startsWith(part);
}

/// What follows the check part in a terminal's line (a count, a second reading) is cut off.
QString terminalCheckPart(QStringView part)
{
    if (has(part, 1, u"93"))
        return part.first(qMin<qsizetype>(7, part.size())).toString();
    if (has(part, 7, u"\x1D") && has(part, 53, u"="))
        return part.first(54).toString();
    if (has(part, 96, u"=="))
        return part.first(98).toString();
    return part.toString();
}

QString bareCheckPart(QStringView part)
{
    if (has(part, 51, u"="))
        return part.first(52).toString();
    if (has(part, 94, u"=="))
        return part.first(96).toString();
    return part.toString();
}
} // namespace

bool isGs1Character(QChar c)
{
    return c == u'!' || c == u'"' || c == u'_' || (c >= u'%' && c <= u'?') ||
           (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z');
}

QStringView withoutMarker(QStringView text)
{
    if (text.startsWith(FNC1))
        text = text.sliced(1);
    if (text.startsWith(GS))
        text = text.sliced(1);
    return text;
}

QString withoutBrackets(QStringView code)
{
    QString text;
    text.reserve(code.size());
    qsizetype begin = 1;
    for (const auto &[index, bracket] : {std::pair(3, u')'), {18, u'('}, {21, u')'}}) {
        if (index < code.size() && code[index] == bracket) {
            text += code.sliced(begin, index - begin);
            begin = index + 1;
        }
    }
    return text += code.sliced(begin);
}

MarkingCode splitAfterIdentifier(QStringView text)
{
    return splitAt(text, qMin(text.size(), IdentifierLength));
}

MarkingCode splitStationCode(QStringView text)
{
    const auto splitWhen = [text](bool condition, qsizetype identifierLength) {
        return splitAt(text, condition ? identifierLength : text.size());
    };
    switch (text.size()) {
    case 18:
    case 20:
        return splitAt(text, text.size());
    case 31:
        return splitWhen(text[24] == GS, 24);
    case 32:
        return splitWhen(text[25] == GS, 25);
    case 38:
        return splitWhen(text[31] == GS, 31);
    case 78:
        return splitAt(text, 24);
    case 83:
        return splitWhen(has(text, 31, u"91"), 31);
    case 85:
    case 129:
        return splitAt(text, 31);
    default:
        const qsizetype separator = text.indexOf(GS);
        return splitWhen(separator >= 0, separator);
    }
}

MarkingCode splitBareCode(QStringView text)
{
    const bool isCode = text.startsWith(u"01") && has(text, 16, u"21") && !text.contains(GS);
    for (const qsizetype identifierLength : {IdentifierLength, qsizetype(24)}) {
        if (isCode && has(text, identifierLength, u"91") && has(text, identifierLength + 6, u"92"))
            return splitAt(text, identifierLength);
    }
    return splitAt(text, text.size());
}

MarkingCode splitListedCode(QStringView text)
{
    MarkingCode code = splitStationCode(text);
    return code.checkPart.isEmpty() ? splitBareCode(text) : code;
}

MarkingCode splitFluidCode(MarkingCode code)
{
    const qsizetype length = code.identifier.size();
    if (!code.checkPart.isEmpty() || length > 23 || length == 13 || length == 14)
        return code;
    if (code.identifier.startsWith(u'0'))
        code.identifier.remove(0, 1);
    if (code.identifier.size() < 14)
        return code;
    const QChar separator = code.identifier.at(13);
    if (separator == u'\t' || separator == u' ' || separator == u';') {
        code.checkPart = code.identifier.sliced(14).trimmed();
        code.identifier.truncate(13);
    }
    return code;
}

MarkingCode splitScannedCode(QStringView text)
{
    text = withoutMarker(text);
    if (text.size() == 20)
        return {text.sliced(2).toString(), {}};
    MarkingCode code = splitAfterIdentifier(text);
    code.checkPart = withSeparators(code.checkPart);
    return code;
}

MarkingCode splitTerminalCode(QStringView text)
{
    if (const QString sscc = toSscc20(text); !sscc.isEmpty())
        return {sscc, {}};

    const qsizetype length = text.size();
    if (length == 20 || length == 24 || length == 25)
        return {text.toString(), {}};
    if (const qsizetype separator = text.indexOf(GS); separator >= 0)
        return {text.first(separator).toString(), terminalCheckPart(text.sliced(separator))};
    if (length == IdentifierLength)
        return {text.toString(), {}};

    if (!text.startsWith(u"01") || !has(text, 16, u"21"))
        return {};
    if (has(text, 31, u"91") && has(text, 37, u"92"))
        return {text.first(31).toString(), bareCheckPart(text.sliced(31))};
    if (has(text, 24, u"91") && has(text, 30, u"92"))
        return splitAt(text, 24);
    for (const qsizetype identifierLength : {31, 24, 25}) {
        if (has(text, identifierLength, u"93"))
            return splitAt(text.first(qMin(length, identifierLength + 6)), identifierLength);
    }
    return {text.toString(), {}};
}

QString packedIdentifier(QStringView text)
{
    const QString identifier = splitTerminalCode(text).identifier;
    return identifier.isEmpty() ? text.toString() : identifier;
}

QStringView withoutPdfPrefix(QStringView text)
{
    return text.isEmpty() || text.startsWith(u'0') ? text : text.sliced(1);
}

QString withSeparators(const QString &checkPart)
{
    constexpr qsizetype keyLength = 6;
    const bool hasFirst = checkPart.startsWith(GS);
    const QStringView groups = QStringView(checkPart).sliced(hasFirst ? 1 : 0);
    const QStringView key = groups.first(qMin(keyLength, groups.size()));
    const bool isKey = key.size() == keyLength &&
                       (key.startsWith(u"91") || key.startsWith(u"93")) &&
                       std::all_of(key.begin(), key.end(), isGs1Character);
    if (!isKey)
        return checkPart;
    const QStringView rest = groups.sliced(keyLength);
    const bool lacksSecond =
        !rest.isEmpty() && !rest.startsWith(GS) && (!hasFirst || rest.startsWith(u"92"));
    return GS + key.toString() + (lacksSecond ? QString(GS) : QString()) + rest.toString();
}

QString toSscc20(QStringView text)
{
    const bool hasIdentifier = text.size() == 20 && text.startsWith(u"00");
    if ((text.size() != 18 && !hasIdentifier) || !IsDigits(text))
        return {};
    const QStringView digits = text.last(18);
    if (digits.back() != CheckDigitGS1(digits.first(17)))
        return {};
    return "00" + digits.toString();
}

QString gtinOf(QStringView identifier)
{
    const QStringView code = trimmedView(identifier);
    if (isPackageCode(code))
        return {};
    if (code.size() == 13 || code.size() == 14)
        return code.toString().rightJustified(14, '0');
    // Those of tobacco packs begin with the bare GTIN.
    constexpr qsizetype tobaccoLength = 29;
    if (code.size() == tobaccoLength && code.sliced(16, 2) != u"21")
        return code.first(14).toString();
    return code.startsWith(u"01") ? cutText(code, 3, 14) : QString();
}

bool isPackageCode(QStringView identifier)
{
    const qsizetype length = trimmedView(identifier).size();
    return length == 18 || length == 20;
}
