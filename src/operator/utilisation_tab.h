#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class UtilisationTab;
}

/// "Нанесение": reports that codes have been put on goods.
class UtilisationTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit UtilisationTab(ProgramState &state, QWidget *parent = nullptr);
    ~UtilisationTab() override;

private:
    std::unique_ptr<Ui::UtilisationTab> ui;
};
