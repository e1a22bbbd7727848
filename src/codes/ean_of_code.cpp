#include "ean_of_code.h"

#include "marking_code.h"
#include "text.h"

QString eanOf(QStringView identifier)
{
    constexpr qsizetype longestNumber = 16;
    const QStringView code = trimmedView(identifier);
    const bool isNumber = code.size() <= longestNumber;
    const QString gtin = isNumber ? code.toString() : gtinOf(code);
    return gtin.size() == 14 && gtin.startsWith('0') ? gtin.sliced(1) : gtin;
}
