#include "scanners.h"

#include "activity.h"
#include "data_matrix.h"
#include "dialogs.h"
#include "error_sound.h"
#include "phone_typing.h"
#include "program_state.h"
#include "scan_dialog.h"
#include "scan_splitter.h"
#include "string_grid.h"
#include "text.h"
#include "tray.h"

#include <QApplication>

namespace
{
/// Without what stands around a code and between its groups.
QString withoutSigns(QByteArray code)
{
    static const QByteArray signs("\0\x02\x03\x1D\xE8", 5);
    code.removeIf([](char c) { return signs.contains(c); });
    return QString::fromLatin1(code);
}
} // namespace

Scanners::Scanners(ProgramState &state, StringGrid &tableView)
    : QObject(&tableView)
    , m_state(state)
    , m_tableView(tableView)
    , m_scanners(state.settings)
    , m_progress(new QProgressBar(tableView.window()))
{
    m_progress->hide();
    m_progress->setFormat("Сканирование: %v из %m");
    m_progress->setMinimumWidth(
        m_progress->fontMetrics().horizontalAdvance("Сканирование: 00000 из 00000"));

    connect(&tableView, &StringGrid::rowClicked, this, [this](int row) {
        m_package = {packageOf(m_state.codeTable, row), true};
    });
    connect(&state.codeTable, &CodeTable::sourceChanged, this, [this] { m_package = {}; });

    const TComPort *port = &m_scanners.ComPortSkaner;
    connect(port, &TComPort::OnRead, this, &Scanners::OnRead);
    connect(port, &TComPort::lost, this, [this](const QString &device) {
        tell({ScanNotice::Kind::Warning,
              "Связь со сканером на порту " + device +
                  " прервана, коды с него не принимаются. Она восстановится, когда сканер снова "
                  "будет подключен",
              true});
    });
    const PhoneServer *server = &m_scanners.ServerSocket1;
    connect(server, &PhoneServer::received, this, &Scanners::ServerSocket1ClientRead);
    connect(server, &PhoneServer::refused, this, [](const QString &address) {
        Tray::instance().notice(Tray::Kind::Warning,
                                "Телефон " + address +
                                    " не подключен: программа его не знает. Чтобы подключить его, "
                                    "нажмите \"Подключить\" в окне \"Сканировать этикетки\" и "
                                    "отсканируйте QR-код");
    });
}

void Scanners::start()
{
    const ScannerSettings &stored = m_scanners.stored;
    m_scanners.rules.mode = stored.mode();
    if (stored.usesPort()) {
        const QString failure = m_scanners.ComPortSkaner.open(deviceOf(stored.port()));
        if (!failure.isEmpty())
            Tray::instance().notice(Tray::Kind::Warning,
                                    "Сканер не подключен. " + failure +
                                        "\r\nПодключите его в окне \"Сканировать этикетки\"");
    }
    if (stored.usesPhones()) {
        const ScannerSettings::PhoneLink link = stored.phoneLink();
        m_scanners.ServerSocket1.start(link.address, link.port);
        m_scanners.AndKeyboardMode = link.isKeyboard;
    }
}

void Scanners::chooseScanner()
{
    TfrmSkan dialog(m_state, m_scanners, m_tableView);
    connect(&dialog, &TfrmSkan::scanned, this, &Scanners::ReadNewDM);
    connect(&dialog, &TfrmSkan::refused, this, [this](const QString &reason) {
        tell({ScanNotice::Kind::Warning, reason, true});
    });
    dialog.exec();
}

void Scanners::rowFound(int row)
{
    // Not chosen: when a code is taken out of another package, its substitute belongs there.
    m_package = {packageOf(m_state.codeTable, row), false};
}

void Scanners::OnRead(const QByteArray &code)
{
    const QString text = withoutSigns(code);
    m_queue.add(
        [this, text] { takeCode(text, {.mode = m_scanners.rules.mode, .serialScanner = true}); });
}

void Scanners::ServerSocket1ClientRead(QByteArray text, bool lineEnd)
{
    if (text.startsWith('\xE8') || text.startsWith('\x1D'))
        text.remove(0, 1);
    if (text.startsWith(taskPrefix)) {
        const QString message = QString::fromLatin1(text.sliced(taskPrefix.size()));
        m_queue.add([this, message] { taskMessage(message); });
        return;
    }
    // The greeting of a phone that has just connected is for this program.
    if (m_scanners.AndKeyboardMode && !text.contains("_ACS_CFG_")) {
        const QString typed = fromUtf8(text).value_or(fromWindows1251(text));
        Activity::instance().whenIdle(this, [this, typed, lineEnd] { typeOrKeep(typed, lineEnd); });
        return;
    }
    const QString code = withoutSigns(text);
    m_queue.add([this, code] {
        takeCode(code, m_scanners.rules);
        if (m_scanners.rules.taskActive)
            m_progress->setValue(m_progress->value() + 1);
    });
}

void Scanners::ReadNewDM(const QString &text)
{
    m_queue.add([this, text] { takeCode(text, m_scanners.rules); });
}

void Scanners::taskMessage(const QString &text)
{
    m_scanners.rules.taskActive = !text.startsWith("END");
    if (m_scanners.rules.taskActive) {
        m_progress->setRange(0, std::max(1, toInteger(text.trimmed()).value_or(2)));
        m_progress->setValue(1);
    }
    m_progress->setVisible(m_scanners.rules.taskActive);
}

void Scanners::typeOrKeep(const QString &text, bool enterAfterwards)
{
    if (text.isEmpty() || typeIntoFrontWindow(text, enterAfterwards))
        return;
    const ScanRules keepAnything{.mode = ScanMode::Add, .eanAllowed = true, .taskActive = true};
    m_queue.add([this, text, keepAnything] {
        takeCode(text, keepAnything);
        Tray::instance().notice(Tray::Kind::Warning,
                                "Код не удалось ввести в другую программу. Он добавлен в таблицу");
    });
}

void Scanners::takeCode(const QString &text, ScanRules rules)
{
    Tray::instance().hideNotices();
    rules.package = m_package;
    const int currentRow = m_tableView.currentRow();
    ScanOutcome outcome = takeScannedCode(m_state.codeTable, text, rules, currentRow);
    if (outcome.isNewPackageUnclear) {
        const auto answer = askWhatPackageMeans(text);
        if (!answer)
            return;
        rules.newPackage = *answer;
        outcome = takeScannedCode(m_state.codeTable, text, rules, currentRow);
    }
    m_package = outcome.package;
    if (outcome.row >= 0) {
        m_state.codeTable.showRow(outcome.row);
        emit rowScanned(outcome.row);
    }
    for (const ScanNotice &notice : outcome.notices)
        tell(notice);
    const MarkingCode &wanted = outcome.wanted;
    if (!wanted.identifier.isEmpty())
        emit informationWanted(window(), wanted);
}

std::optional<ScanRules::NewPackage> Scanners::askWhatPackageMeans(const QString &text)
{
    switch (Dialogs::instance().message(
        window(), {.icon = QMessageBox::Question,
                   .text = "Отсканирован код упаковки " + text +
                           ", которого нет в таблице.\r\nНовая упаковка или вложение?",
                   .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
                   .captions = {{QMessageBox::Yes, "Новая упаковка"},
                                {QMessageBox::No, "Вложение"},
                                {QMessageBox::Cancel, "Отмена"}},
                   .isDeafToEnter = true})) {
    case QMessageBox::Yes:
        return ScanRules::NewPackage::Begins;
    case QMessageBox::No:
        return ScanRules::NewPackage::IsContent;
    default:
        return std::nullopt;
    }
}

void Scanners::tell(const ScanNotice &notice)
{
    if (notice.sound)
        playErrorSound();
    if (notice.kind == ScanNotice::Kind::MessageBox)
        showMessage(window(), notice.text);
    else
        Tray::instance().notice(notice.kind == ScanNotice::Kind::Warning ? Tray::Kind::Warning
                                                                         : Tray::Kind::Information,
                                notice.text);
}

QWidget *Scanners::window() const
{
    QWidget *dialog = QApplication::activeModalWidget();
    return dialog ? dialog : m_tableView.window();
}
