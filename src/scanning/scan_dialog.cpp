#include "scan_dialog.h"
#include "ui_scan_dialog.h"

#include "connection_code.h"
#include "dialogs.h"
#include "fields.h"
#include "phone_dialog.h"
#include "program_state.h"
#include "scan_queue.h"
#include "scanner_state.h"
#include "terminal_check.h"
#include "typed_codes.h"

#include <QFileInfo>
#include <QScreen>
#include <QSysInfo>

TfrmSkan::TfrmSkan(ProgramState &state, ScannerState &scanners, QWidget &tableView)
    : QDialog(tableView.window())
    , ui(std::make_unique<Ui::TfrmSkan>())
    , m_state(state)
    , m_scanners(scanners)
    , m_tableView(tableView)
{
    ui->setupUi(this);
    ScanQueue::allowWhileOpen(this);
    keepDigits(ui->edPort, 5);
    m_typed = std::make_unique<TypedCodes>(
        ui->Ed1, [&state, &scanners] { return isPackedByRow(state.codeTable, scanners.rules); });
    connect(m_typed.get(), &TypedCodes::scanned, this, &TfrmSkan::scanned);
    connect(m_typed.get(), &TypedCodes::refused, this, &TfrmSkan::refused);

    ui->modes->setId(ui->rbAdd, int(ScanMode::Add));
    ui->modes->setId(ui->rbVerify, int(ScanMode::Verify));
    ui->modes->setId(ui->rbDell, int(ScanMode::Delete));
    ui->modes->setId(ui->rbInfo, int(ScanMode::Information));
    connect(ui->modes, &QButtonGroup::idClicked, this,
            [this](int id) { chooseMode(ScanMode(id)); });
    connect(ui->cbEanYes, &QCheckBox::clicked, this, &TfrmSkan::cbEanYesClick);

    connect(ui->UseCOMSkan, &QCheckBox::clicked, this, &TfrmSkan::UseCOMSkanClick);
    connect(ui->SkanerCOM, &QComboBox::activated, this, [this] { ui->Ed1->setFocus(); });
    connect(ui->bbOpen, &QPushButton::clicked, this, &TfrmSkan::bbOpenClick);
    connect(ui->bbClose, &QPushButton::clicked, this, &TfrmSkan::bbCloseClick);
    connect(&scanners.ComPortSkaner, &TComPort::lost, this, &TfrmSkan::showPort);
    connect(&scanners.ComPortSkaner, &TComPort::returned, this, &TfrmSkan::showPort);

    connect(ui->cbAndr, &QCheckBox::clicked, this, &TfrmSkan::cbAndrClick);
    connect(ui->bbOpenAndro, &QPushButton::clicked, this, &TfrmSkan::bbOpenAndroClick);
    connect(ui->bbCloseAndro, &QPushButton::clicked, this, &TfrmSkan::bbCloseAndroClick);

    connect(&state.codeTable, &CodeTable::contentChanged, this, &TfrmSkan::showCount);
    showCount();

    connect(ui->BitBtn1, &QPushButton::clicked, this, &TfrmSkan::BitBtn1Click);
    connect(ui->sbCheckTSD, &QPushButton::clicked, this, &TfrmSkan::sbCheckTSDClick);
    connect(ui->bbCloseForm, &QPushButton::clicked, this, &QDialog::accept);
    FormShow();
}

TfrmSkan::~TfrmSkan() = default;

void TfrmSkan::done(int result)
{
    m_typed->finish();
    QDialog::done(result);
}

void TfrmSkan::showCount()
{
    ui->lbKolKM->setText("Кодов в таблице: " + QString::number(m_state.codeTable.rows()));
}

void TfrmSkan::showEvent(QShowEvent *event)
{
    // Below the code table, which the user watches while he scans, and on the right: on the left
    // are the symbol and the number of codes.
    adjustSize();
    const QWidget *window = m_tableView.window();
    const int titleBar = window->geometry().top() - window->frameGeometry().top();
    const QRect screen = m_tableView.screen()->availableGeometry();
    const int belowTable = m_tableView.mapToGlobal(QPoint(0, m_tableView.height() + titleBar)).y();
    const int onTheRight = window->frameGeometry().right() - width();
    const int lowest = std::max(screen.top() + titleBar, screen.bottom() - height());
    move(std::max(screen.left(), onTheRight), std::min(belowTable, lowest));
    QDialog::showEvent(event);
}

/// Once for each showing: when a message or the code's information has closed, the mode must still
/// be the one that the user has chosen.
void TfrmSkan::FormShow()
{
    const ScannerSettings &settings = m_scanners.stored;
    m_scanners.rules.eanAllowed = false;
    ui->modes->button(int(m_scanners.rules.mode))->setChecked(true);

    ui->UseCOMSkan->setChecked(settings.usesPort());
    showPort();
    const QString stored = settings.port();
    if (!stored.isEmpty() && QFileInfo::exists(deviceOf(stored)))
        ui->SkanerCOM->setEditText(stored);

    ui->cbAndr->setChecked(settings.usesPhones());
    cbAndrClick();
    if (ui->cbAndr->isChecked()) {
        const ScannerSettings::PhoneLink link = settings.phoneLink();
        ui->edPort->setText(link.port);
        // The network may have given the computer another address since.
        if (ui->cbIpMy->findText(link.address) >= 0)
            ui->cbIpMy->setCurrentText(link.address);
    }
    ui->Ed1->setFocus();
}

/// At once for all scanners, and after the next start too: what the user has seen last is what
/// codes do.
void TfrmSkan::setMode(ScanMode mode)
{
    m_scanners.rules.mode = mode;
    m_scanners.stored.setMode(mode);
}

void TfrmSkan::chooseMode(ScanMode mode)
{
    setMode(mode);
    if (mode != ScanMode::Add) {
        ui->cbEanYes->setChecked(false);
        m_scanners.rules.eanAllowed = false;
    }
    ui->Ed1->setFocus();
    if (mode == ScanMode::Verify)
        takeSettings();
}

void TfrmSkan::cbEanYesClick()
{
    ui->rbAdd->setChecked(true);
    setMode(ScanMode::Add);
    m_scanners.rules.eanAllowed = ui->cbEanYes->isChecked();
    ui->Ed1->setFocus();
}

void TfrmSkan::showPort()
{
    const bool connected = m_scanners.ComPortSkaner.Connected();
    ui->Panel2->setVisible(ui->UseCOMSkan->isChecked());
    ui->SkanerCOM->setEnabled(!connected);
    ui->bbOpen->setVisible(!connected);
    ui->bbClose->setVisible(connected);
    // "OK" stores what stands there.
    const QString shown =
        connected ? m_scanners.stored.port() : ui->SkanerCOM->currentText().trimmed();
    if (!connected) {
        ui->SkanerCOM->clear();
        ui->SkanerCOM->addItems(serialPorts());
    }
    if (!shown.isEmpty())
        ui->SkanerCOM->setEditText(shown);
}

void TfrmSkan::UseCOMSkanClick()
{
    showPort();
    ui->Ed1->setFocus();
}

void TfrmSkan::openPort()
{
    const QString chosen = ui->SkanerCOM->currentText().trimmed();
    if (chosen.isEmpty()) {
        showError(this, "Вы не выбрали порт подключения сканера ШК");
        ui->SkanerCOM->setFocus();
        return;
    }
    const QString failure = m_scanners.ComPortSkaner.open(deviceOf(chosen));
    if (!failure.isEmpty()) {
        showError(this, failure);
        return;
    }
    m_scanners.stored.setPort(chosen);
    accept();
}

void TfrmSkan::closePort()
{
    m_scanners.ComPortSkaner.close();
    showPort();
}

void TfrmSkan::showServer()
{
    const bool active = m_scanners.ServerSocket1.isActive();
    ui->bbOpenAndro->setVisible(!active);
    ui->bbCloseAndro->setVisible(active);
}

void TfrmSkan::cbAndrClick()
{
    showServer();
    ui->pAndr->setVisible(ui->cbAndr->isChecked());
    if (!ui->cbAndr->isChecked())
        return;
    const QStringList addresses = ListLocalIPv4();
    ui->cbIpMy->clear();
    ui->cbIpMy->addItems(addresses);
    ui->cbIpMy->setCurrentText(likelyAddress(addresses));
    if (addresses.isEmpty())
        showMessage(this, "Сетевые интерфейсы на компьютере не обнаружены\r\n"
                          "Использовать смартфон не получится");
}

void TfrmSkan::connectPhone()
{
    const QString port = ui->edPort->text();
    const QString address = ui->cbIpMy->currentText();
    PhoneServer &server = m_scanners.ServerSocket1;
    if (const QString failure = server.start(address, port); !failure.isEmpty()) {
        showError(this, failure);
        return;
    }

    TAndroidFRM connection(connectionText(port, QSysInfo::machineHostName(), address),
                           m_state.settings, this);
    connect(&server, &PhoneServer::connected, &connection, &QDialog::accept);
    server.welcomePhones(true);
    const bool accepted = connection.exec() == QDialog::Accepted;
    server.welcomePhones(false);

    m_scanners.AndKeyboardMode = accepted && connection.isKeyboardWanted();
    if (accepted) {
        m_scanners.stored.setPhoneLink({address, port, m_scanners.AndKeyboardMode});
        accept();
        return;
    }
    m_scanners.stored.stopUsingPhones();
    server.stop();
    server.forgetPhones();
    showServer();
}

void TfrmSkan::stopServer()
{
    m_scanners.ServerSocket1.stop();
    showServer();
}

void TfrmSkan::takeSettings()
{
    if (m_scanners.rules.mode == ScanMode::Verify)
        prepareVerification(m_state.codeTable);

    if (!ui->UseCOMSkan->isChecked()) {
        m_scanners.ComPortSkaner.close();
        m_scanners.stored.forgetPort();
        ui->Ed1->setFocus();
    } else if (m_scanners.ComPortSkaner.Connected()) {
        m_scanners.stored.setPort(ui->SkanerCOM->currentText());
        accept();
    }
}

void TfrmSkan::sbCheckTSDClick()
{
    if (compareWithTerminal(this, m_state))
        accept();
}
