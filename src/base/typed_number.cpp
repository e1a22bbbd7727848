/*
 * Brings typed numbers to digits with a comma. Blanks go first, then one expression looks for a
 * single number among words; plainAmount() settles thousands and dashes in between. What can't be
 * read as one number is returned as typed, blanks included.
 */
#include "typed_number.h"

#include <QRegularExpression>

#include <algorithm>

namespace
{
/// Zero-width characters count as blanks, too.
QString withoutBlanks(QString text)
{
    return text.removeIf([](QChar character) {
        return character.isSpace() || character.category() == QChar::Other_Format;
    });
}

/// Nothing when there is no single number in the text.
std::optional<QString> onlyNumber(const QString &text)
{
    // Words may stand around it, and between roubles and kopecks: "4500 руб. 50 коп."
    static const QRegularExpression number(
        R"(\A(?:[^0-9]*[^0-9.,–−-][.,]?)?([0-9]+|\A(?=[.,]))(?:[^0-9.,–−-]*([.,])([0-9]*))?[^0-9]*\z)");
    const QRegularExpressionMatch match = number.match(text);
    // "4500руб.50коп." gives "4500,50". The point of "10шт." is taken for a separator, too, and
    // gives "10,".
    if (match.hasMatch())
        return match.captured(1) + (match.capturedLength(2) > 0 ? ',' + match.captured(3) : "");
    const auto isDigit = [](QChar character) { return character.isDigit(); };
    return std::any_of(text.begin(), text.end(), isDigit) ? std::nullopt : std::optional(QString());
}
} // namespace

QString plainNumber(const QString &typed)
{
    return onlyNumber(withoutBlanks(typed)).value_or(typed);
}

QString plainAmount(const QString &typed)
{
    // "4.500,50", "4,500.50", "1,234,567" and "4.500": no price has three digits of kopecks.
    static const QRegularExpression thousands(
        R"((?<![0-9.,])[1-9][0-9]{0,2}(?:(?:\.[0-9]{3})+(?![0-9.])|(?:,[0-9]{3}){2,}(?![0-9.,])|(?:,[0-9]{3})+(?=[.,])))");
    static const QRegularExpression dash(R"((?<=[0-9])[-–—=](?=[0-9]{0,2}[^0-9]*\z))");
    // Thousands must be joined before onlyNumber() sees them: it would read "4.500" as "4,500". A
    // single group behind a comma, as in "4,500", stays a fraction.
    QString text = withoutBlanks(typed);
    if (const QRegularExpressionMatch match = thousands.match(text); match.hasMatch())
        text.replace(match.capturedStart(), match.capturedLength(),
                     match.captured().remove('.').remove(','));
    return onlyNumber(text.replace(dash, ",")).value_or(typed);
}

std::optional<int> toCount(const QString &typed)
{
    // The zeros may be missing, since "10 шт." arrives as "10,". Without a match the capture is
    // empty and toInt() fails, as it does for a number too big.
    static const QRegularExpression count(R"(\A([0-9]+)(?:,0*)?\z)");
    bool fits = false;
    const int pieces = count.match(plainNumber(typed)).captured(1).toInt(&fits);
    return fits ? std::optional(pieces) : std::nullopt;
}
