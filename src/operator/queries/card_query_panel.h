#pragma once

#include "operator_panel.h"

#include <memory>

namespace Ui
{
class CardQueryPanel;
}

/// "Карточки товаров": fetches the participant's cards from the operator into the journal.
class CardQueryPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit CardQueryPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~CardQueryPanel() override;

    void shown() override;

private:
    void cbOnlyPubClick();
    void sbGetGtinClick();

    std::unique_ptr<Ui::CardQueryPanel> ui;
};
