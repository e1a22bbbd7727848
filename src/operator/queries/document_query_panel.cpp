#include "document_query_panel.h"
#include "ui_document_query_panel.h"

#include "busy.h"
#include "code_information.h"
#include "dialogs.h"
#include "doc_info.h"
#include "document_checks.h"
#include "document_list.h"
#include "journal.h"
#include "list_request.h"
#include "service_failure.h"
#include "today_field.h"

#include <QAction>
#include <QSet>

#include <utility>

namespace
{
struct Found {
    std::vector<GridModel::Row> rows = {};
    QString error = {};   ///< for the error label
    QString details = {}; ///< what the service has to say besides
};

/// Why there are no rows, or no more of them.
Found failed(const HttpReply &reply, const QString &refused)
{
    Found found;
    found.error = failureText(Service::Monitoring, reply,
                              {.unanswered = operatorUnavailable, .refused = refused});
    if (reply.code == 200)
        found.error = " Не удалось разобрать ответ от сервера ";
    const Json answer = readAnswer(reply);
    for (const Json &error : memberOf(answer, "errors"))
        found.details += textOf(error, "message") + "\r\n";
    if (found.details.trimmed() == textOf(answer, "error_message").trimmed())
        found.details.clear();
    return found;
}

Found findDocuments(OperatorExchange &exchange, const ListedKind &kind, const Period &period)
{
    const HttpReply reply = askDocuments(exchange, kind, period);
    if (!isList(reply))
        return failed(reply, "Ошибка получения журнала документов (%1):  %2");
    const Json answer = readAnswer(reply);
    Found found{.rows = documentRows(answer, kind.sort)};
    if (found.rows.empty())
        found.error = " Документов не найдено";
    else if (leavesOutDocuments(answer))
        found.error = onlyNewest(qsizetype(found.rows.size()));
    return found;
}

/// What has come stays when a later page fails or the user has had enough.
Found findReceipts(Busy &busy, OperatorExchange &exchange, const ListedKind &kind,
                   const Period &period)
{
    busy.allowStop("ПРЕРВАТЬ");
    std::vector<GridModel::Row> rows;
    QString page;
    QSet<QString> pages;
    do {
        const int count = int(rows.size());
        const std::optional<HttpReply> reply =
            askPatiently(busy, "Получено кассовых чеков: " + QString::number(count), count, 0,
                         [&] { return askReceipts(exchange, kind, period, page); });
        if (!reply || !isList(*reply)) {
            Found found = reply ? failed(*reply, "Ошибка (%1):  %2") : Found();
            if (!rows.empty())
                found.error = onlyPart(count, found.error);
            found.rows = std::move(rows);
            return found;
        }
        const Json answer = readAnswer(*reply);
        std::vector<GridModel::Row> more = documentRows(answer, kind.sort);
        std::move(more.begin(), more.end(), std::back_inserter(rows));
        pages << page;
        page = textOf(answer, "nextPageToken");
    } while (!page.isEmpty() && !pages.contains(page));
    // The service leads back to a page that has been read: what follows it can't be had.
    if (!page.isEmpty()) {
        const QString remark = onlyPart(qsizetype(rows.size()));
        return {.rows = std::move(rows), .error = remark};
    }
    if (rows.empty())
        return {.error = " Кассовых чеков не найдено"};
    return {.rows = std::move(rows)};
}
} // namespace

DocumentQueryPanel::DocumentQueryPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::DocumentQueryPanel>())
    , m_view(new QAction("Просмотр", this))
{
    ui->setupUi(this);
    for (const ListedKind &kind : listedKinds())
        ui->cbTipDoc->addItem(kind.title);
    followToday(ui->dtDokN, [](const QDate &today) { return today.addMonths(-1); });
    followToday(ui->dtDokE, latestApiDay);
    connect(ui->cbTipDoc, &QComboBox::currentIndexChanged, this,
            &DocumentQueryPanel::cbTipDocSelect);
    connect(ui->sbAllDok, &QPushButton::clicked, this, &DocumentQueryPanel::sbAllDokClick);
    cbTipDocSelect();

    m_view->setObjectName("nViewDoc");
    m_view->setVisible(false);
    journal().addMenuAction(m_view);
    connect(m_view, &QAction::triggered, this, &DocumentQueryPanel::nViewDocClick);
    connect(&journal(), &Journal::rowChosen, this,
            [this](int listRow) { m_view->setVisible(listRow >= 0 && listsDocuments()); });
    connect(&journal(), &Journal::rowOpened, this, [this] {
        if (listsDocuments())
            nViewDocClick();
    });
}

DocumentQueryPanel::~DocumentQueryPanel() = default;

const ListedKind &DocumentQueryPanel::kind() const
{
    return listedKinds().at(ui->cbTipDoc->currentIndex());
}

void DocumentQueryPanel::cbTipDocSelect()
{
    ui->sbAllDok->setText(kind().sort == DocumentSort::Receipt ? u"Запросить кассовые чеки"_qs
                                                               : u"Запросить документы"_qs);
}

void DocumentQueryPanel::sbAllDokClick()
{
    if (!hasDates(this, {{ui->dtDokN}, {ui->dtDokE}}))
        return;
    emit errorText({});
    journal().ClearZakazGrid();
    const Period period{ui->dtDokN->date(), ui->dtDokE->date()};
    const bool receipts = kind().sort == DocumentSort::Receipt;
    Found found;
    {
        Busy busy(this);
        found = receipts ? findReceipts(busy, exchange(), kind(), period)
                         : findDocuments(exchange(), kind(), period);
        // What the list lacks belongs to it; why there is none is the command's answer.
        if (!found.rows.empty())
            journal().show(receipts ? ZakazGridMode::VOUCHER : ZakazGridMode::DOKUMENT,
                           documentTitles(kind().sort), std::move(found.rows), {},
                           std::exchange(found.error, {}));
    }
    emit errorText(found.error);
    if (!found.details.isEmpty())
        showMessage(this, found.details);
}

bool DocumentQueryPanel::listsDocuments()
{
    const ZakazGridMode mode = journal().mode();
    return mode == ZakazGridMode::DOKUMENT || mode == ZakazGridMode::VOUCHER;
}

void DocumentQueryPanel::nViewDocClick()
{
    emit errorText({});
    const QString id = journal().list().text(journal().currentRow(), ListedId);
    ViewedDocument read;
    {
        const Busy busy(this);
        read = readDocument(exchange(), id,
                            journal().mode() == ZakazGridMode::VOUCHER ? DocumentSort::Receipt
                                                                       : DocumentSort::Document);
    }
    if (read.document.is_null()) {
        showMessage(this, read.message);
        return;
    }
    if (read.isInvoice()) {
        emit invoiceWanted(textOf(read.document, "content"));
        return;
    }
    TfrmDoc_info viewer(exchange(), read.document, this);
    connect(&viewer, &TfrmDoc_info::codesTransferred, this, &OperatorPanel::codesTransferred);
    connect(&viewer, &TfrmDoc_info::gtinReturnWanted, this, &DocumentQueryPanel::gtinReturnWanted);
    viewer.exec();
}
