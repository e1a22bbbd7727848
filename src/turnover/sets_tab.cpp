/*
 * Builds the tab from its form and adds no behaviour to DocumentTab.
 */
#include "sets_tab.h"
#include "ui_sets_tab.h"

SetsTab::SetsTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::SetsTab>())
{
    ui->setupUi(this);
}

SetsTab::~SetsTab() = default;
