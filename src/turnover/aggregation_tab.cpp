#include "aggregation_tab.h"
#include "ui_aggregation_tab.h"

AggregationTab::AggregationTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::AggregationTab>())
{
    ui->setupUi(this);
}

AggregationTab::~AggregationTab() = default;
