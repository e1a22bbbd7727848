/*
 * Makes the names of code files and of the subfolder they go to. codeFileName() picks between the
 * usual name, built from order, GTIN and quantity, and one that describes the goods, as
 * codeFileNaming() has read from the settings. freeFileName() then avoids files that exist, and
 * pathFits() checks the length of the whole path.
 */
#include "code_file_names.h"

#include "dates.h"
#include "escaping.h"
#include "file_name.h"
#include "order_group.h"
#include "order_list.h"
#include "participant.h"
#include "settings.h"
#include "text.h"

#include <QFileInfo>

namespace
{
// Counted in QString's UTF-16 units, unlike the next limit, which is in UTF-8 bytes.
constexpr qsizetype longestPath = 258;
constexpr qsizetype longestNameBytes = 240; // leaves room for "(1)"

QString cleaned(const QString &text)
{
    return SafeFileName(trimmedText(text));
}

/// The goods' description, shortened so that the rest of the name, which tells sub-orders apart,
/// is kept whole.
QString describedName(QString description, const GridModel::Row &subOrder)
{
    // With a GTIN of 14 digits and quantity 12 this takes 32 bytes, as each Cyrillic letter counts
    // twice. That leaves 208 bytes, or 104 Cyrillic letters, for the description.
    const QString rest = "_gtin_" + subOrder.value(OrderColumn::Gtin) + "_" +
                         subOrder.value(OrderColumn::Quantity) + " шт.csv";
    while (description.toUtf8().size() + rest.toUtf8().size() > longestNameBytes)
        description.chop(1);
    return checkedFileName(description + rest);
}
} // namespace

QString downloadName(const QString &orderId, const QString &gtin, int quantity)
{
    return checkedFileName("order_" + orderId + "_gtin_" + gtin + "_quantity_" +
                           QString::number(quantity) + ".csv");
}

QString repeatedDownloadName(const GridModel::Row &subOrder, int codes)
{
    return checkedFileName("order_" + subOrder.value(OrderColumn::OrderId) + "_gtin_" +
                           subOrder.value(OrderColumn::Gtin) + "_quantity_" +
                           QString::number(codes) + "duble.csv");
}

CodeFileNaming codeFileNaming(const Settings &settings, const OrderGroup &group)
{
    return {.byGoods = group.tellsLook && settings.ReadBool("SUZ", "NewNameFile"),
            .name = settings.ReadBool("SUZ", "Namelp", true),
            .colour = settings.ReadBool("SUZ", "Colorlp", true),
            .size = settings.ReadBool("SUZ", "Sizelp", true)};
}

QString codeFileName(const GridModel::Row &subOrder, int codes, const CodeFileNaming &naming)
{
    // Also the fallback when the goods' cells have nothing to build a name from. If 50 codes of a
    // sub-order of 100 have come, the name ends in "_quantity_50.csv".
    const QString usual = downloadName(subOrder.value(OrderColumn::OrderId),
                                       subOrder.value(OrderColumn::Gtin), codes);
    // The described name tells the quantity of the whole sub-order.
    if (!naming.byGoods || subOrder.value(OrderColumn::Quantity) != QString::number(codes))
        return usual;

    const QString goods = cleaned(subOrder.value(OrderColumn::Name));
    // A set is described by its name whatever the three naming options say.
    if (subOrder.value(OrderColumn::Kind) == "Набор")
        return goods.isEmpty() ? usual : describedName(goods, subOrder);

    QStringList parts;
    if (naming.name)
        parts << goods;
    if (naming.colour)
        parts << cleaned(subOrder.value(OrderColumn::Colour));
    if (naming.size)
        parts << cleaned(subOrder.value(OrderColumn::Size));
    // Empty cells would otherwise leave stray commas in the joined name.
    parts.removeAll(QString());
    return parts.isEmpty() ? usual : describedName(parts.join(", "), subOrder);
}

QString freeFileName(const QString &folder, const QString &name)
{
    // "a.csv" splits into "a" and ".csv" and becomes "a(1).csv". A name without a dot, or with its
    // last dot at the start, is all stem, so the number goes to its end.
    const qsizetype dot = name.lastIndexOf('.');
    const QString stem = dot > 0 ? name.first(dot) : name;
    const QString suffix = name.sliced(stem.size());
    QString free = name;
    for (int number = 1; QFileInfo::exists(folder + '/' + free); ++number)
        free = stem + '(' + QString::number(number) + ')' + suffix;
    return free;
}

bool pathFits(const QString &folder, const QString &name)
{
    // The 1 is the slash between them: a folder of 200 characters takes a name of up to 57.
    return folder.size() + 1 + name.size() <= longestPath;
}

QString pathTooLongText(const QString &folder, const QString &name)
{
    return "Вы выбрали слишком длинный путь для сохранения заказов\r\n"
           "Сократите длину наименования папок по пути сохранения\r\n\r\n" +
           folder + "/\r\n" + name;
}

QString codeSubfolder(const Settings &settings, const Participant &participant)
{
    if (!settings.ReadBool("Application", "Suz_myFolder"))
        return {};
    // The parts keep this order, joined by "_". With none of them chosen the result is empty, the
    // same as with the option switched off.
    QStringList parts;
    if (settings.ReadBool("Application", "Suz_fileName"))
        parts << cleaned(participant.userName());
    if (settings.ReadBool("Application", "Suz_fileInn"))
        parts << participant.inn();
    if (settings.ReadBool("Application", "Suz_fileDate"))
        parts << dateText(now().date());
    const QString folder = parts.join("_");
    return folder.isEmpty() ? folder : checkedFileName(folder);
}
