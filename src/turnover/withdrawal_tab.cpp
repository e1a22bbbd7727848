/*
 * Builds the withdrawal form and leaves all other behaviour to the DocumentTab base class.
 */
#include "withdrawal_tab.h"
#include "ui_withdrawal_tab.h"

WithdrawalTab::WithdrawalTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::WithdrawalTab>())
{
    ui->setupUi(this);
}

WithdrawalTab::~WithdrawalTab() = default;
