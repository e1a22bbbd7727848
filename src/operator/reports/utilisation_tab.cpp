#include "utilisation_tab.h"
#include "ui_utilisation_tab.h"

#include "dates.h"
#include "fields.h"
#include "program_state.h"
#include "sent_reports_panel.h"
#include "text.h"
#include "today_field.h"

namespace
{
enum Term { Days, Months, Years, Date };
} // namespace

UtilisationTab::UtilisationTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::UtilisationTab>())
    , m_sentReports(new SentReportsPanel(parts.exchange))
{
    ui->setupUi(this);
    ui->columns->addWidget(m_sentReports, 1);
    ui->columns->setStretch(0, 1);
    followToday(ui->dtpProduce);
    followToday(ui->dtpSrokGodn, [](const QDate &today) { return today.addYears(1); });
    keepDigits(ui->edSrokDay, 4);

    connect(ui->cbOtchet, &QComboBox::currentIndexChanged, this, &UtilisationTab::showFields);
    connect(ui->cbVidSrok, &QComboBox::currentIndexChanged, this, &UtilisationTab::cbVidSrokSelect);
    connect(ui->edSrokDay, &QLineEdit::textChanged, this, &UtilisationTab::showExpiry);
    connect(ui->dtpProduce, &QDateEdit::dateChanged, this, &UtilisationTab::showExpiry);

    connect(ui->bbGetFias, &QToolButton::clicked, this, &UtilisationTab::bbGetFiasClick);
    connect(ui->sbOtchet, &QPushButton::clicked, this, &UtilisationTab::sbOtchetClick);
    connect(m_sentReports, &SentReportsPanel::waitingChanged, this, &UtilisationTab::showSending);
    connect(m_sentReports, &SentReportsPanel::introductionWanted, this,
            &UtilisationTab::introductionWanted);

    using enum FieldOwner;
    const auto older = [](const QString &key) { return DocumentField::Place{{}, key}; };
    m_fields.take({{ui->cbOtchet, Choice},
                   {ui->cbBrak, Choice},
                   {ui->dtpProduce, Document},
                   {ui->edPart, Document},
                   {ui->edSer, Document},
                   {ui->cbVidSrok, Company, "Ut_vid", older("Ut_vid")},
                   {ui->dtpSrokGodn, Company, "Ut_date", older("Ut_date")},
                   {ui->edSrokDay, Company, "Ut_srok", older("Ut_srok")},
                   {ui->acbFias, Company, "vetisGuid", older("vetisGuid")},
                   {m_sentReports, Panel}});
    cbVidSrokSelect();
    showFields();
    showSending();
}

UtilisationTab::~UtilisationTab() = default;

void UtilisationTab::showAvailability(const Availability &available)
{
    m_canSend = available.hasCodes && available.tokenValid;
    showSending();
}

void UtilisationTab::showSending()
{
    ui->sbOtchet->setEnabled(m_canSend && !m_sentReports->isWaiting());
}

void UtilisationTab::activated()
{
    m_sentReports->showReports();
}

void UtilisationTab::showGroup(const ProductGroup &)
{
    showFields();
}

ReportKind UtilisationTab::kind() const
{
    return ui->cbOtchet->currentIndex() == 0 ? ReportKind::Utilisation : ReportKind::Dropout;
}

void UtilisationTab::showFields()
{
    const bool utilisation = kind() == ReportKind::Utilisation;
    const ProductGroup &group = m_state.group.group();
    QFormLayout *rows = ui->report;
    rows->setRowVisible(ui->dtpProduce, utilisation);
    rows->setRowVisible(ui->cbBrak, !utilisation);
    rows->setRowVisible(ui->pSrokGodn, utilisation && group.utilisationExpiry);
    rows->setRowVisible(ui->pFias, utilisation && group.utilisationFias);
    rows->setRowVisible(ui->edPart, utilisation && group.utilisationNumbers);
    rows->setRowVisible(ui->edSer, utilisation && group.utilisationNumbers);
    ui->sbOtchet->setText("Отправить отчет о " + reportSubject(kind()));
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
