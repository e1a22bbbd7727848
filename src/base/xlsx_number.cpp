/*
 * Shows a number stored in a workbook as its cell would. A format code or id is first reduced to a
 * kind and a count of digits, by which xlsxNumberText() then makes a date, a percentage or a plain
 * number. Plain numbers are built from digits and an exponent, not by Qt's shortest form, which
 * may switch to exponents.
 */
#include "xlsx_number.h"

#include "check_digits.h"

#include <QDateTime>
#include <QRegularExpression>

#include <cmath>

namespace
{
const double secondsOfDay = 86400;

/// The 15 digits that a spreadsheet keeps, never with an exponent: 0.1 + 0.2 is "0.3", and
/// 4.6012345678901E+12 is "4601234567890".
QString plainNumber(double number)
{
    // One digit before the point and 14 behind it make the 15.
    const QString scientific = QString::number(std::abs(number), 'e', 14);
    const qsizetype mark = scientific.indexOf('e');
    const int exponent = scientific.sliced(mark + 1).toInt();
    if (std::abs(exponent) > 20)
        return QString::number(number, 'g', 15);

    QString digits = scientific.first(mark).remove('.');
    qsizetype point = exponent + 1;
    // For 0.05 the exponent is -2 and the point -1: two zeros go in front, and the point lands
    // behind the first, "0.05".
    if (point < 1) {
        digits.prepend(QString(1 - point, '0'));
        point = 1;
    }
    digits = digits.leftJustified(point, '0');
    // The point goes in even behind a whole number, so that cutting zeros stops there and 1500
    // keeps its own.
    digits.insert(point, '.');
    while (digits.endsWith('0'))
        digits.chop(1);
    if (digits.endsWith('.'))
        digits.chop(1);
    return number < 0 ? '-' + digits : digits;
}

/// Empty for a number that is no date.
QString dateAndTime(double days, bool from1904)
{
    const double lastDay = 2'958'465; // 31.12.9999
    if (days < 0 || days > lastDay)
        return {};
    // Rounded before day and time are parted, so that a fraction just short of midnight becomes
    // the next day, not 24:00:00. 45292.5 is 2024-01-01 12:00:00.
    const qint64 seconds = std::llround(days * secondsOfDay);
    const qint64 day = seconds / qint64(secondsOfDay);
    const QString time =
        QTime(0, 0).addSecs(int(seconds % qint64(secondsOfDay))).toString("HH:mm:ss");
    if (day == 0 && !from1904)
        return time;

    // Day 60 of the older count is 29.02.1900, which never was.
    const QDate dayZero = from1904 ? QDate(1904, 1, 1) : QDate(1899, 12, day < 60 ? 31 : 30);
    return dayZero.addDays(day).toString("yyyy-MM-dd ") + time;
}
} // namespace

XlsxNumberFormat XlsxNumberFormat::fromCode(QString code)
{
    // Quoted and escaped characters, colours and countries only decorate; "[h]" counts hours.
    static const QRegularExpression decoration(R"("[^"]*"|[\\_*].|\[(?!(h+|m+|s+)\])[^\]]*\])",
                                               QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression datePart("[dmyhs]", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression zeros("^0+$");

    // Goes before the checks: the "d" of "[Red]" would look like a day, and a quoted semicolon
    // would end the section.
    code.remove(decoration);
    code = code.section(';', 0, 0);
    if (code.contains(datePart))
        return {Date};
    if (code.contains('%'))
        return {Percent};
    // "00000" asks for at least five digits, so that 42 is shown as "00042".
    if (code.contains(zeros))
        return {Plain, int(code.size())};
    return {};
}

XlsxNumberFormat XlsxNumberFormat::fromId(int id)
{
    if ((id >= 14 && id <= 22) || (id >= 45 && id <= 47))
        return {Date};
    if (id == 9 || id == 10)
        return {Percent};
    return {};
}

QString xlsxNumberText(const QString &stored, const XlsxNumberFormat &format, bool from1904)
{
    // Longer numbers than a spreadsheet itself can keep stay whole.
    if (format.kind == XlsxNumberFormat::Plain && IsDigits(stored))
        return stored.isEmpty() ? stored : stored.rightJustified(format.digits, '0');

    bool isNumber = false;
    const double number = stored.toDouble(&isNumber);
    if (!isNumber || !std::isfinite(number))
        return stored;
    // 0.07 * 100 is slightly more than 7 in binary; the 15 digits make it "7%" again.
    if (format.kind == XlsxNumberFormat::Percent)
        return plainNumber(number * 100) + '%';
    // A number outside the calendar falls through and is shown as a plain one.
    if (format.kind == XlsxNumberFormat::Date) {
        if (const QString date = dateAndTime(number, from1904); !date.isEmpty())
            return date;
    }
    const QString text = plainNumber(number);
    return IsDigits(text) ? text.rightJustified(format.digits, '0') : text;
}
