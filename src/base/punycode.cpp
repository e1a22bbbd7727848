/*
 * Turns host name labels with characters from 0x80 up into Punycode and leaves the others alone.
 * PunycodeEncode() copies the ASCII characters first, then takes the other values in ascending
 * order and writes for each occurrence how far a decoder must count before inserting it.
 * PunycodeAdapt() sets the bias anew after each number, to keep the following ones short.
 */
#include "punycode.h"

#include <QStringList>

#include <algorithm>

namespace
{
// The encoding of RFC 3492 and the names of its parameters.
constexpr quint64 base = 36;
constexpr quint64 tmin = 1;
constexpr quint64 tmax = 26;
constexpr quint64 skew = 38;
constexpr quint64 damp = 700;
constexpr quint64 initialBias = 72;
constexpr char16_t firstNonBasic = 0x80;

char PunycodeDigit(quint64 value)
{
    return char(value < 26 ? 'a' + value : '0' + value - 26);
}

quint64 PunycodeAdapt(quint64 delta, quint64 handled, bool firstTime)
{
    delta /= firstTime ? damp : 2;
    delta += delta / handled;
    quint64 k = 0;
    for (; delta > (base - tmin) * tmax / 2; k += base)
        delta /= base - tmin;
    return k + base * delta / (delta + skew);
}

QString variableLengthInteger(quint64 number, quint64 bias)
{
    QString digits;
    for (quint64 k = base;; k += base) {
        const quint64 threshold = k <= bias ? tmin : std::min(k - bias, tmax);
        // A digit below the threshold ends the number, so numbers can follow each other without
        // separators.
        if (number < threshold)
            return digits + PunycodeDigit(number);
        digits += PunycodeDigit(threshold + (number - threshold) % (base - threshold));
        number = (number - threshold) / (base - threshold);
    }
}

QString PunycodeEncode(const QString &label)
{
    QString result;
    std::copy_if(label.begin(), label.end(), std::back_inserter(result),
                 [](QChar c) { return c < firstNonBasic; });
    const qsizetype basicCount = result.size();
    if (basicCount > 0)
        result += '-';

    quint64 next = firstNonBasic;
    quint64 delta = 0;
    quint64 bias = initialBias;
    qsizetype handled = basicCount;
    while (handled < label.size()) {
        // While characters are left to handle, at least one of them is not below next, so the
        // search finds a real one.
        quint64 smallest = 0xFFFF;
        for (const QChar c : label) {
            if (c.unicode() >= next)
                smallest = std::min<quint64>(smallest, c.unicode());
        }
        // In "bücher" five letters are ASCII and ü is 252, so delta becomes (252 - 128) * 6 = 744.
        // The b before ü makes it 745, written as "kva": the result is "bcher-kva".
        delta += (smallest - next) * (handled + 1);
        next = smallest;
        for (const QChar c : label) {
            if (c.unicode() < next)
                ++delta;
            if (c.unicode() != next)
                continue;
            result += variableLengthInteger(delta, bias);
            bias = PunycodeAdapt(delta, handled + 1, handled == basicCount);
            delta = 0;
            ++handled;
        }
        ++delta;
        ++next;
    }
    return result;
}
} // namespace

QString HostToPunycode(const QString &host)
{
    QStringList labels = host.split('.');
    for (QString &label : labels) {
        if (std::any_of(label.cbegin(), label.cend(), [](QChar c) { return c >= firstNonBasic; }))
            label = "xn--" + PunycodeEncode(label);
    }
    return labels.join('.');
}
