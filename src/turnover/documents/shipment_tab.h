#pragma once

#include "document_tab.h"
#include "invoice_shipment.h"

#include <memory>

namespace Ui
{
class ShipmentTab;
}
class NameByInn;
struct EaeuShipment;

/// "Отгрузка": ships goods to a buyer, by an electronic invoice or, into a country of the Eurasian
/// Economic Union, by a document of the marking system.
class ShipmentTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit ShipmentTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~ShipmentTab() override;

    /// Without it the recipient's name is only typed.
    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;
    void activated() override { offerNumber(); }

    /// Codes of a marketplace's acceptance act have been loaded, and go by invoice.
    void takeAct(const AcceptanceAct &act);
    void showRecipient(const QString &inn, const QString &name);
    /// Shows whom an invoice goes to that did not begin here, for as long as its codes stand in
    /// the table. An empty number stays.
    void showShipment(const InvoiceShipment &shipment);
    /// The number that the next document gets.
    QString number() const;
    /// An invoice has this number for good, or, when it is empty, the one shown here; the next one
    /// follows.
    void numberUsed(const QString &number);
    /// An invoice with the codes of the table has been sent, or tried to be.
    void invoiceTried(bool isGone) { documentTried(isGone); }

signals:
    /// The shipment is to go by an electronic invoice, for which everything is there.
    void invoiceWanted(const InvoiceShipment &shipment);
    /// "Объемно-сортовой учет" was ticked or cleared.
    void bulkAccountingWanted(bool wanted);

private:
    void listFields();
    void forgetForeignBuyer();
    bool isOfMarketplace() const;
    void offerNumber();
    void showNextNumber();
    void forgetAct();
    void ckbEaESClick();
    void cbContryEAESSelect();
    void INN_ResivChange();
    void findRecipientName();
    void showValidity();

    bool CheckShipment();
    void createInvoice();
    bool CheckShipmentEAES();
    EaeuShipment shipment() const;
    void afterSending() override;
    void btnSheepGoodsClick();

    std::unique_ptr<Ui::ShipmentTab> ui;
    NameByInn *m_recipientName;
    std::optional<AcceptanceAct> m_act; ///< of the codes in the table
    QString m_offeredNumber;            ///< the next one of this company, as far as is known
};
