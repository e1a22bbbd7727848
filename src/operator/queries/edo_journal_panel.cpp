#include "edo_journal_panel.h"
#include "ui_edo_journal_panel.h"

#include "busy.h"
#include "dialogs.h"
#include "document_checks.h"
#include "fields.h"
#include "journal.h"
#include "today_field.h"

EdoJournalPanel::EdoJournalPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::EdoJournalPanel>())
{
    ui->setupUi(this);
    followToday(ui->dtEDO_N, [](const QDate &today) { return today.addMonths(-1); });
    followToday(ui->dtEDO_E);
    keepCount(ui->edKolEDO, 5);
    connect(ui->cbInput, &QPushButton::clicked, this, &EdoJournalPanel::cbInputClick);
    connect(ui->sbOutput, &QPushButton::clicked, this, &EdoJournalPanel::sbOutputClick);
    connect(ui->sbEDOOpen, &QPushButton::clicked, this, &EdoJournalPanel::fileWanted);

    const std::pair<QPushButton *, EdoCommand> commands[] = {
        {ui->sbSign_EDO, EdoCommand::Accept},     {ui->sbViewEDO, EdoCommand::View},
        {ui->sbViewPdf, EdoCommand::ViewPdf},     {ui->sbSkanEDO, EdoCommand::ViewCodes},
        {ui->sbSaveEDO_xml, EdoCommand::SaveXml}, {ui->sbSaveEDO_pdf, EdoCommand::SavePdf},
        {ui->sbSaveEDO_zip, EdoCommand::SaveZip}};
    for (const auto &[button, command] : commands) {
        connect(button, &QPushButton::clicked, this, [this, wanted = command] {
            emit errorText({});
            emit commandWanted(wanted, chosen());
        });
    }

    connect(&journal(), &Journal::listChanged, this, &EdoJournalPanel::showDocument);
    connect(&journal(), &Journal::modeChanged, this, &EdoJournalPanel::showDocument);
    connect(&journal(), &Journal::rowChosen, this, &EdoJournalPanel::showDocument);
    connect(&journal(), &Journal::rowOpened, this, &EdoJournalPanel::sgZakazDblClick);
    showDocument();
}

EdoJournalPanel::~EdoJournalPanel() = default;

std::optional<EdoDirection> EdoJournalPanel::direction()
{
    if (journal().mode() == ZakazGridMode::EDO_IN)
        return EdoDirection::Incoming;
    if (journal().mode() == ZakazGridMode::EDO_OU)
        return EdoDirection::Outgoing;
    return std::nullopt;
}

ListedEdoDocument EdoJournalPanel::chosen()
{
    const int row = journal().currentRow();
    const std::optional<EdoDirection> listed = direction();
    if (row < 0 || !listed)
        return {};
    return listedEdoDocument(journal().list().row(row), *listed);
}

void EdoJournalPanel::showIncoming()
{
    ask(EdoDirection::Incoming);
}

void EdoJournalPanel::sbOutputClick()
{
    ask(EdoDirection::Outgoing);
}

void EdoJournalPanel::refresh()
{
    const std::optional<EdoDirection> listed = direction();
    if (!listed)
        return;
    const QString id = chosen().id;
    ask(*listed);
    for (int row = 0; row < journal().listRows(); ++row) {
        if (journal().list().text(row, EdoId) == id)
            journal().setCurrentRow(row);
    }
}

void EdoJournalPanel::ask(EdoDirection direction)
{
    if (!hasDates(this, {{ui->dtEDO_N}, {ui->dtEDO_E}}))
        return;
    const bool isIncoming = direction == EdoDirection::Incoming;
    const ZakazGridMode mode = isIncoming ? ZakazGridMode::EDO_IN : ZakazGridMode::EDO_OU;
    const EdoListQuery query{ui->dtEDO_N->date(), ui->dtEDO_E->date(),
                             edoLimit(ui->edKolEDO->text())};
    ui->edKolEDO->setText(QString::number(query.most));
    emit errorText({});
    journal().setMode(mode);
    journal().ClearZakazGrid();
    EdoList list;
    {
        const Busy busy(this);
        list = askEdoList(exchange(), direction, query);
        if (!list.rows.empty())
            journal().show(mode, edoTitles(direction), std::move(list.rows), {},
                           std::exchange(list.remark, {}));
    }
    if (list.isAnswered || isIncoming)
        emit errorText(list.remark);
    else
        showMessage(this, list.remark);
}

void EdoJournalPanel::showDocument()
{
    ui->gbDocEdo->setVisible(direction() && journal().listRows() > 0);
    const ListedEdoDocument document = chosen();
    const bool isChosen = !document.id.isEmpty();
    ui->sbSign_EDO->setEnabled(isChosen && document.canBeAccepted());
    for (QPushButton *button : {ui->sbViewEDO, ui->sbSkanEDO})
        button->setEnabled(isChosen && document.canBeViewed());
    for (QPushButton *button :
         {ui->sbViewPdf, ui->sbSaveEDO_xml, ui->sbSaveEDO_pdf, ui->sbSaveEDO_zip})
        button->setEnabled(isChosen);
}

void EdoJournalPanel::sgZakazDblClick()
{
    const ListedEdoDocument document = chosen();
    if (document.id.isEmpty() || !document.canBeViewed())
        return;
    emit errorText({});
    if (document.direction == EdoDirection::Incoming) {
        const Busy busy(this);
        GetJsonID_EDO(exchange(), document.id);
    }
    emit commandWanted(EdoCommand::View, document);
}
