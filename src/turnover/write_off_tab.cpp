/*
 * Builds the write-off form; deleting it needs the complete type included here.
 */
#include "write_off_tab.h"
#include "ui_write_off_tab.h"

WriteOffTab::WriteOffTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::WriteOffTab>())
{
    ui->setupUi(this);
}

WriteOffTab::~WriteOffTab() = default;
