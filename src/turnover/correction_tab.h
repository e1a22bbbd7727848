#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class CorrectionTab;
}

/// "Корректировка": corrects what the operator knows about codes.
class CorrectionTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit CorrectionTab(ProgramState &state, QWidget *parent = nullptr);
    ~CorrectionTab() override;

private:
    std::unique_ptr<Ui::CorrectionTab> ui;
};
