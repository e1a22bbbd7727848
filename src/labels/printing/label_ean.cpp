#include "label_ean.h"

#include "ini_file.h"

QString labelEanSection(const QString &inn)
{
    return inn.isEmpty() ? QString("Vintaro") : inn;
}

LabelEan readLabelEan(const IniFile &settings, const QString &inn)
{
    // Without an INN older versions kept the same keys among the other label settings.
    const auto read = [&](const QString &key) {
        const QString older = inn.isEmpty() ? settings.ReadString("Sticker", key) : QString();
        return settings.ReadString(labelEanSection(inn), key, older);
    };
    LabelEan ean;
    if (const QString number = read("EAN13"); number.size() >= 3)
        ean.number = number;
    const int source = read("PriznakEAN").toInt();
    if (source >= LabelEan::Gtin && source <= LabelEan::TableColumn)
        ean.source = LabelEan::Source(source);
    bool isNumber = false;
    const int column = read("EAN_Col").toInt(&isNumber);
    if (isNumber)
        ean.column = column;
    return ean;
}
