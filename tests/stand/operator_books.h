#pragma once

#include <QDateTime>
#include <QHash>
#include <QList>
#include <QMutex>
#include <QRandomGenerator>
#include <QString>

#include <functional>
#include <optional>

/// A product card of the national catalogue.
struct ProductCard {
    struct Attachment {
        QString gtin;
        int quantity = 1;
    };
    QString gtin;
    QString name;
    QString productGroup = "tires";
    QString brand = "Практика";
    QString color = {};
    QString size = {};
    QList<Attachment> attachments = {}; ///< a set when there are any
    QString ownerInn = {};              ///< whose card it is; everybody's when empty
    QString status = "published";
    /// Name and value of what the catalogue tells besides.
    QList<std::pair<QString, QString>> attributes = {};
    /// The same for the monitoring API, whose records have a member for each.
    QList<std::pair<QString, QString>> details = {};

    bool belongsTo(const QString &inn) const { return ownerInn.isEmpty() || ownerInn == inn; }
};

/// What the operator knows of one marking code.
struct MarkedUnit {
    QString cis;       ///< the identifier, 31 characters
    QString checkPart; ///< GS, "91", key, GS, "92", signature
    QString gtin;
    QString productGroup = "tires";
    QString ownerInn;
    QString producerInn;
    QString emissionType = "LOCAL";
    QString packageType = "UNIT";
    QString generalPackageType = "UNIT"; ///< the search's word: "BOX", "GROUP", "SET", "ATK"
    QString status = "EMITTED";
    QString statusEx = "EMPTY";
    QString withdrawReason = {};
    QString parent = {};
    QList<QString> children = {};
    QDateTime emitted = QDateTime::currentDateTimeUtc();
    QDateTime introduced = {};
    struct Event {
        QDateTime time;
        QString status;
        QString documentId;
        QString documentType;
    };
    QList<Event> history = {};

    QString wholeCode() const { return cis + checkPart; }
};

/// The operator's books, which all his services read and write: product cards, marking codes and
/// accounts. Tests may look and write at any time.
class OperatorBooks
{
public:
    /// From the first card on only goods with a card are known; before that all are.
    void addCard(const ProductCard &card);
    std::optional<ProductCard> card(const QString &gtin) const;
    /// Those of one company and product group, by GTIN.
    QList<ProductCard> cards(const QString &inn, const QString &productGroup) const;

    /// Makes a code as the station does, with a new serial number, and enters it.
    MarkedUnit emitCode(const QString &gtin, const QString &ownerInn,
                        const QString &productGroup = "tires");
    void enter(const MarkedUnit &unit);
    /// By identifier or by whole code.
    std::optional<MarkedUnit> unit(const QString &code) const;
    /// A company's codes, the oldest first.
    QList<MarkedUnit> unitsOf(const QString &inn) const;
    /// Writes a new status, with the document that brought it; false when the code is unknown.
    bool setStatus(const QString &code, const QString &status, const QString &documentId = {},
                   const QString &documentType = {});
    bool change(const QString &code, const std::function<void(MarkedUnit &unit)> &how);

    /// In kopecks; 10 000 roubles at first.
    void setBalance(const QString &inn, qint64 kopecks);
    qint64 balance(const QString &inn) const;
    /// Takes the money when there is enough.
    bool pay(const QString &inn, qint64 kopecks);

private:
    mutable QRecursiveMutex m_mutex;
    QHash<QString, ProductCard> m_cards;
    QHash<QString, MarkedUnit> m_units; // by identifier
    QHash<QString, qint64> m_balances;
    QRandomGenerator m_random{2024}; // the same codes in every run
};
