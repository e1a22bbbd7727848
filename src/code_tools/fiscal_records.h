#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

/// The whole number that the bytes make up, the lowest first; at most eight of them.
quint64 littleEndian(QByteArrayView bytes);

struct FiscalRecord {
    int tag = 0;
    QByteArrayView value;
};

/// The records that lie one behind the other in a document or in a structure. One that claims to be
/// longer than what is left ends them.
class FiscalRecords
{
public:
    explicit FiscalRecords(QByteArrayView bytes)
        : m_rest(bytes)
    {
    }
    std::optional<FiscalRecord> next();

private:
    QByteArrayView m_rest;
};

/// A piece of marked goods named in a receipt; without a code there was none.
struct FiscalProduct {
    QString code;
    QString price;
    QString name;
};

/// The value as the report shows it, without its label.
QString fiscalValue(const FiscalRecord &record);
/// A line of the report: name and value.
QString FormatTagValue(const FiscalRecord &record);

/// Whether the report shows the records inside of it.
bool isFiscalBlock(int tag);
/// The lines of such a structure. Goods in it go to the product.
QString FormatTagBlock(const FiscalRecord &record, FiscalProduct &product);
