#pragma once

#include "grid_model.h"

/// What the code table can tell of one code. Each content of the table has columns for some of it.
struct CodeFacts {
    QString number;
    QString identifier;
    QString checkPart;
    QString mark; ///< of a comparison with the goods: "НАЙДЕН", "НЕ НАЙДЕН", "ЛИШНИЙ"

    // What the operator says of the code; the status may also be a fault that a check has found.
    QString status;
    QString extendedStatus;
    QString productName;
    QString brand;
    QString gtin;
    QString emissionType;
    QString turnoverType;
    QString packageType;
    QString ownerName;
    QString ownerInn;
    QString producerName;
    QString producerInn;
    QString emissionDate;
    QString customsCode;
    QString permitKind;
    QString permitNumber;
    QString permitDate;
    QString productGroup;
    QString expirationDate;
    QString contentCount;
    QString agentInn;

    // As a marketplace's acceptance act tells them.
    QString actName;
    QString article;
    QString size;
    QString barcode;

    QString catalogueStatus; ///< of the product's card
    QString printedName;     ///< the participant's own, for labels
    QString price;

    // A sale, by a marketplace or a cash register.
    QString receiptNumber;
    QString receiptDate;
    QString cashRegister;
    QString operation;
    QString country;
    QString currency;

    QString package; ///< that the code is to be put into
    QString packageCheckPart;

    bool operator==(const CodeFacts &) const = default;
};

/// A fact is named by its member: `&CodeFacts::ownerInn`.
using Fact = QString CodeFacts::*;

struct CodeColumn {
    Fact fact = nullptr; ///< none: a text for labels and the user's eyes
    QString title;
    bool isHidden = false;
    /// Of a check or filling. The next one takes its place.
    bool isAnswer = false;
};
using CodeLayout = QList<CodeColumn>;

/// What the code table holds.
enum class TableSource {
    CZ,      ///< marking codes
    WB,      ///< a marketplace report of Wildberries
    OZ,      ///< a marketplace report of Ozon
    NABOR,   ///< sets
    Agregat, ///< packages
};

/// Reports of marketplaces have columns of their own where codes have those of their products.
constexpr bool isMarketplace(TableSource source)
{
    return source == TableSource::WB || source == TableSource::OZ;
}

/// The contents with an order of columns of their own.
enum class TableContent {
    Codes,
    Statuses,      ///< codes and what a status check tells
    ShippedCodes,  ///< codes and what the check before a shipment tells
    ReportedCodes, ///< codes and what became of them in a report
    Goods,         ///< codes and what the saved GTIN cards tell
    Catalogue,     ///< codes and the catalogue's cards; the attributes follow
    CardOfGroup,   ///< the same where the product group has a place for each attribute
    Gtins,         ///< quantities of goods by their GTIN, without codes
    ProducerCodes, ///< codes and products, as some producers' files list them
    Comparison,    ///< codes compared with those of a data terminal
    Sales,         ///< a marketplace's report
    CheckedSales,  ///< the same after a status check
    Packages,      ///< codes and the package of each
    PackageCodes,  ///< bare SSCC
    Receipts,      ///< codes that a cash register has sold
    Act,           ///< codes or boxes that a marketplace has accepted
    AcceptedGoods, ///< what an accounting program's list of acceptance tells
    InvoiceCodes,  ///< codes of an invoice
    FoundCodes,    ///< the participant's codes that the operator has found
    SoldCodes,     ///< those that his cash registers have withdrawn
};
constexpr int tableContents = int(TableContent::SoldCodes) + 1;
const CodeLayout &codeLayout(TableContent content);

/// Whether columns of the catalogue's attributes follow.
constexpr bool hasCatalogueAttributes(TableContent content)
{
    return content == TableContent::Catalogue || content == TableContent::CardOfGroup ||
           content == TableContent::Gtins;
}
/// What the catalogue tells of a card besides its attributes.
const QStringList &catalogueCardTitles();
/// Whether a column that follows them is one more.
bool isCatalogueAttribute(const QString &title);

/// Titles of the extended status while its column tells something else.
inline const QString ErrorsTitle = QStringLiteral("Описание ошибки");
inline const QString ProcessingTitle = QStringLiteral("Статус обработки");

/// The column that a table without this fact gets for it: marks, faults and results are written
/// into every content.
const CodeColumn &columnFor(Fact fact);

/// Where the layout has the fact; -1 where it has none.
int columnOf(const CodeLayout &layout, Fact fact);

/// What a row tells. A fact that the layout has no column for is empty; of two columns the first
/// one counts, which is the file's.
CodeFacts factsOf(const CodeLayout &layout, const GridModel::Row &row);
/// A row of plain codes, with which most other contents begin.
GridModel::Row codeRow(const QString &identifier, const QString &checkPart = {});
/// Writes all facts that the layout has a column for.
void setFacts(GridModel::Row &row, const CodeLayout &layout, const CodeFacts &facts);
/// Writes what a check has told; what a file tells of the same stays.
void setAnswers(GridModel::Row &row, const CodeLayout &layout, const CodeFacts &facts);

/// The column that a label's variable prints where no title bears its number: "Pr3" the sixth one.
constexpr int labelColumn(int variable)
{
    return variable + 2;
}
/// The title of a column, with the number of its variable; empty when there is no title.
QString titleWithVariable(const QString &title, int column);
/// The variable whose number stands behind the title: "Брэнд (4)", "Объем [Pr7]"; 0 for none.
int variableIn(const QString &title);
