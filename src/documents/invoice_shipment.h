#pragma once

#include <QDate>
#include <QString>

#include <optional>

/// The marketplace's acceptance act that the codes of the table come from.
struct AcceptanceAct {
    QString number;
    QDate date;
    bool listsBoxes = false; ///< transport packages, each a line of its own
};

/// What the shipment tab tells of a shipment that goes by an electronic invoice.
struct InvoiceShipment {
    QString buyerInn = {};
    QString buyerName = {};
    QString number = {};
    QDate date = {};
    std::optional<AcceptanceAct> act = {};
    bool namesFromAct = false; ///< the user wants the act's names, not those of his cards
};
