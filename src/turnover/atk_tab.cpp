#include "atk_tab.h"
#include "ui_atk_tab.h"

AtkTab::AtkTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::AtkTab>())
{
    ui->setupUi(this);
}

AtkTab::~AtkTab() = default;
