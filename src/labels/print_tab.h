#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class PrintTab;
}

/// "Печать кодов": labels for the codes of the table.
class PrintTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit PrintTab(ProgramState &state, QWidget *parent = nullptr);
    ~PrintTab() override;

private:
    std::unique_ptr<Ui::PrintTab> ui;
};
