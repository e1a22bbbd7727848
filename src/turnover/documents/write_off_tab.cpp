#include "write_off_tab.h"
#include "ui_write_off_tab.h"

#include "activity.h"
#include "code_status_check.h"
#include "code_statuses.h"
#include "dialogs.h"
#include "document_checks.h"
#include "fields.h"
#include "program_state.h"
#include "text.h"
#include "today_field.h"
#include "write_off_document.h"

WriteOffTab::WriteOffTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::WriteOffTab>())
{
    ui->setupUi(this);
    followToday(ui->DateKill);

    const auto showNumber = [this] {
        showValid(ui->DocKill, !trimmedText(ui->DocKill->text()).isEmpty());
    };
    connect(ui->DocKill, &QLineEdit::textChanged, this, showNumber);
    connect(ui->cbRano, &QCheckBox::toggled, this, &WriteOffTab::cbRanoClick);
    connect(ui->cbVidAkt, &QComboBox::currentIndexChanged, this, &WriteOffTab::cbVidAktSelect);
    connect(ui->sbKill, &QPushButton::clicked, this, &WriteOffTab::sbKillClick);
    showNumber();
    cbRanoClick();
    cbVidAktSelect();

    using enum FieldOwner;
    m_fields.take({{ui->DocKill, Document},
                   {ui->edNamePD, Document},
                   {ui->DateKill, Document},
                   {ui->cbRano, Choice},
                   {ui->cbReason, Choice},
                   {ui->cbPodRemark, Choice},
                   {ui->cbVidAkt, Choice}});
}

WriteOffTab::~WriteOffTab() = default;

void WriteOffTab::showAvailability(const Availability &available)
{
    ui->sbKill->setVisible(available.hasCodes && available.tokenValid);
}

void WriteOffTab::cbRanoClick()
{
    const bool early = ui->cbRano->isChecked();
    ui->pSpisanie->setVisible(!early);
    ui->pAkt->setVisible(early);
}

void WriteOffTab::cbVidAktSelect()
{
    ui->edNamePD->setVisible(ui->cbVidAkt->currentText() == OtherDocument);
}

void WriteOffTab::sbKillClick()
{
    const Activity::Mark mark; // the table must not change between its check and the document
    if (CheckKill() && offerStatusCheck())
        send(writeOff());
}

bool WriteOffTab::CheckKill()
{
    return hasDates(this, {{ui->DateKill}}) &&
           hasCodesFor(this, m_state.codeTable,
                       "списывать нечего!\r\n"
                       "    Считайте Data Matrix сканером или загрузите из csv.") &&
           hasParticipantInn(this, m_state.participant) &&
           isFilled(this, ui->DocKill, "Вы не указали номер первичного документа") &&
           (!ui->cbRano->isChecked() || ui->cbVidAkt->currentText() != OtherDocument ||
            isFilled(this, ui->edNamePD, "Вы не указали название первичного документа"));
}

/// False when the user wanted the check and it didn't come to an end.
bool WriteOffTab::offerStatusCheck()
{
    if (ui->cbRano->isChecked() || !factsOf(m_state.codeTable, 0).status.isEmpty())
        return true;
    const QString needed =
        ui->cbPodRemark->isChecked() ? CodeStatus::Introduced : CodeStatus::Applied;
    return MessageDlgPosition("Для списания КМ они должны быть в статусе " + needed +
                                  "\r\nХотите проверить статус кодов перед списанием?",
                              QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel,
                              this) != QMessageBox::Ok ||
           checkCodeStatus(this, m_parts.exchange);
}

WriteOff WriteOffTab::writeOff() const
{
    using Kind = WriteOff::Kind;
    const Kind applied = ui->cbPodRemark->isChecked() ? Kind::AppliedCodes : Kind::Codes;
    return {.kind = ui->cbRano->isChecked() ? Kind::BeforeMarking : applied,
            .inn = m_state.participant.inn(),
            .reason = ui->cbReason->currentText(),
            .document = {.kind = ui->cbVidAkt->currentText(),
                         .number = documentNumber(ui->DocKill->text()),
                         .date = ui->DateKill->date(),
                         .name = trimmedText(ui->edNamePD->text())},
            .codes = identifiers(m_state.codeTable)};
}
