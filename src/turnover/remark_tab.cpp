/*
 * Puts the form into the tab; the destructor needs the complete Ui type.
 */
#include "remark_tab.h"
#include "ui_remark_tab.h"

RemarkTab::RemarkTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::RemarkTab>())
{
    ui->setupUi(this);
}

RemarkTab::~RemarkTab() = default;
