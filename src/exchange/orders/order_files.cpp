/*
 * Reads order lines from a workbook or a text file into an OrderFile, which carries either lines
 * or an error. Both readers pass GTINs through wholeGtin() and leave the quantity as text without
 * checking that it is a number.
 */
#include "order_files.h"

#include "code_lines.h"
#include "order_group.h"
#include "text.h"
#include "xlsx.h"

#include <QFile>
#include <QRegularExpression>

namespace
{
enum SheetColumn { SheetQuantity, SheetGtin, SheetName };

QString withQuotes(QString text)
{
    return text.replace("&quot;", "\"").replace("”", "\"");
}
} // namespace

OrderFile readOrderWorkbook(const QString &fileName, const OrderGroup &group)
{
    const auto sheets = Xlsx::read(fileName);
    if (!sheets || sheets->isEmpty())
        return {.error = "Ошибка! Не удалось открыть файл с заказом"};

    OrderFile file;
    // Takes the first sheet without its title row. Rows may be shorter than the columns asked for,
    // as value() gives an empty string there.
    for (const QStringList &row : sheets->first().rows.mid(1)) {
        const QString quantity = trimmedText(row.value(SheetQuantity));
        if (quantity.isEmpty())
            continue;
        OrderLine line{.gtin = wholeGtin(row.value(SheetGtin)),
                       .quantity = quantity,
                       .name = withQuotes(row.value(SheetName))};
        // Blank details are added too, so that a detail's position in the line equals its position
        // in the group.
        for (const OrderDetail &detail : group.details)
            line.details << withQuotes(row.value(detail.sheetColumn));
        file.lines << line;
    }
    return file;
}

OrderFile readOrderText(const QString &fileName)
{
    QFile source(fileName);
    if (!source.open(QIODevice::ReadOnly))
        return {.error = "Не удалось прочитать данные из файла"};
    // readAll() returns what it got even after a failure, so the error has to be checked
    // separately.
    const QByteArray bytes = source.readAll();
    if (source.error() != QFileDevice::NoError)
        return {.error = "Не удалось прочитать данные из файла"};

    const QStringList rows = decodeCodeText(bytes).split(QRegularExpression("\r\n|\r|\n"));
    // The first row decides for the whole file: "4601234567890;5" has its semicolon at 13 and
    // passes. A title row fails unless its semicolon happens to stand there, and an empty file
    // gives -1.
    const qsizetype gtinLength = rows.first().indexOf(';');
    if (gtinLength != 14 && gtinLength != 13)
        return {.error = "ОШИБКА! Вы открываете файл неверного формата\r\n"
                         "Файл должен содержать GTIN (EAN-13) и количество, разделенные точкой с "
                         "запятой"};

    OrderFile file;
    // Later rows may also be separated by spaces and have their fields in quotes: "4601234567890
    // 12" gives the GTIN and 12.
    static const QRegularExpression fields(R"re(^\s*"?([^\s";]*)"?(?:\s*;\s*|\s+)"?([^\s";]*))re");
    for (const QString &row : rows) {
        if (trimmedText(row).isEmpty())
            continue;
        const QRegularExpressionMatch match = fields.match(row);
        // A line without a quantity is kept, so that the order can't be sent without it unnoticed.
        const QString gtin = match.hasMatch() ? match.captured(1) : trimmedText(row);
        file.lines << OrderLine{.gtin = wholeGtin(gtin), .quantity = match.captured(2)};
    }
    return file;
}
