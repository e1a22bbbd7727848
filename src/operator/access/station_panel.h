#pragma once

#include "operator_panel.h"

#include <memory>

namespace Ui
{
class StationPanel;
}

/// "Данные из личного кабинета ЧЗ. Управление заказами" (`gbCUZ`): the connection to the code-order
/// station, and the account from which codes are paid. It asks for the place where it stands with
/// setupNeeded().
class StationPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit StationPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~StationPanel() override;

    void shown() override;

    void btnProverkaClick();
    /// Reads the balance anew and shows it.
    void showBalance();

private:
    void bbSchetClick();
    void showConnection();

    std::unique_ptr<Ui::StationPanel> ui;
};
