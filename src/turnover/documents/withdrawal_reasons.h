#pragma once

#include <QString>
#include <QStringList>

/// What a document tells that withdraws goods for a certain reason.
struct WithdrawalReason {
    enum class Buyer { None, Optional, Required };

    QString name;
    QStringList documentKinds = {}; ///< of the primary document; none: the reason has no document
    bool documentNumber = true;     ///< its number and date
    bool price = false;
    bool exportCountry = false; ///< and the buyer's tax number there
    Buyer buyer = Buyer::None;
    bool stateContract = false; ///< the contract's id
    bool description = false;   ///< in free words
};

/// The kind of document that has a name of its own.
inline const QString OtherDocument = "Прочее";

const WithdrawalReason &withdrawalReason(const QString &name);
