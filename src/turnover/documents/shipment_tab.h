#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class ShipmentTab;
}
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

signals:
    /// "Объемно-сортовой учет" was ticked or cleared.
    void bulkAccountingWanted(bool wanted);

private:
    void forgetAct();
    void ckbEaESClick();
    void cbContryEAESSelect();
    void INN_ResivChange();
    void findRecipientName();
    void showValidity();
    void showSending();

    bool CheckShipmentEAES();
    EaeuShipment shipment() const;
    void SaveShipEAES();
    void btnSheepGoodsClick();

    std::unique_ptr<Ui::ShipmentTab> ui;
    bool m_canSend = false;
};
