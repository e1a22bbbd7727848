#include "order_downloads.h"

#include "busy.h"
#include "dialogs.h"
#include "download_outcome.h"
#include "journal.h"
#include "operator_exchange.h"
#include "order_group.h"
#include "order_list.h"
#include "program_state.h"
#include "restored_codes.h"
#include "station_check.h"
#include "unsaved_orders.h"

#include <QDir>
#include <QFileInfo>

namespace
{
const QString doNotClose = "ВНИМАНИЕ!  НЕ ЗАКРЫВАЙТЕ ПРОГРАММУ!!! Получение кодов может занять "
                           "несколько минут";
const QString nextSteps = "Дальнейшие действия с кодами";

bool agreed(QWidget *asking, const QString &title, const QString &text, QMessageBox::Icon icon)
{
    return Dialogs::instance().message(asking, {.icon = icon,
                                                .title = title,
                                                .text = text,
                                                .buttons = QMessageBox::Yes | QMessageBox::No,
                                                .defaultButton = QMessageBox::Yes}) ==
           QMessageBox::Yes;
}
} // namespace

OrderDownloads::OrderDownloads(OperatorExchange &exchange, Journal &journal, QWidget *widget)
    : QObject(widget)
    , m_exchange(exchange)
    , m_journal(journal)
    , m_widget(widget)
{
}

std::optional<DownloadTarget> OrderDownloads::KodeFolderSUZ(const QString &proposedName,
                                                            bool isSingle)
{
    Settings &settings = m_exchange.state().settings;
    DownloadTarget target{m_exchange.state().folder.subfolder("KIZ"), {}};
    if (settings.ReadBool("Application", "Suz_myDir")) {
        const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
            m_widget,
            {.title = "Сохранение кодов маркировки",
             .folder = settings.ReadString("Application", "Suz_initialDir",
                                           m_exchange.state().folder.path()),
             .fileName = isSingle ? proposedName
                                  : "Название будет из настроек ( не пытайтесь его менять! )",
             .filters = {"Коды маркировки в формате (*.csv)"},
             .suffix = "csv"});
        if (chosen.names.isEmpty())
            return {};
        const QFileInfo file(chosen.names.first());
        target = {file.absolutePath(), isSingle ? file.fileName() : QString()};
    }
    settings.WriteString("Application", "Suz_initialDir", target.folder);

    const QString subfolder = codeSubfolder(settings, m_exchange.state().participant);
    if (!subfolder.isEmpty())
        target.folder += '/' + subfolder;
    if (!QDir().mkpath(target.folder)) {
        showMessage(m_widget, "У Вас не достаточно прав для создания папки " + target.folder +
                                  "\r\nПеренесите программу на рабочий стол или в папку документы");
        return {};
    }
    return target;
}

bool OrderDownloads::isConnected()
{
    emit errorText({});
    return checkStation(m_exchange, m_widget);
}

void OrderDownloads::download(const std::vector<int> &rows, bool isSingle)
{
    if (rows.empty())
        return;
    const ProgramState &state = m_exchange.state();
    const GridModel::Row current = m_journal.list().row(m_journal.currentRow());
    const std::optional<DownloadTarget> target =
        KodeFolderSUZ(codeFileName(current, availableCodes(current).value_or(0),
                                   codeFileNaming(state.settings, orderGroup(state.group.group()))),
                      isSingle);
    if (!target || !isConnected())
        return;

    DownloadReport report = take(rows, *target);
    for (std::vector<int> rest = rowsWithRest(report);
         !rest.empty() &&
         agreed(m_widget, "Выданы не все коды",
                shortfallText(report) + "\r\n\r\nПолучить остальные сейчас?", QMessageBox::Warning);
         rest = rowsWithRest(report))
        report.append(take(rest, *target), rest);
    writeCollectionFile(state, report);

    emit codesTaken();
    const QStringList saved = report.setFiles + report.files;
    emit errorText({});
    if (!saved.isEmpty())
        emit doneText("КМ успешно сохранены в файл " + saved.last());
    if (isSingle && saved.isEmpty() && !report.failures.isEmpty())
        showMessage(m_widget, report.failures.first().reason);
    else
        tellOutcome(report);
}

DownloadReport OrderDownloads::take(const std::vector<int> &rows, const DownloadTarget &target)
{
    Busy busy(m_widget);
    emit errorText(doNotClose);
    const DownloadReport report =
        downloadOrders(m_exchange, m_journal.list(), rows, target, [&](int done, int row) {
            m_journal.setCurrentRow(row);
            busy.progress(doNotClose, done, int(rows.size()));
        });
    emit statusesChanged();
    return report;
}

std::vector<int> OrderDownloads::rowsWithRest(const DownloadReport &report) const
{
    std::vector<int> rows;
    for (const DownloadReport::Shortfall &shortfall : report.shortfalls) {
        if (availableCodes(m_journal.list().row(shortfall.row)).value_or(0) > 0)
            rows.push_back(shortfall.row);
    }
    return rows;
}

void OrderDownloads::tellOutcome(const DownloadReport &report)
{
    const DownloadOutcome outcome = outcomeOf(report);
    if (outcome.text.isEmpty())
        return;
    if (outcome.kind == DownloadOutcome::Kind::Message) {
        MessageDlgPosition(outcome.text, outcome.icon, QMessageBox::Ok, m_widget);
        return;
    }
    if (!agreed(m_widget, nextSteps, outcome.text, outcome.icon))
        return;
    if (report.files.isEmpty()) {
        emit codesWanted(report.setFiles);
        return;
    }
    if (!report.setFiles.isEmpty())
        emit setCodesWanted(report.setFiles);
    emit codesWanted(report.files);
}

void OrderDownloads::repeat(int row)
{
    const GridModel::Row subOrder = m_journal.list().row(row);
    // No block is larger than the whole sub-order.
    const QString name = repeatedDownloadName(subOrder, subOrder.value(OrderColumn::Total).toInt());
    const std::optional<DownloadTarget> target = KodeFolderSUZ(name, false);
    if (!target)
        return;
    if (!pathFits(target->folder, name)) {
        showMessage(m_widget, pathTooLongText(target->folder, name));
        return;
    }
    if (!isConnected())
        return;

    RepeatedDownload download;
    {
        const Busy busy(m_widget);
        emit errorText(doNotClose);
        download = downloadAgain(m_exchange, subOrder, target->folder);
        if (download.message.isEmpty()) {
            showSaved(m_journal.list(), row);
            emit statusesChanged();
        }
    }
    emit errorText(download.error);
    const QString files = download.files.join("\r\n");
    if (!download.message.isEmpty()) {
        showMessage(m_widget,
                    download.files.isEmpty()
                        ? download.message
                        : download.message + "\r\n\r\nСохранена только часть кодов:\r\n" + files);
        return;
    }
    if (agreed(m_widget, nextSteps,
               "Коды маркировки успешно сохранены в файл\r\n" + files +
                   "\r\n\r\nВы хотите распечатать их прямо сейчас?",
               QMessageBox::Question))
        emit codesWanted(download.files);
}

void OrderDownloads::finishEarlierOnes()
{
    const QStringList folders = {
        m_exchange.state().settings.ReadString("Application", "Suz_initialDir")};
    RestoredCodes restored = restoreCodes(m_exchange.state().folder, folders);
    restored.unanswered.removeIf([this](const SubOrder &subOrder) {
        const QString name = nameOf(subOrder);
        const bool isKnown = m_told.contains(name);
        m_told << name;
        return isKnown;
    });
    const QString text = restoredCodesText(restored);
    if (!text.isEmpty())
        showWarning(m_widget, text);
    offerOldAnswers(folders);
}

/// Once: an earlier version may have left hundreds of them.
void OrderDownloads::offerOldAnswers(const QStringList &folders)
{
    const ProgramFolder &folder = m_exchange.state().folder;
    Settings &settings = m_exchange.state().settings;
    const QString section = "SUZ", key = "OldAnswers";
    const int count = int(oldAnswers(folder).size());
    if (count <= settings.ReadInteger(section, key))
        return;
    const QList<UnsavedCodes> answers = unsavedOldAnswers(folder, folders);
    settings.WriteInteger(section, key, count);
    if (answers.isEmpty() || Dialogs::instance().message(
                                 m_widget, {.icon = QMessageBox::Warning,
                                            .title = "Коды старых заказов",
                                            .text = oldAnswersText(answers),
                                            .buttons = QMessageBox::Yes | QMessageBox::No,
                                            .defaultButton = QMessageBox::No}) != QMessageBox::Yes)
        return;
    const QStringList files = saveOldAnswers(folder, answers);
    showMessage(m_widget, files.size() == answers.size()
                              ? "Создано файлов: " + QString::number(files.size())
                              : "Создано файлов: " + QString::number(files.size()) + " из " +
                                    QString::number(answers.size()) +
                                    ". Проверьте место на диске и права на папку KIZ");
}
