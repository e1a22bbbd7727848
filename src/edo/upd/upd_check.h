#pragma once

#include "upd_document.h"

#include <QStringList>

/// What a document needs of a party. The editor colours its fields by the same rule.
enum class RequiredField { Inn, Kpp, Name, EdoId, Address };
bool isRight(const UpdParty &party, RequiredField field, PartyRole role);

/// What no id of electronic documents has: a Russian "Т" looks like a Latin one.
QString foreignCharacters(const QString &edoId);

/// What keeps a document from being made, and where the user mends it.
struct UpdFault {
    enum class Place {
        Lines,
        Number,
        Seller,
        Buyer,
        BasisName,
        LineName,
        Quantity,
        Price,
        VatRate,
        OzonId
    };
    Place place = Place::Lines;
    QString text = {};
    int line = -1;
    RequiredField field = RequiredField::Inn; ///< of the seller or buyer
};

/// The first fault; nothing when the document can be made. In one that a marketplace has supplied
/// only the participants' ids are the user's business.
std::optional<UpdFault> updFault(const UpdDocument &document, bool isSupplied);

/// "строки 1, 3 и ещё 12"
QString lineList(const QList<int> &numbers);

/// What a buyer or the tax office would ask about, each with its lines: "Нет цены: строки 1, 3".
/// Empty when nothing is strange.
QStringList updDoubts(const UpdDocument &document);
