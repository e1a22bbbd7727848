#pragma once

#include "operator_panel.h"

#include <memory>

namespace Ui
{
class DocumentQueryPanel;
}

/// "Документы и кассовые чеки": which of them the journal is to list.
class DocumentQueryPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit DocumentQueryPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~DocumentQueryPanel() override;

private:
    void cbTipDocSelect();
    void disableUnfinished();

    std::unique_ptr<Ui::DocumentQueryPanel> ui;
};
