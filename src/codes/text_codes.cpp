#include "text_codes.h"

#include <algorithm>

namespace
{
constexpr QStringView kAcceptanceMark = u"Acceptance_Gondavel";
constexpr QStringView kEscapedSeparator = u"\\u001d";

/// A line as csv writes it: when it begins with a quote, the quotes inside are doubled.
struct Unquoted {
    QString text;
    bool wasQuoted;
};

Unquoted unquoted(QStringView line)
{
    if (!line.startsWith(u'"'))
        return {line.toString(), false};
    return {line.sliced(1).toString().replace("\"\"", "\""), true};
}

QString withoutLastQuote(const Unquoted &line)
{
    return line.wasQuoted && line.text.endsWith(u'"') ? line.text.chopped(1) : line.text;
}

void setProductTitles(CodeImport &import)
{
    import.titles << "Наименование (Pr3)"
                  << "Код товара (GTIN)";
}

/// Code, GTIN and product name with tabs between them.
QStringList productRow(const Unquoted &line)
{
    const QStringView text = line.text;
    const qsizetype codeEnd = text.indexOf(u'\t');
    if (codeEnd < 0)
        return rowOf(splitAfterIdentifier(withoutLastQuote(line))) << QString() << QString();

    QStringView code = text.first(codeEnd);
    if (line.wasQuoted && code.endsWith(u'"'))
        code.chop(1);
    const QStringView rest = text.sliced(codeEnd + 1);
    const qsizetype gtinEnd = rest.indexOf(u'\t');
    const QStringView gtin = gtinEnd < 0 ? rest : rest.first(gtinEnd);
    const QStringView name = gtinEnd < 0 ? QStringView() : rest.sliced(gtinEnd + 1);
    return rowOf(splitAfterIdentifier(code)) << name.toString() << gtin.toString();
}

/// The code in a line that begins with the code's GTIN.
QStringView atolCode(QStringView line, qsizetype gtinLength)
{
    const QStringView rest = line.sliced(gtinLength);
    const qsizetype gtin = rest.indexOf(line.first(gtinLength));
    return gtin < 2 ? line : rest.sliced(gtin - 2);
}

QString withoutBrackets(QString code)
{
    if (!code.startsWith(u'('))
        return code;
    for (const auto &[index, bracket] : {std::pair(21, u')'), {18, u'('}, {3, u')'}}) {
        if (index < code.size() && code.at(index) == bracket)
            code.remove(index, 1);
    }
    return code.sliced(1);
}
} // namespace

CodeProducer producerOf(const std::vector<QStringView> &lines)
{
    const QStringView longest =
        *std::max_element(lines.begin(), lines.end(),
                          [](QStringView a, QStringView b) { return a.size() < b.size(); });
    constexpr qsizetype kGtinLength = 14;
    if (longest.count(GS) == 2 && longest.size() > kGtinLength &&
        longest.sliced(kGtinLength).contains(longest.first(kGtinLength)))
        return CodeProducer::Atol;
    if (longest.count(u'\t') == 2)
        return longest.count(kEscapedSeparator) == 2 ? CodeProducer::OneC : CodeProducer::Kontur;
    return CodeProducer::Station;
}

bool isAcceptanceList(const std::vector<QStringView> &lines)
{
    return !lines.empty() && lines.front().contains(kAcceptanceMark);
}

void importStation(CodeImport &import, const CodeLines &text, const QString &groupCode,
                   const CodeProgress &progress)
{
    const bool hasFluids = groupCode == "autofluids";
    appendRows(import, text.lines, progress, [hasFluids](QStringView line) {
        MarkingCode code = splitStationCode(line);
        return rowOf(hasFluids ? splitFluidCode(std::move(code)) : std::move(code));
    });
}

void importAtol(CodeImport &import, const CodeLines &text, const CodeProgress &progress)
{
    appendRows(import, text.lines, progress, [](QStringView line) {
        const QStringView code = atolCode(line, qMin<qsizetype>(14, line.size()));
        const bool isQuoted = code.data() > line.data() && code.data()[-1] == u'"';
        if (!isQuoted)
            return rowOf(splitAfterIdentifier(code));
        return rowOf(
            splitAfterIdentifier(withoutLastQuote({code.toString().replace("\"\"", "\""), true})));
    });
}

void importKontur(CodeImport &import, const CodeLines &text, const CodeProgress &progress)
{
    setProductTitles(import);
    appendRows(import, text.lines, progress,
               [](QStringView line) { return productRow(unquoted(line)); });
}

void importOneC(CodeImport &import, const CodeLines &text, const CodeProgress &progress)
{
    setProductTitles(import);
    appendRows(import, text.lines, progress, [](QStringView line) {
        const qsizetype start = line.indexOf(u'0');
        if (start < 0)
            return QStringList(); // a heading
        const bool isQuoted = start > 0 && line[start - 1] == u'"';
        QString code = line.sliced(start).toString();
        code.replace(kEscapedSeparator.toString(), QString(GS), Qt::CaseInsensitive);
        return productRow({code, isQuoted});
    });
}

void importPlatformOfd(CodeImport &import, const CodeLines &text, const CodeProgress &progress)
{
    appendRows(import, text.lines, progress, [](QStringView line) {
        if (!line.startsWith(u'"'))
            return rowOf(splitAfterIdentifier(line));
        QString code = line.sliced(1).toString();
        if (code.endsWith(u'"'))
            code.chop(1);
        return rowOf(splitAfterIdentifier(code.replace("\\\"", "\"")));
    });
}

void importExcel(CodeImport &import, const CodeLines &text, const CodeProgress &progress)
{
    appendRows(import, text.lines, progress, [](QStringView line) {
        if (!line.startsWith(u'"'))
            return rowOf(splitAfterIdentifier(line));
        return rowOf(splitAfterIdentifier(withoutLastQuote(unquoted(line))));
    });
}

void importOneCBracketed(CodeImport &import, const CodeLines &text, const CodeProgress &progress)
{
    appendRows(import, text.lines, progress, [](QStringView line) {
        return rowOf(splitAfterIdentifier(withoutBrackets(withoutLastQuote(unquoted(line)))));
    });
}

void importAcceptance(CodeImport &import, const CodeLines &text, const CodeProgress &progress)
{
    import.titles << QString() << "Описание товаров"
                  << "EAN-13";
    import.titles[2].clear();
    import.hiddenColumns = {2, 3};
    appendRows(import, text.lines, progress, [](QStringView line) {
        if (line.contains(kAcceptanceMark))
            return QStringList();
        QStringList row(6);
        constexpr qsizetype kIdentifierLength = 31;
        if (line.indexOf(u';') != kIdentifierLength)
            return row;
        const QStringView rest = line.sliced(kIdentifierLength + 1);
        const qsizetype separator = rest.indexOf(u';');
        row[1] = line.first(kIdentifierLength).toString();
        row[4] = (separator < 0 ? rest : rest.first(separator)).toString();
        if (separator >= 0)
            row[5] = rest.sliced(separator + 1).toString();
        return row;
    });
}
