#include "participant_panel.h"
#include "ui_participant_panel.h"

#include "busy.h"
#include "company_lookup.h"
#include "dialogs.h"
#include "fields.h"
#include "program_state.h"
#include "text.h"

ParticipantPanel::ParticipantPanel(ProgramState &state, CompanyLookup &companies, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::ParticipantPanel>())
    , m_state(state)
    , m_companies(companies)
{
    ui->setupUi(this);
    for (const ProductGroup &group : productGroups()) {
        if (group.isInSelector)
            ui->cbGrupp->addItem(group.name);
    }
    ui->cbGrupp->setCurrentText(state.group.group().name);
    ui->pTgGrupp->hide(); // the program works with tyres
    connect(ui->cbGrupp, &QComboBox::currentTextChanged, &state.group, &CurrentGroup::select);

    keepDigits(ui->INN_CZ, 12);
    ui->INN_CZ->setText(state.participant.inn());
    ui->edPolz->setText(state.participant.userName());
    INN_CZChange();
    connect(ui->INN_CZ, &QLineEdit::textChanged, this, &ParticipantPanel::INN_CZChange);
    connect(ui->INN_CZ, &QLineEdit::editingFinished, this, &ParticipantPanel::INN_CZExit);
    connect(ui->edPolz, &QLineEdit::textChanged, &state.participant, &Participant::setUserName);
    connect(ui->BitBtn6, &QPushButton::clicked, this, &ParticipantPanel::BitBtn6Click);
    // Signing in with another certificate changes the participant elsewhere.
    connect(&state.participant, &Participant::changed, this, &ParticipantPanel::showParticipant);
    connect(&state.participant, &Participant::innWanted, this, [this] {
        showValid(ui->INN_CZ, false);
        focusInn();
    });
}

ParticipantPanel::~ParticipantPanel() = default;

void ParticipantPanel::focusInn()
{
    ui->INN_CZ->setFocus();
}

QString ParticipantPanel::companyName(const QString &inn)
{
    const Busy busy(this);
    return m_companies.SearchNameFromINN(inn);
}

void ParticipantPanel::store()
{
    m_state.settings.WriteString("Application", "LastGrupp", ui->cbGrupp->currentText());
    if (m_state.participant.isValid())
        m_state.participant.store();
}

void ParticipantPanel::INN_CZChange()
{
    m_state.participant.setInn(ui->INN_CZ->text());
    showValid(ui->INN_CZ, m_state.participant.isValid());
}

void ParticipantPanel::INN_CZExit()
{
    if (!m_state.participant.isValid() || !ui->INN_CZ->isModified())
        return;
    ui->INN_CZ->setModified(false);
    if (const QString name = companyName(ui->INN_CZ->text()); !name.isEmpty())
        ui->edPolz->setText(name);
}

void ParticipantPanel::lookUpName()
{
    const QString name = companyName(ui->INN_CZ->text());
    if (!name.isEmpty())
        ui->edPolz->setText(name);
    else if (!m_companies.missingSetting().isEmpty())
        showWarning(this, m_companies.missingSetting());
}

void ParticipantPanel::showParticipant()
{
    if (trimmedText(ui->INN_CZ->text()) != m_state.participant.inn())
        ui->INN_CZ->setText(m_state.participant.inn());
    if (ui->edPolz->text() != m_state.participant.userName())
        ui->edPolz->setText(m_state.participant.userName());
}
