/*
 * Spoils a sample in random ways, so that a reader meets inputs that are nearly right. Each call
 * makes one to four faults, one upon the other, and every choice is drawn from the caller's
 * generator. After each fault the bytes are cut to one mebibyte, which keeps repeated growth in
 * bounds.
 */
#include "damaged_bytes.h"

#include <QByteArrayList>

namespace
{
constexpr int largest = 1 << 20;

// From 0 to limit - 1. An empty range gives 0 instead of a division by zero, so callers may pass
// the size of empty bytes.
int below(qsizetype limit, std::mt19937 &random)
{
    return limit <= 0 ? 0 : int(random() % quint64(limit));
}

/// What readers are known to stumble over.
QByteArray oddity(std::mt19937 &random)
{
    // The null byte is made by size and character, as a literal would end before it.
    static const QByteArrayList oddities = {"",
                                            "0",
                                            "-1",
                                            "1e308",
                                            "99999999999999999999",
                                            "2147483647",
                                            "-2147483648",
                                            "NaN",
                                            "<",
                                            "&",
                                            "&#0;",
                                            "\"",
                                            "]]>",
                                            "\\u001d",
                                            "\x1D",
                                            "\r\n",
                                            ";",
                                            "\t",
                                            "\xFF\xFE",
                                            "\xD0",
                                            "_x001D_",
                                            "%s%n",
                                            "()",
                                            "\\",
                                            "/../",
                                            QByteArray(1, '\0'),
                                            QByteArray(4, '\xFF')};
    return oddities.at(below(oddities.size(), random));
}

/// Lists in lists, or elements in elements, each with its end.
QByteArray nest(std::mt19937 &random)
{
    // At most 131071 levels of 7 bytes, <a> and </a>, which is 917497 bytes and still below the
    // largest size.
    const int depth = below(largest / 8, random);
    return random() % 2 ? QByteArray("[").repeated(depth) + QByteArray("]").repeated(depth)
                        : QByteArray("<a>").repeated(depth) + QByteArray("</a>").repeated(depth);
}

void damageOnce(QByteArray &bytes, std::mt19937 &random)
{
    const int place = below(bytes.size(), random);
    // At most 199 bytes, and always short of the end: with 10 bytes left after place, the length
    // is 0 to 9.
    const int length = below(qMin<qsizetype>(bytes.size() - place, 1 + below(200, random)), random);
    switch (below(9, random)) {
    case 0:
        bytes.truncate(place);
        break;
    case 1:
        bytes.remove(place, length);
        break;
    case 2:
        bytes.insert(below(bytes.size(), random), bytes.mid(place, length));
        break;
    case 3:
        // There is no byte to change in empty input, and indexing it would be out of bounds.
        if (!bytes.isEmpty())
            bytes[place] = char(random());
        break;
    case 4:
        bytes.insert(place, oddity(random));
        break;
    case 5: { // a number
        // Takes the first digits at or after place: in a12b from place 0, 12 is replaced. Without
        // digits the oddity goes to the end.
        qsizetype begin = place;
        while (begin < bytes.size() && !isdigit(quint8(bytes.at(begin))))
            ++begin;
        qsizetype end = begin;
        while (end < bytes.size() && isdigit(quint8(bytes.at(end))))
            ++end;
        bytes.replace(begin, end - begin, oddity(random));
        break;
    }
    case 6: { // as deep or as long as it gets
        // The copies come to about 128 KiB at most: a part of 4 bytes and a draw of 100 give 1 +
        // 100 / 4 = 26 copies.
        const QByteArray part = bytes.mid(place, 1 + below(12, random));
        if (!part.isEmpty())
            bytes.insert(place, part.repeated(1 + below(largest / 8, random) / part.size()));
        break;
    }
    case 7: { // where a value or an element may stand
        qsizetype end = place;
        while (end < bytes.size() && !QByteArrayView(":[>").contains(bytes.at(end)))
            ++end;
        const QByteArray deep = nest(random);
        // A comma keeps a list well formed: [1] becomes [[[]],1], while [] needs none and becomes
        // [[[]]].
        const bool isFollowed = bytes.mid(end + 1, 1) != "]" && deep.startsWith('[');
        bytes.insert(qMin(end + 1, bytes.size()), isFollowed ? deep + "," : deep);
        break;
    }
    default:
        bytes.replace(place, length, oddity(random));
        break;
    }
    bytes.truncate(largest);
}
} // namespace

QByteArray damaged(QByteArray bytes, std::mt19937 &random)
{
    for (int faults = 1 + below(4, random); faults > 0; --faults)
        damageOnce(bytes, random);
    return bytes;
}
