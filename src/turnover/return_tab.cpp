/*
 * Puts the form into the tab; the destructor needs the complete Ui type.
 */
#include "return_tab.h"
#include "ui_return_tab.h"

ReturnTab::ReturnTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::ReturnTab>())
{
    ui->setupUi(this);
}

ReturnTab::~ReturnTab() = default;
