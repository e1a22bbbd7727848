#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class WithdrawalTab;
}

/// "Вывод из оборота": withdraws goods from circulation.
class WithdrawalTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit WithdrawalTab(ProgramState &state, QWidget *parent = nullptr);
    ~WithdrawalTab() override;

private:
    std::unique_ptr<Ui::WithdrawalTab> ui;
};
