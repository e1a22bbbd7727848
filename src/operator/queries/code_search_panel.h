#pragma once

#include "operator_panel.h"

#include <functional>
#include <memory>

namespace Ui
{
class CodeSearchPanel;
}
struct CodeFilter;

/// "Коды маркировки": which of the participant's codes are to be fetched into the code table.
class CodeSearchPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit CodeSearchPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~CodeSearchPanel() override;

    /// Offers "Информация по CIS". The function tells about the code that is chosen in the main
    /// window's table.
    void offerCodeInformation(const std::function<void()> &show);

private:
    void showAvailability();
    void btnGetMyCISClick();
    CodeFilter filter() const;

    std::unique_ptr<Ui::CodeSearchPanel> ui;
};
