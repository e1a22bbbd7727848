#include "document_codes.h"

#include "escaping.h"
#include "json.h"
#include "text.h"
#include "whole_file.h"

#include <QStringMatcher>

#include <algorithm>

namespace
{
using Codes = std::vector<QString>;

QString decoded(QStringView value)
{
    const QString text = trimmedText(value);
    return text.contains(u'&') ? XMLtoString(text) : text;
}

/// Where the mark stands; quicker than indexOf() for one that is never far away.
qsizetype nextMark(QStringView text, QStringView mark, qsizetype from)
{
    qsizetype at = text.indexOf(mark.front(), from);
    while (at >= 0 && !text.sliced(at).startsWith(mark))
        at = text.indexOf(mark.front(), at + 1);
    return at;
}

/// What stands between the two marks, at every place where they stand.
void collectBetween(QStringView text, QStringView begin, QStringView end, Codes &codes)
{
    const QStringMatcher next(begin);
    for (qsizetype at = next.indexIn(text); at >= 0; at = next.indexIn(text, at)) {
        at += begin.size();
        const qsizetype stop = nextMark(text, end, at);
        if (stop < 0)
            return;
        if (QString code = decoded(text.sliced(at, stop - at)); !code.isEmpty())
            codes.push_back(std::move(code));
        at = stop;
    }
}

/// SSCCs of transport packages: 18 digits, also where they are written with "00" in front.
void collectSscc(QStringView text, Codes &codes)
{
    const auto first = codes.size();
    collectBetween(text, u"ИдентТрансУпак=\"", u"\"", codes);
    for (auto code = codes.begin() + qsizetype(first); code != codes.end(); ++code)
        *code = code->size() == 20 && code->startsWith("00")
                    ? code->sliced(2)
                    : code->first(qMin<qsizetype>(18, code->size()));
}

/// The documents name codes as "<ki>code</ki>" or in CDATA sections of various elements.
void collectFromDocument(QStringView text, Codes &codes)
{
    constexpr QStringView elementTag = u"<ki>";
    constexpr QStringView sectionTag = u"[CDATA[";

    qsizetype element = text.indexOf(elementTag);
    qsizetype section = text.indexOf(sectionTag);
    while (element >= 0 || section >= 0) {
        if (section < 0 || (element >= 0 && element < section)) {
            const qsizetype begin = element + elementTag.size();
            const qsizetype end = text.indexOf(u"</ki>", begin);
            if (end < 0)
                return;
            if (section < 0 || end < section) // else the code is in the section
                codes.push_back(decoded(text.sliced(begin, end - begin)));
            element = text.indexOf(elementTag, end);
        } else {
            const qsizetype begin = section + sectionTag.size();
            const qsizetype end = text.indexOf(u"]]>", begin);
            if (end < 0)
                return;
            codes.push_back(trimmedText(text.sliced(begin, end - begin)).left(IdentifierLength));
            section = text.indexOf(sectionTag, end);
        }
    }
}

QStringList rowOfText(const QString &code)
{
    return rowOf(code.size() <= IdentifierLength ? MarkingCode{code, {}}
                                                 : splitAfterIdentifier(code));
}
} // namespace

void importXml(CodeImport &import, const std::vector<QString> &texts, const CodeProgress &progress)
{
    Codes transportPackages;
    Codes groupPackages;
    Codes goods;
    for (const QString &text : texts) {
        if (text.contains(" КНД=\"1115131\"")) {
            collectSscc(text, transportPackages);
            collectBetween(text, u"<НомУпак>", u"</НомУпак>", groupPackages);
            collectBetween(text, u"<КИЗ>", u"</КИЗ>", goods);
        } else {
            collectFromDocument(text, goods);
        }
        if (!QStringView(text).trimmed().endsWith(u'>'))
            import.warning = "Документ обрывается: возможно, файл получен не полностью";
    }
    Codes &all = transportPackages;
    for (Codes *more : {&groupPackages, &goods})
        all.insert(all.end(), std::make_move_iterator(more->begin()),
                   std::make_move_iterator(more->end()));
    appendRows(import, all, progress, rowOfText);
    if (all.empty())
        import.error = "В выбранном файле отсутствуют коды маркировки";
}

void importJson(CodeImport &import, const QStringList &fileNames, const CodeProgress &progress)
{
    Codes codes;
    for (const QString &fileName : fileNames) {
        std::optional<QByteArray> bytes = readWholeFile(fileName);
        if (!bytes) {
            import.error = "Не удалось открыть файл " + fileName;
            return;
        }
        if (bytes->startsWith("\xEF\xBB\xBF"))
            bytes->remove(0, 3);
        const std::optional<Json> answer = parseJson(*bytes);
        if (!answer) {
            import.error = "Не удалось разобрать json в файле " + fileName;
            return;
        }
        const Json &list = memberOf(*answer, "sntins");
        if (!list.is_array())
            continue;
        codes.reserve(codes.size() + list.size());
        for (const Json &code : list)
            codes.push_back(textOf(code));
    }
    appendRows(import, codes, progress, [](const QString &code) {
        return rowOfText(code.startsWith(FNC1) ? code.sliced(1) : code);
    });
}
