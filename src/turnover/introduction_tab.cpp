#include "introduction_tab.h"
#include "ui_introduction_tab.h"

IntroductionTab::IntroductionTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::IntroductionTab>())
{
    ui->setupUi(this);
}

IntroductionTab::~IntroductionTab() = default;
