#pragma once

#include "document_summary.h"

#include <QDate>
#include <QString>
#include <QStringList>

/// Goods that go to a buyer in another country of the Eurasian Economic Union.
struct EaeuShipment {
    enum class Country { Belarus, Kazakhstan };

    QString senderInn;
    QString receiverId; ///< in his own country
    Country country = Country::Belarus;
    QString receiverGln = {}; ///< the place of a buyer in Belarus
    QString number;
    QDate date;
    QDate transferDate;
    QStringList codes;
};

TurnoverDocument turnoverDocument(const EaeuShipment &shipment);
DocumentSummary summary(const EaeuShipment &shipment);
