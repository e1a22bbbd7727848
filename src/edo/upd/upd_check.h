#pragma once

#include "upd_document.h"

/// What keeps a document from being made, and where the user mends it.
struct UpdFault {
    enum class Place { Lines, Number, SellerEdoId, BuyerEdoId, LineName, OzonId };
    Place place = Place::Lines;
    QString text = {};
    int line = -1;
};

/// The first fault; nothing when the document can be made. One that a marketplace has supplied may
/// lack what the marketplace itself doesn't ask for.
std::optional<UpdFault> updFault(const UpdDocument &document, bool isSupplied);
