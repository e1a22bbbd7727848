#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class IntroductionTab;
}

/// "Ввод в оборот": introduces goods into circulation.
class IntroductionTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit IntroductionTab(ProgramState &state, QWidget *parent = nullptr);
    ~IntroductionTab() override;

private:
    std::unique_ptr<Ui::IntroductionTab> ui;
};
