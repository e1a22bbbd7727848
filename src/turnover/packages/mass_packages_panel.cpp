#include "mass_packages_panel.h"
#include "ui_mass_packages_panel.h"

#include "fields.h"
#include "program_state.h"

#include <QHeaderView>

MassPackagesPanel::MassPackagesPanel(ProgramState &state, QWidget *parent)
    : QGroupBox(parent)
    , ui(std::make_unique<Ui::MassPackagesPanel>())
    , m_state(state)
{
    ui->setupUi(this);
    ui->sgKitu->horizontalHeader()->hide();
    keepDigits(ui->edDivKitu, 6);
    ClearKituGrid();
    showAvailability({});
}

MassPackagesPanel::~MassPackagesPanel() = default;

void MassPackagesPanel::showAvailability(const Availability &available)
{
    ui->bDivKitu->setEnabled(available.hasCodes);
    disableUnbuilt();
}

void MassPackagesPanel::disableUnbuilt()
{
    for (QWidget *button : {ui->sbOpenUpak, ui->bDivKitu, ui->sbSaveKiguXls})
        button->setEnabled(false);
}

void MassPackagesPanel::ClearKituGrid()
{
    for (QWidget *panel : {ui->pDivKitu, ui->pSaveKiguXls, ui->pKituAll})
        panel->hide();
    ui->sgKitu->grid().replaceRows({}, 1);
    ui->pColKITU->clear();
    hide();
}
