#include "utilisation_tab.h"
#include "ui_utilisation_tab.h"

#include "dates.h"
#include "fields.h"
#include "folders.h"
#include "program_state.h"
#include "text.h"

namespace
{
enum Report { Utilisation, Dropout };
enum Term { Days, Months, Years, Date };
} // namespace

UtilisationTab::UtilisationTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::UtilisationTab>())
{
    ui->setupUi(this);
    const QDate today = now().date();
    ui->dtpProduce->setDate(today);
    ui->dtpSrokGodn->setDate(today.addYears(1));
    keepDigits(ui->edSrokDay, 4);

    connect(ui->cbOtchet, &QComboBox::currentIndexChanged, this, &UtilisationTab::showFields);
    connect(ui->cbVidSrok, &QComboBox::currentIndexChanged, this, &UtilisationTab::cbVidSrokSelect);
    connect(ui->edSrokDay, &QLineEdit::textChanged, this, &UtilisationTab::showExpiry);
    connect(ui->dtpProduce, &QDateEdit::dateChanged, this, &UtilisationTab::showExpiry);

    LoadUtSettings();
    cbVidSrokSelect();
    showGroup(state.group.group());
    disableUnfinished();
}

UtilisationTab::~UtilisationTab() = default;

void UtilisationTab::LoadUtSettings()
{
    const QString &inn = m_state.participant.inn();
    if (inn.isEmpty())
        return;
    const Settings &settings = m_state.settings;
    const QDate today = now().date();
    const int term = settings.ReadInteger(inn, "Ut_vid");
    ui->cbVidSrok->setCurrentIndex(term >= Days && term <= Date ? term : Days);
    ui->dtpSrokGodn->setDate(
        toDate(settings.ReadString(inn, "Ut_date", dateText(today))).value_or(today.addYears(1)));
    ui->edSrokDay->setText(settings.ReadString(inn, "Ut_srok"));
    ui->acbFias->setEditText(settings.ReadString(inn, "vetisGuid"));
}

void UtilisationTab::SaveUtSettings()
{
    const QString &inn = m_state.participant.inn();
    if (inn.isEmpty())
        return;
    Settings &settings = m_state.settings;
    settings.WriteInteger(inn, "Ut_vid", ui->cbVidSrok->currentIndex());
    settings.WriteString(inn, "Ut_srok", ui->edSrokDay->text());
    settings.WriteString(inn, "Ut_date", dateText(ui->dtpSrokGodn->date()));
    settings.WriteString(inn, "vetisGuid", ui->acbFias->currentText());
}

void UtilisationTab::showAvailability(const Availability &available)
{
    ui->sbOtchet->setEnabled(available.hasCodes && available.tokenValid);
    disableUnfinished();
}

/// What these buttons do is still to be built.
void UtilisationTab::disableUnfinished()
{
    for (QWidget *button :
         QWidgetList{ui->sbOtchet, ui->sbStatusReport, ui->sbKvitance, ui->bbGetFias})
        button->setEnabled(false);
}

void UtilisationTab::activated()
{
    const IniFile reports(Folders::programFolder() + "/reports.ini");
    ui->cbRep->setEntries(reports.ReadSectionValues("active report"));
}

void UtilisationTab::showGroup(const ProductGroup &group)
{
    m_expiry = group.utilisationExpiry.value_or(m_expiry);
    m_fias = group.utilisationFias.value_or(m_fias);
    m_numbers = group.numbers;
    showFields();
}

void UtilisationTab::showFields()
{
    const bool utilisation = ui->cbOtchet->currentIndex() == Utilisation;
    QFormLayout *rows = ui->report;
    rows->setRowVisible(ui->dtpProduce, utilisation);
    rows->setRowVisible(ui->cbBrak, !utilisation);
    rows->setRowVisible(ui->pSrokGodn, utilisation && m_expiry);
    rows->setRowVisible(ui->pFias, m_fias);
    rows->setRowVisible(ui->edPart, m_numbers);
    rows->setRowVisible(ui->edSer, m_numbers);
    ui->sbOtchet->setText(utilisation ? QString("Отправить отчет о нанесении")
                                      : "Отправить отчет о отбраковке");
}

void UtilisationTab::cbVidSrokSelect()
{
    const bool isDate = ui->cbVidSrok->currentIndex() == Date;
    ui->edSrokDay->setVisible(!isDate);
    ui->dtpSrokGodn->setEnabled(isDate);
    showExpiry();
}

/// The expiry date that follows from production date and term.
void UtilisationTab::showExpiry()
{
    const std::optional<int> term = toInteger(ui->edSrokDay->text());
    if (!term)
        return;
    const QDate produced = ui->dtpProduce->date();
    switch (ui->cbVidSrok->currentIndex()) {
    case Days:
        ui->dtpSrokGodn->setDate(produced.addDays(*term));
        break;
    case Months:
        ui->dtpSrokGodn->setDate(produced.addMonths(*term));
        break;
    case Years:
        ui->dtpSrokGodn->setDate(produced.addYears(*term));
        break;
    }
}
