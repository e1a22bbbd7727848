#include "correction_tab.h"
#include "ui_correction_tab.h"

CorrectionTab::CorrectionTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::CorrectionTab>())
{
    ui->setupUi(this);
}

CorrectionTab::~CorrectionTab() = default;
