#pragma once

#include "code_layout.h"

/// Columns in which goods are listed: first what the catalogue says of them, then the participant's
/// own card. The code table has the card in the same columns, where labels print it.
namespace GtinColumn
{
enum {
    Number,
    Gtin,
    Name,
    Brand,
    NamePrint = 31,
    BrandPrint,
    Country,
    Producer,
    Inn,
    Address,
    Phone,
    Email,
    Site,
    Ean,
    Price,
    VatRate,
    OzonArticle,
    OzonId,
    Quantity,
    FirstPair, ///< name and value of five pairs in turn
    Description = FirstPair + 10,
    Picture,
    Count = 60,
};
constexpr int FirstOfCard = NamePrint;
} // namespace GtinColumn

/// One thing that the participant himself tells of his goods.
struct GtinCardField {
    int column;        ///< a GtinColumn
    QString key;       ///< in the file of cards
    QString title;     ///< in the list of goods
    QString codeTitle; ///< in the code table, as a rule with the number of its label variable
    Fact fact = nullptr;
};
const QList<GtinCardField> &gtinCardFields();
