#include "code_search_panel.h"
#include "ui_code_search_panel.h"

#include "busy.h"
#include "code_information.h"
#include "code_search.h"
#include "code_statuses.h"
#include "dialogs.h"
#include "document_checks.h"
#include "fields.h"
#include "list_request.h"
#include "program_state.h"
#include "service_failure.h"
#include "today_field.h"
#include "unsaved_codes.h"

namespace
{
constexpr int gtinLength = 14;

// The service's codes for the entries of the lists; the first entry leaves the choice open.
const QStringList statuses = {"",
                              OperatorStatus::Emitted,
                              OperatorStatus::Applied,
                              OperatorStatus::Introduced,
                              OperatorStatus::Retired,
                              OperatorStatus::WrittenOff,
                              OperatorStatus::Disaggregation};
const QStringList emissionTypes = {"",       "LOCAL",     "FOREIGN", "REMAINS", "CROSSBORDER",
                                   "REMARK", "COMMISSION"};
const QList<std::optional<bool>> packings = {std::nullopt, true, false};

struct Search {
    std::vector<GridModel::Row> rows = {};
    bool isAnswered = false; ///< there are no other codes
    QString failure = {};    ///< why some may be missing
};

QString refusalOfLaterPage(const HttpReply &reply)
{
    const QString description = textOf(readAnswer(reply), "description");
    return "Ошибка получения кодов маркировки (%1) %2" +
           (description.isEmpty() ? QString() : ". Описание: " + description);
}

/// What has come stays when a later page fails or the user has had enough.
Search findCodes(Busy &busy, OperatorExchange &exchange, const CodeFilter &filter)
{
    busy.allowStop("ПРЕРВАТЬ");
    Search search;
    SearchPoint next;
    while (!search.isAnswered) {
        const int count = int(search.rows.size());
        const std::optional<HttpReply> reply = askPatiently(
            busy, "Найдено кодов: " + QString::number(count), count, 0,
            [&] { return askCodes(exchange, filter, next); }, "result");
        if (!reply || reply->isStopped)
            break;
        std::optional<FoundCodes> found = foundCodes(*reply);
        if (!found) {
            search.failure = failureText(
                Service::Monitoring, *reply,
                {.unanswered = monitoringUnavailable,
                 .refused = count > 0 ? refusalOfLaterPage(*reply)
                                      : u"Ошибка получения кодов маркировки (%1):  %2"_qs});
            break;
        }
        if (found->rows.empty() && !found->isLastPage) {
            // The next page is asked for by the last code of this one.
            search.failure = "Честный знак прислал пустую страницу";
            break;
        }
        search.isAnswered = found->isLastPage;
        next = found->next;
        std::move(found->rows.begin(), found->rows.end(), std::back_inserter(search.rows));
    }
    return search;
}
} // namespace

CodeSearchPanel::CodeSearchPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::CodeSearchPanel>())
{
    ui->setupUi(this);
    keepDigits(ui->GtEdit, gtinLength);
    keepDigits(ui->InnEdit, 12);
    followToday(ui->dtEmisEnd, latestApiDay);

    // The dates keep their place, or the form would jump with every click.
    QSizePolicy policy = ui->pDateEmis->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    ui->pDateEmis->setSizePolicy(policy);
    ui->pDateEmis->hide();
    connect(ui->cbDateEmis, &QCheckBox::toggled, ui->pDateEmis, &QWidget::setVisible);
    connect(ui->btnGetMyCIS, &QPushButton::clicked, this, &CodeSearchPanel::btnGetMyCISClick);

    ui->btnInfoOneKM->hide();
    connect(&state().codeTable, &CodeTable::contentChanged, this,
            &CodeSearchPanel::showAvailability);
    connect(&state().session, &Session::changed, this, &CodeSearchPanel::showAvailability);
    showAvailability();
}

CodeSearchPanel::~CodeSearchPanel() = default;

void CodeSearchPanel::offerCodeInformation(const std::function<void()> &show)
{
    connect(ui->btnInfoOneKM, &QPushButton::clicked, this, show);
    ui->btnInfoOneKM->show();
}

void CodeSearchPanel::showAvailability()
{
    ui->btnInfoOneKM->setEnabled(!state().codeTable.isEmpty() && state().session.TokenValid());
}

CodeFilter CodeSearchPanel::filter() const
{
    CodeFilter filter{.status = statuses.at(ui->cbStatKM->currentIndex()),
                      .emissionType = emissionTypes.at(ui->cbTipEmiss->currentIndex()),
                      .gtin = ui->GtEdit->text(),
                      .onlyPackages = ui->cbKITU->isChecked(),
                      .isPacked = packings.at(ui->cbAgr->currentIndex()),
                      .producerInn = ui->InnEdit->text()};
    if (ui->cbDateEmis->isChecked())
        filter.emitted = {ui->dtEmisN->date(), ui->dtEmisEnd->date()};
    return filter;
}

void CodeSearchPanel::btnGetMyCISClick()
{
    const Activity::Mark mark;
    const bool byDate = ui->cbDateEmis->isChecked();
    if (!hasDates(this, {{ui->dtEmisN, byDate}, {ui->dtEmisEnd, byDate}}))
        return;
    emit errorText({});
    if (const QString gtin = ui->GtEdit->text(); !gtin.isEmpty())
        ui->GtEdit->setText(gtin.rightJustified(gtinLength, '0'));
    if (!mayLoseCodes(this, state()))
        return;

    Search search;
    bool isFound = false;
    {
        Busy busy(this);
        search = findCodes(busy, exchange(), filter());
        isFound = !search.rows.empty();
        // Without an answer the codes before stay.
        if (isFound || search.isAnswered) {
            state().codeTable.load(std::move(search.rows), codeLayout(TableContent::FoundCodes),
                                   TableSource::CZ);
            state().codeTable.untitleEmptyColumns();
        }
    }
    if (!isFound) {
        emit errorText(search.isAnswered ? "Коды маркировки в статусе \"" +
                                               ui->cbStatKM->currentText() + "\" отсутствуют"
                                         : search.failure);
        return;
    }
    if (!search.isAnswered)
        showMessage(this, onlyPart(state().codeTable.rows(), search.failure));
    emit codesTransferred();
}
