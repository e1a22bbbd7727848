#include "print_tab.h"
#include "ui_print_tab.h"

PrintTab::PrintTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::PrintTab>())
{
    ui->setupUi(this);
}

PrintTab::~PrintTab() = default;
