#pragma once

#include "operator_panel.h"

#include <memory>

namespace Ui
{
class CodeSearchPanel;
}

/// "Коды маркировки": which of the participant's codes are to be fetched into the code table.
class CodeSearchPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit CodeSearchPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~CodeSearchPanel() override;

private:
    void disableUnfinished();

    std::unique_ptr<Ui::CodeSearchPanel> ui;
};
