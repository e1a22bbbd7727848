/*
 * Shows the participant's stored id, or a fresh one from the operator after askForId(). Both go
 * through showId(), which hides the whole panel when the id is empty.
 */
#include "edo_id_panel.h"
#include "ui_edo_id_panel.h"

#include "busy.h"
#include "participant_account.h"
#include "program_state.h"

EdoIdPanel::EdoIdPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::EdoIdPanel>())
{
    ui->setupUi(this);
    connect(&state().participant, &Participant::anotherCompany, this, &EdoIdPanel::shown);
    shown();
}

EdoIdPanel::~EdoIdPanel() = default;

void EdoIdPanel::shown()
{
    if (!state().participant.inn().isEmpty())
        showId(storedEdoId(state()));
}

bool EdoIdPanel::askForId()
{
    const Busy busy(this);
    // The old id is out of sight while the request runs, and doesn't come back if it fails.
    showId({});
    const EdoIdAnswer answer = askEdoId(exchange());
    emit errorText(answer.error);
    showId(answer.id);
    return answer.error.isEmpty();
}

void EdoIdPanel::showId(const QString &id)
{
    ui->edEDO->setText(id);
    setVisible(!id.isEmpty());
}
