#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class ReturnTab;
}

/// "Возврат в оборот": returns goods into circulation.
class ReturnTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit ReturnTab(ProgramState &state, QWidget *parent = nullptr);
    ~ReturnTab() override;

private:
    std::unique_ptr<Ui::ReturnTab> ui;
};
