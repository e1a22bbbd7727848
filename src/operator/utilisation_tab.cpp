#include "utilisation_tab.h"
#include "ui_utilisation_tab.h"

UtilisationTab::UtilisationTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::UtilisationTab>())
{
    ui->setupUi(this);
}

UtilisationTab::~UtilisationTab() = default;
