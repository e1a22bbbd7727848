#include "pasted_codes.h"

#include "check_digits.h"
#include "code_field.h"
#include "ean_bars.h"
#include "marking_code.h"
#include "terminal_line.h"

#include <QRegularExpression>

#include <algorithm>

namespace
{
/// What a word can be, the surest last.
enum class Likeness { None, Ean, LongText, Package, Goods };

Likeness likenessOf(const QString &word)
{
    static const QRegularExpression goods("^01[0-9]{14}21.");
    static const QRegularExpression package("^(00)?[0-9]{18}$");
    if (goods.match(word).hasMatch())
        return Likeness::Goods;
    if (package.match(word).hasMatch())
        return Likeness::Package;
    const auto isOfCodes = [](QChar c) { return c == GS || isGs1Character(c); };
    if (word.size() >= SsccLength && std::all_of(word.begin(), word.end(), isOfCodes))
        return Likeness::LongText;
    return isEan13(word) ? Likeness::Ean : Likeness::None;
}

/// With plain blanks and line ends, and codes without the form in which labels show them: brackets
/// around the keys of their groups, and these apart.
QString withoutForm(QString text)
{
    text.replace("\r\n", "\n");
    text.removeIf([](QChar c) { return c.category() == QChar::Other_Format; }); // nobody sees them
    for (QChar &c : text) {
        if (c == u'\r' || c == QChar::LineSeparator || c == QChar::ParagraphSeparator)
            c = u'\n';
        else if (c.isSpace() && c != u'\n' && c != u'\t')
            c = u' ';
    }
    static const QRegularExpression goods(R"((^|[\s;,"])\(01\)\s*([0-9]{14})\s*\(21\)\s*)");
    static const QRegularExpression checkPart(R"(\s*\((9[1-3])\)\s*)");
    static const QRegularExpression package(R"((^|[\s;,"])\(00\)(?= ?[0-9]))");
    // The check part has a cell of its own in what this program copies.
    static const QRegularExpression nextCell(R"([ \t]+(?=\x1D))");
    if (text.contains(goods)) {
        text.replace(goods, R"(\101\221)");
        text.replace(checkPart, GS + QString("\\1"));
    }
    return withWrittenSeparators(text.replace(package, "\\1")).replace(nextCell, {});
}

/// All that may be a code in the cell of a sheet.
QStringList wordsIn(const QString &cell)
{
    const QString number = QString(cell).remove(u' '); // people write it in groups
    if (likenessOf(number) == Likeness::Package || likenessOf(number) == Likeness::Ean)
        return {number};
    static const QRegularExpression separator("[;,]");
    QStringList words;
    for (const QString &word : cell.split(u' ', Qt::SkipEmptyParts)) {
        words << terminalCode(word);
        if (likenessOf(words.last()) == Likeness::Goods)
            continue; // which may have such characters itself
        for (const QString &field : word.split(separator)) {
            if (field != words.last() && IsDigits(field))
                words << field;
        }
    }
    return words;
}

/// None when there is nothing like a code.
QStringList codesIn(const QString &line)
{
    QStringList codes;
    Likeness surest = Likeness::Ean;
    for (const QString &cell : line.split(u'\t')) {
        for (const QString &word : wordsIn(cell)) {
            const Likeness likeness = likenessOf(word);
            if (likeness > surest)
                codes.clear();
            if (likeness >= surest)
                codes << word;
            surest = std::max(surest, likeness);
        }
    }
    return codes;
}
} // namespace

QStringList pastedCodes(const QString &text)
{
    QStringList codes;
    QStringList lines;
    bool isAnyKnown = false;
    for (const QString &line : withoutForm(text).split(u'\n')) {
        const QStringList found = codesIn(line);
        const QString shown = line.trimmed();
        isAnyKnown = isAnyKnown || !found.isEmpty();
        if (!found.isEmpty())
            codes << found;
        else if (isAnyKnown || shown.isEmpty()) // else a title
            codes << QString();
        if (!shown.isEmpty())
            lines << shown;
    }
    while (!codes.isEmpty() && codes.last().isEmpty())
        codes.removeLast();
    return isAnyKnown ? codes : lines;
}
