/*
 * Holds the period for the lists of electronic documents, which starts as the last month up to
 * today, and shows or hides the group of controls for a single document. Whether that group is
 * visible follows the shared journal, whose signals lead to showDocument().
 */
#include "edo_journal_panel.h"
#include "ui_edo_journal_panel.h"

#include "dates.h"
#include "fields.h"
#include "journal.h"

EdoJournalPanel::EdoJournalPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::EdoJournalPanel>())
{
    ui->setupUi(this);
    const QDate today = now().date();
    ui->dtEDO_N->setDate(today.addMonths(-1));
    ui->dtEDO_E->setDate(today);
    keepDigits(ui->edKolEDO, 5);

    // Both signals are needed, because the answer depends on mode and rows together: rows in
    // another mode don't show the group, nor does an empty list in an EDO mode.
    connect(&journal(), &Journal::listChanged, this, &EdoJournalPanel::showDocument);
    connect(&journal(), &Journal::modeChanged, this, &EdoJournalPanel::showDocument);
    showDocument();
    disableUnfinished();
}

EdoJournalPanel::~EdoJournalPanel() = default;

void EdoJournalPanel::showDocument()
{
    const ZakazGridMode mode = journal().mode();
    const bool isEdo = mode == ZakazGridMode::EDO_IN || mode == ZakazGridMode::EDO_OU;
    ui->gbDocEdo->setVisible(isEdo && journal().listRows() > 0);
}

void EdoJournalPanel::disableUnfinished()
{
    for (QWidget *command : QWidgetList{ui->cbInput, ui->sbOutput, ui->gbDocEdo, ui->sbEDOOpen})
        command->setEnabled(false);
}
