/*
 * Builds the shipment form; its destructor stands where the form's type is complete.
 */
#include "shipment_tab.h"
#include "ui_shipment_tab.h"

ShipmentTab::ShipmentTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::ShipmentTab>())
{
    ui->setupUi(this);
}

ShipmentTab::~ShipmentTab() = default;
