#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class AggregationTab;
}

/// "Формирование упаковки": packs goods into packages with codes of their own.
class AggregationTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit AggregationTab(ProgramState &state, QWidget *parent = nullptr);
    ~AggregationTab() override;

private:
    std::unique_ptr<Ui::AggregationTab> ui;
};
