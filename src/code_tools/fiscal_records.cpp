/*
 * Turns the tagged binary records of fiscal documents into the lines of a text report and picks
 * out the marked product on the way. FormatTagBlock walks a structure with FiscalRecords, opens
 * the nested structures it knows through FormatNestedBlock and hands the other records to
 * FormatTagValue. That one asks codedValue for a wording first and otherwise joins the tag's name
 * to fiscalValue, which decodes the bytes by the type of the tag. Records are views into the
 * caller's bytes, which must stay alive and unchanged while they are read.
 */
#include "fiscal_records.h"

#include "fiscal_tags.h"
#include "fiscal_values.h"
#include "text.h"

#include <QDateTime>

#include <algorithm>

namespace
{
// Tags that get special treatment here; for the others the type given by fiscalTag decides.
enum RecordTag {
    ProductName = 1030,
    FiscalSign = 1077,
    UnitPrice = 1079,
    ProductCode = 1162,
    SupplierPhone = 1171,
    SupplierName = 1225,
    Gs1Code = 1305,
};

constexpr qsizetype labelWidth = 40;
// Begins with the line break, as the report lines here do, so pieces can be joined without one
// being added.
const QString blockEdge = "\n   ----------------------";

// The first byte ends up highest: 44 4D gives 0x444D. Record headers and plain numbers run the
// other way and need littleEndian.
quint64 bigEndian(QByteArrayView bytes)
{
    quint64 number = 0;
    for (const char byte : bytes)
        number = number << 8 | quint8(byte);
    return number;
}

/// The letters of code page 866 that Windows-1251 has too; others and control characters become
/// "?".
QString fromDos(QByteArrayView bytes)
{
    // Must hold exactly 128 characters, one for each code from 128 on, since the code is used as
    // an index: 48 letters, 48 question marks for codes 176 to 223, then 16 letters and 16 other
    // signs.
    static const QString letters = "АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгдежзийклмноп" +
                                   QString(48, '?') + "рстуфхцчшщъыьэюяЁёЄєЇїЎў°?·?№¤?\u00A0";
    QString text;
    text.reserve(bytes.size());
    for (const char byte : bytes) {
        const quint8 code = quint8(byte);
        text += code < 32 ? QChar('?') : code < 128 ? QChar(code) : letters.at(code - 128);
    }
    return text;
}

/// The number with so many of its digits behind the comma.
QString decimal(quint64 number, int places)
{
    // Padding to one digit more than the places leaves a zero before the comma: 5 with two places
    // becomes "005" and then "0,05".
    QString text = QString::number(number).rightJustified(places + 1, '0');
    if (places > 0)
        text.insert(text.size() - places, ',');
    return text;
}

// Needs at least four bytes, which fiscalValue checks before it calls.
QString timeText(QByteArrayView value)
{
    // The register's own clock is stored as if it were UTC.
    const auto time = QDateTime::fromSecsSinceEpoch(qint64(littleEndian(value.first(4))), Qt::UTC);
    return time.toString("dd.MM.yyyy  hh:mm:ss");
}

/// The sign proper follows two bytes of which nobody takes notice.
QString signText(QByteArrayView value)
{
    // Four bytes make at most 4294967295, so ten digits hold any sign; smaller ones get zeros in
    // front.
    return value.size() < 6
               ? QString()
               : QString::number(bigEndian(value.sliced(2, 4))).rightJustified(10, '0');
}

QString hexText(QByteArrayView value)
{
    QString text;
    for (const char byte : value)
        text += QString::number(quint8(byte), 16).toUpper().rightJustified(2, '0') + ' ';
    return text;
}

bool isNestedBlock(int tag)
{
    static constexpr int tags[] = {1129, 1130, 1131, 1132, 1133, 1145, 1146,
                                   1162, 1163, 1223, 1224, 1232, 1233};
    return std::ranges::find(tags, tag) != std::end(tags);
}

QString productCodeLines(QByteArrayView value, FiscalProduct &product)
{
    constexpr qsizetype typeSize = 2;
    constexpr qsizetype gtinSize = 6;
    if (value.size() < typeSize + gtinSize)
        return {};
    const QString gtin =
        QString::number(bigEndian(value.sliced(typeSize, gtinSize))).rightJustified(14, '0');
    const QString serial = fromDos(value.sliced(typeSize + gtinSize));
    const auto line = [](const QString &label, const QString &text) {
        return "\n  | | " + label.leftJustified(38) + text;
    };

    // Only a code of 31 characters is kept for the product: 2 + 14 + 2 leaves 13 for the serial.
    // The report lines are written in either case.
    const QString code = "01" + gtin + "21" + serial;
    if (code.size() == 31)
        product.code = code;
    return line("Код типа маркировки", CodeTypeText(int(bigEndian(value.first(typeSize))))) +
           line("Идентификатор продукта GTIN", gtin) + line("Код идентификации экземпляра", serial);
}

QString FormatNestedBlock(const FiscalRecord &block, FiscalProduct &product)
{
    QString text = "| " + fiscalTag(block.tag).name + " (" + QString::number(block.tag) + ")";
    text = text.leftJustified(39);
    // The value of this tag is raw bytes, not records, so it must be taken out before the loop
    // below.
    if (block.tag == ProductCode)
        return text + productCodeLines(block.value, product);
    FiscalRecords records(block.value);
    while (const std::optional<FiscalRecord> record = records.next()) {
        text += "\n  | | " + FormatTagValue(*record);
        if (record->tag == Gs1Code)
            product.code = trimmedText(fiscalValue(*record));
    }
    return text;
}
} // namespace

quint64 littleEndian(QByteArrayView bytes)
{
    quint64 number = 0;
    for (qsizetype i = bytes.size(); i > 0; --i)
        number = number << 8 | quint8(bytes[i - 1]);
    return number;
}

std::optional<FiscalRecord> FiscalRecords::next()
{
    constexpr qsizetype headerSize = 4;
    if (m_rest.size() < headerSize)
        return {};
    const int tag = int(littleEndian(m_rest.first(2)));
    const auto length = qsizetype(littleEndian(m_rest.sliced(2, 2)));
    // Without this check a damaged length would slice beyond the data. The rest stays as it was,
    // so further calls also return nothing.
    if (length > m_rest.size() - headerSize)
        return {};
    const FiscalRecord record{tag, m_rest.sliced(headerSize, length)};
    m_rest = m_rest.sliced(headerSize + length);
    return record;
}

QString fiscalValue(const FiscalRecord &record)
{
    const QByteArrayView value = record.value;
    const qsizetype size = value.size();
    switch (fiscalTag(record.tag).type) {
    case FiscalTag::Text:
        return value.startsWith('\0') ? QString() : fromDos(value);
    case FiscalTag::Integer:
        return size == 1 || size == 2 || size == 4 ? QString::number(littleEndian(value))
                                                   : QString();
    case FiscalTag::Time:
        return size < 4 ? QString() : timeText(value);
    case FiscalTag::Sum:
        // An empty value counts as zero and gives "0,00".
        return size > 5 ? QString() : decimal(littleEndian(value), 2);
    case FiscalTag::FixedPoint:
        // The first byte says how many digits follow the comma: 03 DC 05 is 1500 with three
        // places, "1,500".
        return size < 2 || size > 6 ? QString()
                                    : decimal(littleEndian(value.sliced(1)), quint8(value[0]));
    case FiscalTag::Structure:
        return record.tag == FiscalSign ? signText(value) : hexText(value);
    }
    return {};
}

QString FormatTagValue(const FiscalRecord &record)
{
    // An empty value has no first byte to look up, so it goes on to the general case.
    if (!record.value.isEmpty()) {
        if (const auto coded = codedValue(record.tag, quint8(record.value[0])))
            return coded->label.leftJustified(labelWidth) + coded->text;
    }
    const bool isNarrow = record.tag == SupplierPhone || record.tag == SupplierName;
    return fiscalTag(record.tag).name.leftJustified(isNarrow ? 38 : labelWidth) +
           fiscalValue(record);
}

bool isFiscalBlock(int tag)
{
    static constexpr int tags[] = {1059, 1084, 1157, 1158, 1174, 1194};
    return std::ranges::find(tags, tag) != std::end(tags);
}

QString FormatTagBlock(const FiscalRecord &block, FiscalProduct &product)
{
    const QString title = fiscalTag(block.tag).name + "(тег " + QString::number(block.tag) + ")";
    QString text = title.leftJustified(42) + blockEdge;
    FiscalRecords records(block.value);
    while (const std::optional<FiscalRecord> record = records.next()) {
        // Runs before the checks below, and the last code found wins: one from a nested structure
        // is replaced when a later record brings another.
        text += "\n  | " + (isNestedBlock(record->tag) ? FormatNestedBlock(*record, product)
                                                       : FormatTagValue(*record));
        if (record->tag == ProductName)
            product.name = trimmedText(fiscalValue(*record));
        else if (record->tag == UnitPrice)
            product.price = fiscalValue(*record);
        else if (record->tag == Gs1Code)
            product.code = trimmedText(fiscalValue(*record));
    }
    return text + blockEdge;
}
