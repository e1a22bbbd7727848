#pragma once

#include <QDate>
#include <QString>
#include <QVector>

#include <optional>

// A universal transfer document (УПД) as everything here knows it: loaders and the editor fill it,
// one writer and one reader turn it into the tax service's XML and back.

/// The tax service's versions of the format. What is read as 5.02 has the names of 5.03.
enum class UpdFormat { V501, V503 };

enum class UpdFunction {
    Invoice, ///< "СЧФДОП": invoice and deed of transfer
    Deed     ///< "ДОП": deed of transfer alone
};

struct PersonName {
    QString surname;
    QString name;
    QString patronymic;
};

struct UpdAddress {
    bool asOneLine = false; ///< written as `text`, whatever the parts say
    QString text;
    QString country = QStringLiteral("РОССИЯ");
    QString index;
    QString regionCode;
    QString region;
    QString area;
    QString city;
    QString settlement;
    QString street;
    QString house;
    QString block;
    QString flat;

    /// In its parts, as registers have it; else only the text goes into documents.
    bool isInParts() const
    {
        return !asOneLine && !(street.trimmed().isEmpty() && house.trimmed().isEmpty());
    }
    bool isKnown() const { return isInParts() || !text.trimmed().isEmpty(); }
};

struct UpdParty {
    QString inn; ///< 12 digits for a person
    QString kpp;
    QString name; ///< of a company
    QString ogrn;
    PersonName person; ///< the entrepreneur; for a selling company its head
    QString edoId;
    UpdAddress address;

    bool isPerson() const { return inn.trimmed().size() == 12; }
};

enum class PartyRole { Seller, Buyer };

struct UpdSigner {
    QString post;
    PersonName person;
};

/// What the transfer is based on. Without a number there is none.
struct UpdBasis {
    QString name = QStringLiteral("Акт приемки товара");
    QString number;
    QDate date;
};

struct UpdCode {
    enum Kind {
        Item,            ///< `КИЗ`
        GroupPackage,    ///< `НомУпак`
        TransportPackage ///< `ИдентТрансУпак`
    };
    Kind kind = Item;
    QString text; ///< the identifier, without check part
};

/// One line. Money is in kopecks; nothing where the user or the file gave no amount.
struct UpdLine {
    QString number; ///< as in the document, from "1"
    QString gtin;   ///< of a transport package its own code
    QString name;
    std::optional<qint64> quantity; ///< in thousandths of the unit
    QString unit;                   ///< "шт", "КГ" ..., or the code of a document that was read
    std::optional<qint64> price;    ///< without VAT
    std::optional<qint64> cost;     ///< without VAT
    QString vatRate;                ///< "без НДС", "22%" ...
    std::optional<qint64> vat;
    std::optional<qint64> sum; ///< with VAT
    /// The price with VAT that the user or a marketplace gave. While it stands, VAT is taken out of
    /// it, however often the line is computed again.
    std::optional<qint64> priceWithVat;
    /// What the buyer pays for the whole line, where that is settled: to the kopeck, whatever
    /// pieces times price make. It stands while price and quantity do, and only beside a price with
    /// VAT.
    std::optional<qint64> settledSum;
    bool hasCardPrice = false; ///< from the card of its goods; nobody has entered one here
    QVector<UpdCode> codes;
    QString ozonId;
    QString productCode;
    QString article;
};

/// Sums over all lines, as the document states them.
struct UpdTotals {
    qint64 cost = 0;
    qint64 vat = 0;
    qint64 sum = 0;
};

struct UpdDocument {
    UpdFormat format = UpdFormat::V503;
    QString version;  ///< of a file that was read, "5.02" for example
    QString fileId;   ///< of a file that was read
    QString currency; ///< its code in a file that was read, "643" for roubles
    QString kind;     ///< the function as a file that was read names it, which may be a third one
    UpdFunction function = UpdFunction::Invoice;
    int operation = 0;        ///< place in the format's list of kinds of operation
    int withdrawalReason = 0; ///< 1 to 4; 0 for none
    QString number;
    QDate date;
    UpdParty seller;
    UpdParty buyer;
    UpdBasis basis;
    UpdSigner signer;
    bool isOwn = false;  ///< a file that was read, and that this program had made
    bool buyout = false; ///< a marketplace's notice of goods bought out: lists no codes
    QVector<UpdLine> lines;
    UpdTotals totals;

    /// Newer formats continue 5.03, so what differs is asked of the old one.
    bool is501() const { return format == UpdFormat::V501; }
};

/// A document as it goes to the service or the disk.
struct UpdFile {
    QString name; ///< ends in ".xml"
    QByteArray xml;
};
