#include "sent_reports_panel.h"
#include "ui_sent_reports_panel.h"

#include "busy.h"
#include "code_information.h"
#include "code_layout.h"
#include "code_table.h"
#include "colours.h"
#include "dates.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "report_codes.h"
#include "report_texts.h"
#include "station_check.h"
#include "text.h"
#include "tray.h"
#include "unsaved_codes.h"

#include <chrono>

using namespace std::chrono_literals;

namespace
{
constexpr int idLength = 36;
constexpr int statusBatch = 1000;

IniFile sentReports(const ProgramState &state)
{
    return IniFile(state.folder.file("reports.ini"));
}
const QString Section = "active report";
const QString CompanySection = "report of company"; ///< the INN of who has sent it

/// Asks the station, and tells the user when it gives no answer.
template <typename Question>
auto answerFor(QWidget *asking, Question question)
{
    const auto answer = [&] {
        const Busy busy(asking);
        return question();
    }();
    if (!answer.message.isEmpty())
        showMessage(asking, answer.message);
    return answer;
}
} // namespace

SentReportsPanel::SentReportsPanel(OperatorExchange &exchange, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::SentReportsPanel>())
    , m_exchange(exchange)
{
    ui->setupUi(this);
    m_tmOtchet.setObjectName("tmOtchet");
    m_tmOtchet.setSingleShot(true);
    m_tmOtchet.setInterval(1s);
    connect(&m_tmOtchet, &QTimer::timeout, this,
            [this] { Activity::instance().whenIdle(this, [this] { tmOtchetTimer(); }); });
    connect(&exchange.state().participant, &Participant::anotherCompany, this, [this] {
        showReports();
        ui->pReportStatus->clear();
    });
    connect(ui->sbStatusReport, &QPushButton::clicked, this,
            &SentReportsPanel::sbStatusReportClick);
    connect(ui->sbKvitance, &QPushButton::clicked, this, &SentReportsPanel::sbKvitanceClick);
}

SentReportsPanel::~SentReportsPanel() = default;

void SentReportsPanel::showReports()
{
    const IniFile reports = sentReports(m_exchange.state());
    const QString &company = m_exchange.state().participant.company();
    QSet<QString> others; // of which this one's station knows nothing
    for (const QString &line : reports.ReadSectionValues(CompanySection)) {
        if (line.section('=', 1) != company)
            others << line.section('=', 0, 0);
    }
    QStringList own = reports.ReadSectionValues(Section);
    own.removeIf([&](const QString &line) { return others.contains(line.section('=', 0, 0)); });
    ui->cbRep->setEntries(own);
}

void SentReportsPanel::reportSent(ReportKind kind, const QString &reportId)
{
    const QString time = now().toString("dd.MM.yyyy_hh:mm:ss");
    IniFile reports = sentReports(m_exchange.state());
    reports.WriteString(Section, reportId, time);
    if (const QString &company = m_exchange.state().participant.company(); !company.isEmpty())
        reports.WriteString(CompanySection, reportId, company);
    showReports();
    ui->cbRep->setCurrentText(reportId + "=" + time);
    {
        const Busy busy(this);
        Activity::pause(1s); // before that the station does not know its own report
    }
    const QString status = askStatus(reportId);
    const QString question = "Отчет о " + reportSubject(kind) + " " + reportId +
                             " отправлен. Его статус: " + ReportStatus(status) +
                             "\r\nОбработка отчета может длиться до 10 минут"
                             "\r\nВы хотите получить квитанцию по завершению?";
    if (MessageDlgPosition(question, QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel,
                           this) != QMessageBox::Ok)
        return;
    m_awaitedKind = kind;
    m_awaitedBy = m_exchange.state().participant.inn();
    waitFor(reportId);
    m_tmOtchet.start();
}

void SentReportsPanel::waitFor(const QString &reportId)
{
    m_awaited = reportId;
    for (QWidget *command : QWidgetList{ui->cbRep, ui->sbStatusReport, ui->sbKvitance})
        command->setEnabled(!isWaiting());
    emit waitingChanged();
}

void SentReportsPanel::tmOtchetTimer()
{
    const Activity::Mark mark;
    if (m_exchange.state().participant.inn() != m_awaitedBy) {
        waitFor({}); // another participant's connection doesn't know the report
        return;
    }
    const QString status = askStatus(m_awaited);
    Tray::instance().notice(Tray::Kind::Message, "Cтатус отчета о " + reportSubject(m_awaitedKind) +
                                                     " " + m_awaited + ": " + ReportStatus(status));
    if (!isFinalReportStatus(status)) {
        m_tmOtchet.start(60s);
        return;
    }
    LoadUtReceipt(status);
    waitFor({});
}

void SentReportsPanel::LoadUtReceipt(const QString &status)
{
    const std::optional<Receipt> receipt = askReceipt(m_awaited);
    const QString document = receipt ? askDocument(m_awaited, receipt->documentId) : QString();
    if (document.isEmpty())
        return;
    if (!m_exchange.state().codeTable.isEmpty()) {
        showResults(m_exchange.state().codeTable, codeResults(document));
        renewStatuses();
    }

    Dialogs::Message message;
    message.icon = QMessageBox::Warning;
    message.title = "Подтверждение получения квитанции";
    bool leadsToIntroduction = false;
    if (status == "FAILED" || status == "REJECTED") {
        message.icon = QMessageBox::Critical;
        message.text = "ОШИБКА!\r\nОбработка отчета прервана\r\n\r\nПодробности смотрите в таблице";
    } else if (status == "PARTIALLY") {
        message.text =
            "ВНИМАНИЕ!\r\nОтчет обработан частично\r\n\r\nПодробности смотрите в таблице";
    } else {
        message.text =
            "ВНИМАНИЕ!\r\nКвитанция отчета о " + reportSubject(m_awaitedKind) + " успешно получена";
        // Codes that have dropped out are never introduced.
        leadsToIntroduction = m_awaitedKind == ReportKind::Utilisation;
        if (leadsToIntroduction)
            message.text += "\r\n\r\nНе забудьте ввести коды в оборот";
    }
    Dialogs::instance().message(this, message);
    if (leadsToIntroduction)
        emit introductionWanted();
}

void SentReportsPanel::renewStatuses()
{
    CodeTable &table = m_exchange.state().codeTable;
    const int rows = table.rows();
    Busy busy(this);
    for (int first = 0; first < rows; first += statusBatch) {
        busy.progress("Проверка статуса кодов", first, rows);
        const int last = std::min(first + statusBatch, rows) - 1;
        if (!InfoStatusAllCIS(m_exchange, table, first, last))
            return;
    }
}

void SentReportsPanel::sbStatusReportClick()
{
    const QString reportId = chosenReport();
    if (reportId.isEmpty())
        return;
    const Activity::Mark mark;
    const QString status = askStatus(reportId);
    const QString text = ReportStatus(status);
    QPalette colours = palette();
    if (status == "FAILED" || status.isEmpty())
        colours.setColor(QPalette::WindowText, readable(Qt::red, colours));
    else if (status == "SENT")
        colours.setColor(QPalette::WindowText, readable(Qt::blue, colours));
    ui->pReportStatus->setPalette(colours);
    ui->pReportStatus->setText(text);
    Tray::instance().notice(Tray::Kind::Message, "Cтатус обработки отчета: " + text);
}

void SentReportsPanel::sbKvitanceClick()
{
    const QString reportId = chosenReport();
    if (reportId.isEmpty())
        return;
    const Activity::Mark mark;
    const std::optional<Receipt> receipt = askReceipt(reportId);
    if (!receipt)
        return;
    if (!receipt->text.isEmpty())
        showMessage(this, "РЕЗУЛЬТАТ ОБРАБОТКИ ОТЧЕТА: \r\n" + receipt->text);
    const QString document = askDocument(reportId, receipt->documentId);
    if (document.isEmpty())
        return;

    std::vector<GridModel::Row> rows;
    const CodeLayout &layout = codeLayout(TableContent::ReportedCodes);
    for (const CodeResult &result : codeResults(document)) {
        CodeFacts facts;
        facts.identifier = result.identifier;
        facts.extendedStatus = result.description;
        setFacts(rows.emplace_back(), layout, facts);
    }
    if (rows.empty()) {
        // The user's codes are not given up for an empty table.
        showMessage(this, "В квитанции нет кодов маркировки");
        return;
    }
    if (!mayLoseCodes(this, m_exchange.state()))
        return;
    m_exchange.state().codeTable.load(std::move(rows), layout, TableSource::CZ);
}

QString SentReportsPanel::chosenReport()
{
    const QString reportId = trimmedText(ui->cbRep->currentText()).left(idLength);
    if (reportId.size() == idLength)
        return reportId;
    showMessage(this, "Номер отчета должен содержать 36 символов");
    return {};
}

QString SentReportsPanel::askStatus(const QString &reportId)
{
    if (!checkStation(m_exchange, this, CheckedFrom::OtherWindow))
        return {};
    return answerFor(this, [&] { return ReportInfo(m_exchange, reportId); }).text;
}

std::optional<Receipt> SentReportsPanel::askReceipt(const QString &reportId)
{
    if (!checkStation(m_exchange, this, CheckedFrom::OtherWindow))
        return {};
    const Receipt receipt = answerFor(this, [&] { return GetReceipts(m_exchange, reportId); });
    return receipt.message.isEmpty() ? std::optional(receipt) : std::nullopt;
}

QString SentReportsPanel::askDocument(const QString &reportId, const QString &documentId)
{
    return answerFor(this, [&] { return GetDocument(m_exchange, reportId, documentId); }).text;
}
