#pragma once

#include "operator_panel.h"

#include <memory>

namespace Ui
{
class EdoIdPanel;
}

/// "Идентификатор ЭДО Lite" (`pEDO`), visible while the participant has one.
class EdoIdPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit EdoIdPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~EdoIdPanel() override;

    void shown() override;

    /// Asks the operator for the id. False when the service doesn't answer; the error text tells.
    bool askForId();

private:
    void showId(const QString &id);

    std::unique_ptr<Ui::EdoIdPanel> ui;
};
