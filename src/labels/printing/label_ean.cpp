/*
 * Reads the barcode settings of labels and does the arithmetic of EAN-13 numbers. A number is
 * handled as a body of 12 digits, and the check digit is computed anew whenever the body is
 * composed or advanced. The fault functions return a text for the user, or an empty one when the
 * number or column can be printed.
 */
#include "label_ean.h"

#include "check_digits.h"
#include "ean_bars.h"
#include "ini_file.h"
#include "text.h"

#include <algorithm>

namespace
{
constexpr int bodyDigits = 12;
} // namespace

QString labelEanSection(const QString &inn)
{
    return inn.isEmpty() ? QString("Sticker") : inn;
}

LabelEan readLabelEan(const IniFile &settings, const QString &inn)
{
    // Without an INN older versions kept some of these keys in a section of their own.
    const auto read = [&](const QString &key) {
        const QString older = inn.isEmpty() ? settings.ReadString("Vintaro", key) : QString();
        return settings.ReadString(labelEanSection(inn), key, older);
    };
    LabelEan ean;
    // Shorter texts leave the default number of LabelEan. Longer ones aren't checked here, as the
    // field may hold a barcode of another kind.
    if (const QString number = read(eanNumberKey); number.size() >= 3)
        ean.number = number;
    // A missing, unreadable or unknown value leaves Gtin. Sscc lies outside the accepted range, so
    // it never comes from the settings.
    const int source = toInteger(read("PriznakEAN")).value_or(0);
    if (source >= LabelEan::Gtin && source <= LabelEan::TableColumn)
        ean.source = LabelEan::Source(source);
    // Older versions know a column by its place.
    ean.column = read("EAN_Column");
    // A place of 3 becomes the key "place:3". It counts only when there is no EAN_Column, which
    // tells more.
    if (const QString place = read("EAN_Col"); ean.column.isEmpty() && !place.isEmpty())
        ean.column = "place:" + place;
    ean.isAnyText = settings.ReadBool(labelEanSection(inn), "NotEan");
    return ean;
}

QString labelEanOf(const QString &prefix, const QString &runningNumber)
{
    // "29" and "1" give 290000000001, and with the check digit 2900000000018. Padding doesn't
    // shorten, so a running number of 11 digits makes the body too long and is refused.
    const QString body = prefix + runningNumber.rightJustified(bodyDigits - 2, u'0');
    if (prefix.size() != 2 || body.size() != bodyDigits || !IsDigits(body))
        return {};
    return body + CheckDigitGS1(body);
}

QString eanAfter(const QString &number, int steps)
{
    if (number.size() != bodyDigits + 1 || !IsDigits(number))
        return {};
    constexpr qint64 allNumbers = 1'000'000'000'000;
    // One step after 2900000000018 the body is 290000000002 and the result 2900000000025. After
    // twelve nines the series goes on from zero, and the padding restores the leading zeros.
    const qint64 next = (number.first(bodyDigits).toLongLong() + steps) % allNumbers;
    const QString body = QString::number(next).rightJustified(bodyDigits, u'0');
    return body + CheckDigitGS1(body);
}

QString eanNumberFault(const QString &number)
{
    if (isEan13(number))
        return {};
    return number.size() == bodyDigits + 1 && IsDigits(number)
               ? "В штрих-коде " + number +
                     " есть ошибка: его последняя цифра не подходит к остальным.\r\nПроверьте номер"
               : "Штрих-код «" + number + "» не напечатать: в номере EAN-13 должно быть 13 цифр";
}

QString eanColumnFault(const QStringList &texts)
{
    bool areNumbers = true;
    for (const QString &text : texts) {
        if (text.size() != 13 && text.size() != 15)
            return "Не все данные в выбранной Вами колонке равны 13 символам\r\n"
                   "Попробуйте выбрать другую или исправьте ошибки";
        areNumbers = areNumbers && IsDigits(text);
    }
    if (!areNumbers)
        return "Выбранная Вами колонка содержит не числовые данные\r\n"
               "Попробуйте выбрать другую или исправьте ошибки";
    // The check digit is tested for texts of 13 characters; those of 15 pass by length and digits
    // alone. The first wrong number is the one reported.
    const auto wrong = std::find_if(texts.begin(), texts.end(), [](const QString &text) {
        return text.size() == bodyDigits + 1 && !isEan13(text);
    });
    return wrong == texts.end() ? QString() : eanNumberFault(*wrong);
}
