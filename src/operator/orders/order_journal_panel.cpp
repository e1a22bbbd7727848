#include "order_journal_panel.h"
#include "ui_order_journal_panel.h"

#include "busy.h"
#include "code_download.h"
#include "dialogs.h"
#include "download_outcome.h"
#include "folders.h"
#include "ini_file.h"
#include "journal.h"
#include "option_suz_form.h"
#include "order_group.h"
#include "order_list.h"
#include "order_refresh.h"
#include "program_state.h"
#include "station_check.h"
#include "station_orders.h"
#include "text.h"

#include <QAction>
#include <QClipboard>
#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>
#include <QTimer>

#include <algorithm>

namespace
{
enum DownloadMode { WholeOrder, OneSubOrder, AllCodes }; // the entries of cbViborKod

constexpr qsizetype shortestOrderList = 50; // what the station answers when there are no orders
const QString anyStatus = "Любой";
const QString unreachable = "Станция управления заказами не доступна. Попробуйте позже";
const QString doNotClose = "ВНИМАНИЕ!  НЕ ЗАКРЫВАЙТЕ ПРОГРАММУ!!! Получение кодов может занять "
                           "несколько минут";

bool agreed(QWidget *asking, const QString &title, const QString &text,
            QMessageBox::StandardButton defaultButton, QMessageBox::Icon icon)
{
    return Dialogs::instance().message(asking, {.icon = icon,
                                                .title = title,
                                                .text = text,
                                                .buttons = QMessageBox::Yes | QMessageBox::No,
                                                .defaultButton = defaultButton}) ==
           QMessageBox::Yes;
}

/// Why a command got no answer; a certificate that can't sign is named.
QString noAnswer(const QString &text, const HttpReply &reply)
{
    return reply.error.isEmpty() ? text : text + "\r\n\r\n" + reply.error;
}
} // namespace

OrderJournalPanel::OrderJournalPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::OrderJournalPanel>())
    , m_getCodes(menuAction("N1", "Получить коды", &OrderJournalPanel::N1Click))
    , m_copy(menuAction("N2", "Копировать", &OrderJournalPanel::N2Click))
    , m_closeSubOrder(menuAction("pmCloseZ", "Закрыть подзаказ", &OrderJournalPanel::pmCloseZClick))
    , m_deleteRow(menuAction("DelString", "Удалить из таблицы", &OrderJournalPanel::DelStringClick))
    , m_cancelOrder(
          menuAction("nSignZakaz", "Аннулировать заказ", &OrderJournalPanel::nSignZakazClick))
{
    ui->setupUi(this);
    m_deleteRow->setShortcut(Qt::Key_Delete);
    InputLock::keepAlive(ui->sbClozeAllZakaz); // it also stops what it has started
    allowClosingAll(false);

    connect(ui->btnStatus, &QPushButton::clicked, this, &OrderJournalPanel::btnStatusClick);
    connect(ui->sbOptionSuz, &QToolButton::clicked, this, &OrderJournalPanel::sbOptionSuzClick);
    connect(ui->btnAccess, &QPushButton::clicked, this, &OrderJournalPanel::btnAccessClick);
    connect(ui->btnGetKode, &QPushButton::clicked, this, &OrderJournalPanel::btnGetKodeClick);
    connect(ui->btnGetKodeTwise, &QPushButton::clicked, this,
            &OrderJournalPanel::btnGetKodeTwiseClick);
    connect(ui->sbClozeAllZakaz, &QPushButton::clicked, this,
            &OrderJournalPanel::sbClozeAllZakazClick);
    connect(ui->cbStatusZakaz, &QComboBox::activated, this,
            &OrderJournalPanel::cbStatusZakazSelect);

    connect(&journal(), &Journal::rowChosen, this, &OrderJournalPanel::showRow);
    connect(&journal(), &Journal::listChanged, this, &OrderJournalPanel::showOrders);
    connect(&journal(), &Journal::modeChanged, this, &OrderJournalPanel::showOrders);
    StationConnection &station = exchange().station();
    connect(&station, &StationConnection::changed, this, &OrderJournalPanel::showConnection);
    connect(&station, &StationConnection::checked, ui->btnStatus, &QPushButton::setEnabled);
    showConnection();
    showOrders();
    showRow(journal().currentRow());
}

OrderJournalPanel::~OrderJournalPanel() = default;

QAction *OrderJournalPanel::menuAction(const QString &name, const QString &text,
                                       void (OrderJournalPanel::*run)())
{
    auto *action = new QAction(text, this);
    action->setObjectName(name);
    connect(action, &QAction::triggered, this, run);
    journal().addMenuAction(action);
    return action;
}

void OrderJournalPanel::shown()
{
    showConnection();
    // The form is not on the screen yet, and a message has to stand over it.
    QTimer::singleShot(
        0, this, [this] { Activity::instance().whenIdle(this, [this] { tellRestoredCodes(); }); });
}

void OrderJournalPanel::tellRestoredCodes()
{
    const QString text = restoredCodesText(
        restoreCodes({state().settings.ReadString("Application", "Suz_initialDir")}));
    if (!text.isEmpty())
        showWarning(this, text);
}

void OrderJournalPanel::allowClosingAll(bool allowed)
{
    ui->sbClozeAllZakaz->setVisible(allowed);
}

void OrderJournalPanel::sbOptionSuzClick()
{
    TOptionSUZform options(state().settings, orderGroup(state().group.group()),
                           !ui->sbClozeAllZakaz->isHidden(), window());
    if (options.exec() != QDialog::Accepted)
        return;
    allowClosingAll(options.closesAll());
    emit optionsStored();
}

// What can be done

void OrderJournalPanel::showConnection()
{
    const StationConnection &station = exchange().station();
    ui->btnStatus->setEnabled(!station.omsId().isEmpty() && !station.connectionId().isEmpty());
}

void OrderJournalPanel::showOrders()
{
    const bool hasOrders = journal().mode() == ZakazGridMode::ZAKAZ && journal().listRows() > 0;
    ui->btnAccess->setEnabled(hasOrders);
    ui->sbClozeAllZakaz->setEnabled(hasOrders);
    ui->pStatusZ->setVisible(hasOrders);
}

void OrderJournalPanel::showRow(int listRow)
{
    SubOrderActions actions;
    if (journal().mode() == ZakazGridMode::ZAKAZ && listRow >= 0)
        actions = subOrderActions(journal().list().row(listRow));
    ui->btnGetKode->setEnabled(actions.download);
    ui->cbViborKod->setVisible(actions.download);
    ui->btnGetKodeTwise->setEnabled(actions.downloadAgain);
    m_getCodes->setVisible(actions.getCodes);
    m_closeSubOrder->setVisible(actions.close);
    m_deleteRow->setVisible(actions.remove);
    m_cancelOrder->setVisible(actions.cancel);
    m_copy->setVisible(listRow >= 0);
}

bool OrderJournalPanel::isConnected()
{
    emit errorText({});
    return checkStation(exchange(), this);
}

// The list

void OrderJournalPanel::btnStatusClick()
{
    journal().setMode(ZakazGridMode::ZAKAZ);
    journal().ClearZakazGrid();
    if (!isConnected())
        return;

    QString message;
    {
        const Busy busy(this);
        const HttpReply reply = askOrderList(exchange());
        const ProductGroup &group = state().group.group();
        if (reply.code == 0) {
            message = unreachable;
        } else if (reply.code != 200) {
            emit errorText("Ошибка (" + QString::number(reply.code) + ") " + refusalText(reply));
        } else if (reply.body.size() < shortestOrderList) {
            message = "У Вас нет ни одного активного заказа!";
        } else {
            const Json answer = readAnswer(reply);
            std::vector<GridModel::Row> rows = orderRows(answer, group.code);
            if (!answer.is_object()) {
                message = unreadableAnswer;
            } else if (rows.empty()) {
                message = "У Вас нет ни одного доступного заказа!";
            } else {
                journal().show(ZakazGridMode::ZAKAZ, orderTitles(orderGroup(group)),
                               std::move(rows), {OrderColumn::OrderId, OrderColumn::Created});
                FillZakazProductSUZ(exchange(), journal().list());
                journal().fitColumns();
                FillStatusFilter();
            }
        }
    }
    if (!message.isEmpty())
        showMessage(this, message);
}

void OrderJournalPanel::btnAccessClick()
{
    if (!isConnected())
        return;

    AvailabilityCheck check;
    {
        Busy busy(this);
        GridModel &list = journal().list();
        check = checkAvailability(exchange(), list, [&](int row) {
            busy.progress("Проверка доступности кодов", row, list.rows());
        });
        for (int row = journal().listRows() - 1; row >= 0; --row) {
            const QString status = list.cell(OrderColumn::Status, row);
            if (status == "Отклонен" || status == "Закрыт")
                journal().deleteRow(row);
        }
        if (journal().listRows() > 0) {
            FillZakazProductSUZ(exchange(), list);
            journal().fitColumns();
            FillStatusFilter();
        }
    }
    emit errorText(check.error);
    if (!check.message.isEmpty())
        showMessage(this, check.message);
    if (journal().listRows() == 0) {
        showMessage(this, "Активные заказы отсутствуют");
        journal().sbViewGtinClick();
    }
}

void OrderJournalPanel::FillStatusFilter()
{
    ui->cbStatusZakaz->clear();
    ui->cbStatusZakaz->addItem(anyStatus);
    ui->cbStatusZakaz->addItems(orderStatuses(journal().list()));
    journal().setFilter(nullptr);
}

void OrderJournalPanel::cbStatusZakazSelect()
{
    if (ui->cbStatusZakaz->currentIndex() == 0) {
        journal().setFilter(nullptr);
        return;
    }
    journal().setFilter([status = ui->cbStatusZakaz->currentText()](const GridModel::Row &row) {
        return row.value(OrderColumn::Status) == status;
    });
}

void OrderJournalPanel::DelStringClick()
{
    const int row = journal().currentRow();
    IniFile states(orderStateFile(state().group.GruppKod(), state().participant.inn()));
    forgetOrderState(states, journal().list().row(row));
    journal().deleteRow(row);
}

void OrderJournalPanel::N2Click()
{
    QGuiApplication::clipboard()->setText(journal().currentCell());
}

// The codes

void OrderJournalPanel::N1Click()
{
    const GridModel::Row subOrder = journal().list().row(journal().currentRow());
    if (availableCodes(subOrder) == 0) {
        btnGetKodeTwiseClick();
        return;
    }
    ui->cbViborKod->setCurrentIndex(OneSubOrder);
    btnGetKodeClick();
}

std::optional<DownloadTarget> OrderJournalPanel::KodeFolderSUZ(const QString &proposedName)
{
    Settings &settings = state().settings;
    const bool single = ui->cbViborKod->currentIndex() == OneSubOrder;
    DownloadTarget target{Folders::subfolder("KIZ"), {}};
    if (settings.ReadBool("Application", "Suz_myDir")) {
        const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
            this, {.title = "Сохранение кодов маркировки",
                   .folder = settings.ReadString("Application", "Suz_initialDir",
                                                 Folders::programFolder()),
                   .fileName = single ? proposedName
                                      : "Название будет из настроек ( не пытайтесь его менять! )",
                   .filters = {"Коды маркировки в формате (*.csv)"},
                   .suffix = "csv"});
        if (chosen.names.isEmpty())
            return {};
        const QFileInfo file(chosen.names.first());
        target = {file.absolutePath(), single ? file.fileName() : QString()};
    }
    settings.WriteString("Application", "Suz_initialDir", target.folder);

    const QString subfolder = codeSubfolder(settings, state().participant);
    if (!subfolder.isEmpty())
        target.folder += '/' + subfolder;
    if (!QDir().mkpath(target.folder)) {
        showMessage(this, "У Вас не достаточно прав для создания папки " + target.folder +
                              "\r\nПеренесите программу на рабочий стол или в папку документы");
        return {};
    }
    return target;
}

std::vector<int> OrderJournalPanel::rowsToDownload()
{
    const int current = journal().currentRow();
    const int mode = ui->cbViborKod->currentIndex();
    const GridModel &list = journal().list();
    std::vector<int> rows;
    for (const int row : journal().shownRows()) {
        const bool wanted = mode == AllCodes || row == current ||
                            (mode == WholeOrder && list.cell(OrderColumn::OrderId, row) ==
                                                       list.cell(OrderColumn::OrderId, current));
        if (wanted && availableCodes(list.row(row)).value_or(0) > 0)
            rows.push_back(row);
    }
    return rows;
}

void OrderJournalPanel::btnGetKodeClick()
{
    const std::vector<int> rows = rowsToDownload();
    if (rows.empty())
        return;
    const GridModel::Row current = journal().list().row(journal().currentRow());
    const std::optional<DownloadTarget> target = KodeFolderSUZ(
        codeFileName(current, codeFileNaming(state().settings, orderGroup(state().group.group()))));
    if (!target || !isConnected())
        return;

    DownloadReport report;
    {
        Busy busy(this);
        emit errorText(doNotClose);
        report =
            downloadOrders(exchange(), journal().list(), rows, *target, [&](int done, int row) {
                journal().setCurrentRow(row);
                busy.progress(doNotClose, done, int(rows.size()));
            });
        writeCollectionFile(report, state().participant.inn());
        FillStatusFilter();
    }
    emit codesTaken();
    const QStringList saved = report.setFiles + report.files;
    emit errorText(saved.isEmpty() ? QString() : "КМ успешно сохранены в файл " + saved.last());

    if (ui->cbViborKod->currentIndex() == OneSubOrder && !report.failures.isEmpty())
        showMessage(this, report.failures.first().reason);
    else
        tellOutcome(report);
}

void OrderJournalPanel::tellOutcome(const DownloadReport &report)
{
    const DownloadOutcome outcome = outcomeOf(report);
    if (outcome.text.isEmpty())
        return;
    if (outcome.kind == DownloadOutcome::Kind::Message) {
        MessageDlgPosition(outcome.text, outcome.icon, QMessageBox::Ok, this);
        return;
    }
    if (!agreed(this, "Дальнейшие действия с кодами", outcome.text, QMessageBox::Yes, outcome.icon))
        return;
    if (report.files.isEmpty()) {
        emit codesWanted(report.setFiles);
        return;
    }
    if (!report.setFiles.isEmpty())
        emit setCodesWanted(report.setFiles);
    emit codesWanted(report.files);
}

void OrderJournalPanel::btnGetKodeTwiseClick()
{
    const GridModel::Row subOrder = journal().list().row(journal().currentRow());
    const QString name = repeatedDownloadName(subOrder);
    const std::optional<DownloadTarget> target = KodeFolderSUZ(name);
    if (!target)
        return;
    if (!pathFits(target->folder, name)) {
        showMessage(this, pathTooLongText(target->folder, name));
        return;
    }
    if (!isConnected())
        return;

    RepeatedDownload download;
    {
        const Busy busy(this);
        emit errorText(doNotClose);
        download = downloadAgain(exchange(), subOrder, target->folder);
    }
    emit errorText(download.error);
    const QString files = download.files.join("\r\n");
    if (!download.message.isEmpty()) {
        showMessage(this,
                    download.files.isEmpty()
                        ? download.message
                        : download.message + "\r\n\r\nСохранена только часть кодов:\r\n" + files);
        return;
    }
    if (agreed(this, "Дальнейшие действия с кодами",
               "Коды маркировки успешно сохранены в файл\r\n" + files +
                   "\r\n\r\nВы хотите распечатать их прямо сейчас?",
               QMessageBox::Yes, QMessageBox::Question))
        emit codesWanted(download.files);
}

// Closing

void OrderJournalPanel::pmCloseZClick()
{
    const int row = journal().currentRow();
    const GridModel::Row subOrder = journal().list().row(row);
    const QString available = trimmedText(subOrder.value(OrderColumn::Available));
    if (subOrder.value(OrderColumn::Total) == available &&
        !agreed(this, "Подтверждение закрытия подзаказа",
                "ВНИМАНИЕ! Если закрыть подзаказ сейчас, то получить из него коды станет "
                "невозможным. Вы действительно хотите закрыть подзаказ?",
                QMessageBox::No, QMessageBox::Question))
        return;
    if (available == "0" &&
        !agreed(this, "Подтверждение закрытия заказа",
                "ПРЕДУПРЕЖДЕНИЕ!\r\nПри закрытии заказа повторное получение кодов невозможно.\r\n"
                "Через два дня заказ закроется автоматически и будет не доступен.\r\n\r\n"
                "Вы уверены, что хотите закрыть заказ прямо сейчас?",
                QMessageBox::No, QMessageBox::Question))
        return;

    emit errorText({});
    HttpReply reply;
    {
        const Busy busy(this);
        reply = CloseZakazSUZ(exchange(), subOrder.value(OrderColumn::OrderId),
                              subOrder.value(OrderColumn::Gtin));
    }
    if (reply.code == 0) {
        showMessage(this, noAnswer(unreachable, reply));
    } else if (reply.code != 200) {
        showMessage(this, "Ошибка (" + QString::number(reply.code) + ") " + firstRefusal(reply));
    } else {
        journal().list().setCell(OrderColumn::Status, row, "Закрыт");
        IniFile states(orderStateFile(state().group.GruppKod(), state().participant.inn()));
        forgetOrderState(states, subOrder);
    }
}

void OrderJournalPanel::nSignZakazClick()
{
    emit errorText({});
    HttpReply reply;
    {
        const Busy busy(this);
        reply = DeleteZakazSUZ(exchange(),
                               journal().list().cell(OrderColumn::OrderId, journal().currentRow()));
    }
    if (reply.code == 0)
        showMessage(this, "Станция управлениями заказами не доступна или отсутствует интернет");
    else if (reply.code != 200)
        emit errorText("Ошибка удаления заказа (" + QString::number(reply.code) + ") " +
                       firstRefusal(reply));
}

void OrderJournalPanel::sbClozeAllZakazClick()
{
    if (m_closingAll) {
        m_stopClosing = true;
        return;
    }
    // The button is alive while anything runs, but only for stopping.
    if (Activity::instance().isRunning())
        return;
    if (!agreed(this, "Подтверждение закрытия заказов",
                "ВНИМАНИЕ! Будут закрыты все заказы, присутствующие в таблице и получение кодов из "
                "них станет не возможным\r\nВы действительно хотите закрыть все заказы?",
                QMessageBox::No, QMessageBox::Question))
        return;

    emit errorText({});
    m_closingAll = true;
    m_stopClosing = false;
    const QString caption = ui->sbClozeAllZakaz->text();
    ui->sbClozeAllZakaz->setText("Прекратить закрытие заказов");
    const bool completed = closeAllOrders();
    ui->sbClozeAllZakaz->setText(caption);
    m_closingAll = false;
    if (completed)
        allowClosingAll(false);
}

bool OrderJournalPanel::closeAllOrders()
{
    Busy busy(this);
    busy.allowStop("ПРЕРВАТЬ");
    GridModel &list = journal().list();
    const std::vector<OrderToClose> orders = ordersToClose(list, journal().shownRows());
    int done = 0;
    for (const OrderToClose &order : orders) {
        journal().setCurrentRow(order.rows.front());
        busy.progress("Закрытие заказов", done++, int(orders.size()));
        if (m_stopClosing || busy.stopRequested())
            return false;
        const HttpReply reply = CloseZakazSUZ(exchange(), order.orderId, order.gtin);
        if (reply.code != 200) {
            emit errorText(reply.code == 0 ? noAnswer(unreachable, reply) : reply.text());
            return false;
        }
        for (const int row : order.rows)
            list.setCell(OrderColumn::Status, row, "Закрыт");
    }
    return true;
}
