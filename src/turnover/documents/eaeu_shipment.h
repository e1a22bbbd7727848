#pragma once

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

/// EAS_CROSSBORDER_EXPORT
QByteArray body(const EaeuShipment &shipment);
