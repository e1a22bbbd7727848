#pragma once

#include "edo_list.h"
#include "operator_panel.h"

#include <memory>
#include <optional>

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

    void cbInputClick() { showIncoming(); }
    void showIncoming();
    void sbOutputClick();
    /// Asks for the present list again; the user stays where he is.
    void refresh();

signals:
    void commandWanted(EdoCommand command, const ListedEdoDocument &document);
    void fileWanted(); ///< an invoice out of a file that the user chooses

private:
    /// Which of the two lists the journal has; nothing when it has another one.
    std::optional<EdoDirection> direction();
    ListedEdoDocument chosen(); ///< without an id when there is none
    void ask(EdoDirection direction);
    void showDocument();
    void sgZakazDblClick();

    std::unique_ptr<Ui::EdoJournalPanel> ui;
};
