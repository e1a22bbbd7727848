/*
 * Declares a tab that owns its form through a pointer to a type only named here.
 */
#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class ShipmentTab;
}

/// "Отгрузка": ships goods to a buyer.
class ShipmentTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit ShipmentTab(ProgramState &state, QWidget *parent = nullptr);
    ~ShipmentTab() override;

private:
    std::unique_ptr<Ui::ShipmentTab> ui;
};
