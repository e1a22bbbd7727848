#pragma once

#include "primary_document.h"

#include <QStringList>

/// What a document tells that withdraws goods for a certain reason. The tab shows its fields,
/// checks them and makes both documents by this.
struct WithdrawalReason {
    enum class Buyer { None, Optional, Required };

    QString name;
    QString code = {};              ///< the service's word
    QStringList documentKinds = {}; ///< of the primary document; none: the reason has no document
    bool documentNumber = true;     ///< its number and date
    bool price = false;             ///< may be typed
    bool priceSent = false;         ///< stands in the document that is sent
    bool priceInFile = false;       ///< stands in the upload file
    bool exportCountry = false;     ///< and the buyer's tax number there
    Buyer buyer = Buyer::None;
    bool stateContract = false; ///< the contract's id
    bool description = false;   ///< in free words
    bool hasFile = true;        ///< the operator's upload page takes it
    /// The upload file tells of buyer and primary document what the sent document does.
    bool detailsInFile = true;

    bool hasDocument() const { return documentNumber && !documentKinds.isEmpty(); }
};

const QList<WithdrawalReason> &withdrawalReasons();
const WithdrawalReason &withdrawalReason(const QString &name);
