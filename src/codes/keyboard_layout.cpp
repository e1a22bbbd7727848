#include "keyboard_layout.h"

bool RusLayoutToLatin(QString &text)
{
    // Letter and key stand at the same place. The quotation mark is on the key of the upper-case Э
    // in some layouts.
    static const QString russian = u"йцукенгшщзхъфывапролджэячсмитьбюё\u201D"
                                   u"ЙЦУКЕНГШЩЗХЪФЫВАПРОЛДЖЭЯЧСМИТЬБЮЁ"_qs;
    static const QString latin = u"qwertyuiop[]asdfghjkl;'zxcvbnm,.`\""
                                 u"QWERTYUIOP{}ASDFGHJKL:\"ZXCVBNM<>~"_qs;
    bool changed = false;
    for (QChar &c : text) {
        const qsizetype place = russian.indexOf(c);
        if (place < 0)
            continue;
        c = latin.at(place);
        changed = true;
    }
    return changed;
}
