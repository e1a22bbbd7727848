#pragma once

#include "operator_panel.h"

#include <memory>

namespace Ui
{
class EdoJournalPanel;
}

/// The lists of electronic documents, and what can be done with the one that is chosen in the
/// journal.
class EdoJournalPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit EdoJournalPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~EdoJournalPanel() override;

private:
    void showDocument();
    void disableUnfinished();

    std::unique_ptr<Ui::EdoJournalPanel> ui;
};
