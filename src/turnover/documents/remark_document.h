#pragma once

#include "document_summary.h"
#include "permit_document.h"

#include <QDate>
#include <QList>
#include <QString>

#include <optional>

class CodeTable;

/// The service's word for why goods were marked anew; "" for a text that is no cause.
QString RemarkCauseCode(const QString &cause);

/// Goods that got new codes.
struct Remark {
    struct Product {
        QString previousCode; ///< may be empty
        QString code;
        QString customsCode;
    };

    QString participantInn;
    QDate date;
    QString causeCode;
    std::optional<PermitDocument> permit = {};
    QList<Product> products;
};

TurnoverDocument turnoverDocument(const Remark &remark);
DocumentSummary summary(const Remark &remark);
/// The same for upload by hand.
QByteArray uploadFile(const Remark &remark);

/// What forbids to take the codes' own customs codes into a remark, for the user; "" when nothing
/// does. The table has been checked by now.
QString remarkFault(const CodeTable &checked);
