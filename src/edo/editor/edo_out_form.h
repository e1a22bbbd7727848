#pragma once

#include "outgoing_upd.h"

#include <QDialog>

#include <functional>
#include <memory>

class CompanyLookup;
class OperatorExchange;
struct ProgramState;

/// "УПД на отгрузку по ЭДО": an outgoing invoice, from its codes to the buyer. Made anew for each
/// document: TEDO_OutForm(parts, document, parent).exec().
class TEDO_OutForm : public QDialog
{
    Q_OBJECT

public:
    struct Parts {
        OperatorExchange &exchange;
        /// Lets the user edit the card of goods; returns once he is done.
        std::function<void(QWidget *asking, const QString &gtin)> editCard;
    };

    TEDO_OutForm(const Parts &parts, const OutgoingUpd &document, QWidget *parent);
    ~TEDO_OutForm() override;

signals:
    /// The invoice has its number for good; the shipment tab goes on with the next one.
    void numberUsed(const QString &next);
    /// The document's codes stand in the code table, where the user wants to see them.
    void codesMoved();
    /// The shipment tab shall show whom this document goes to.
    void shipmentWanted(const InvoiceShipment &shipment);
};
