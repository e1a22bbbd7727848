#pragma once

#include "document_summary.h"
#include "permit_document.h"

#include <QDateTime>
#include <QList>
#include <QString>

#include <optional>

class CodeTable;

/// A code that comes into circulation, and what its document tells of the goods.
struct IntroducedGoods {
    QString code; ///< an SSCC (18 digits) or the identifier of a piece
    QString customsCode = {};
    std::optional<PermitDocument> permit = {};
};

/// What a document of introduction into circulation can say. Each type takes what it needs.
struct Introduction {
    TurnoverDocument::Type documentType;
    QString participantInn;
    QDateTime date = {}; ///< of production, receipt or import

    // A contract production has two parties, the participant and a partner.
    QString partnerInn = {};
    bool isOwner = false; ///< the participant; otherwise he is the producer

    QString goodsName = {};
    QString exporterInn = {};
    QString exporterName = {};
    QString exporterCountry = {}; ///< three digits
    QString primaryNumber = {};
    QDate primaryDate = {};

    QString declarationNumber = {};
    QDate declarationDate = {};
    QString customsOffice = {};
    QString customsDecision = {};
    QString productionCountry = {}; ///< three digits

    bool hasPermits = true; ///< a place for those of the goods
    QList<IntroducedGoods> goods = {};
};

TurnoverDocument turnoverDocument(const Introduction &introduction);
DocumentSummary summary(const Introduction &introduction);

/// The same as a file to upload; empty for types that the operator takes no file of.
QByteArray uploadFile(const Introduction &introduction);

/// What is told of all goods alike. What is missing comes from the card of each code, which a
/// status check has put into the code table.
struct CommonGoodsFacts {
    std::optional<QString> customsCode = {};
    bool hasOwnPermits = false;
    std::optional<PermitDocument> permit = {}; ///< when they have no permits of their own
};
QList<IntroducedGoods> introducedGoods(const CodeTable &table, const CommonGoodsFacts &common);
