#include "keyboard_layout.h"

#include <algorithm>

namespace
{
/// Letters and what becomes of them, at the same place.
struct Letters {
    QStringView russian;
    QStringView latin;

    bool has(QChar c) const { return russian.contains(c); }
};

/// What the keys give. The quotation mark is on the key of the upper-case Э in some layouts.
constexpr Letters onKeys = {u"йцукенгшщзхъфывапролджэячсмитьбюё\u201D"
                            u"ЙЦУКЕНГШЩЗХЪФЫВАПРОЛДЖЭЯЧСМИТЬБЮЁ",
                            u"qwertyuiop[]asdfghjkl;'zxcvbnm,.`\""
                            u"QWERTYUIOP{}ASDFGHJKL:\"ZXCVBNM<>~"};
constexpr Letters lookingAlike = {u"АВЕКМНОРСТУХаеорсух", u"ABEKMHOPCTYXaeopcyx"};

bool isLatin(QChar c)
{
    return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z');
}

/// Nobody changes the layout within a code: beside Latin letters, Russian ones came from a text
/// that somebody wrote down by eye.
bool isWrittenByEye(QStringView text, QStringView otherPart)
{
    return (std::any_of(text.begin(), text.end(), isLatin) ||
            std::any_of(otherPart.begin(), otherPart.end(), isLatin)) &&
           std::all_of(text.begin(), text.end(),
                       [](QChar c) { return !onKeys.has(c) || lookingAlike.has(c); });
}
} // namespace

bool RusLayoutToLatin(QString &text, QStringView otherPart)
{
    const Letters &letters = isWrittenByEye(text, otherPart) ? lookingAlike : onKeys;
    bool changed = false;
    for (QChar &c : text) {
        const qsizetype place = letters.russian.indexOf(c);
        if (place < 0)
            continue;
        c = letters.latin.at(place);
        changed = true;
    }
    return changed;
}
