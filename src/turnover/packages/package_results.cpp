#include "package_results.h"

#include "busy.h"
#include "code_files.h"
#include "dates.h"
#include "dialogs.h"
#include "document_submission.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "short_list.h"
#include "text.h"
#include "xlsx.h"

#include <QElapsedTimer>

using namespace std::chrono_literals;

namespace
{
constexpr auto longestProcessing = 8000ms; ///< as a rule

/// Writes a workbook from which the packages can be loaded again; returns its name, "" when it
/// can't be written.
QString saveContents(const ProgramFolder &folder, const QList<Package> &packages)
{
    Xlsx::Sheet sheet;
    sheet.name = packageSheet;
    for (const Package &package : packages) {
        for (const QString &code : package.contents)
            sheet.rows << QStringList{code, package.code};
    }
    const QString file =
        folder.subfolder("Logs") + "/Отклонённые упаковки_" + timestampName(now()) + ".xlsx";
    return Xlsx::write(file, {sheet}) ? file : QString();
}
} // namespace

PackageResults::PackageResults(OperatorExchange &exchange, QWidget *window)
    : QObject(window)
    , m_exchange(exchange)
    , m_window(window)
    , m_underway(exchange)
{
}

void PackageResults::decided(const QStringList &codes, Decision decision)
{
    if (decision == Decision::Accepted)
        m_underway.accepted(codes);
    if (decision != Decision::Refused)
        return;
    m_underway.refused(codes);
    emit refused(codes);
}

void PackageResults::foundRefused(const QStringList &codes)
{
    m_underway.markUnsaved(codes);
    emit refused(codes);
}

void PackageResults::offer(const QString &message, QMessageBox::Icon icon, const QList<Sent> &sent)
{
    if (sent.isEmpty())
        showWarning(m_window, message);
    else if (Dialogs::instance().message(
                 m_window, {.icon = icon,
                            .text = message + "\r\nВы хотите узнать результат их обработки?",
                            .buttons = QMessageBox::Ok | QMessageBox::Cancel,
                            .defaultButton = QMessageBox::Ok}) == QMessageBox::Ok)
        show(sent);
}

void PackageResults::show(const QList<Sent> &sent)
{
    const int total = int(sent.size());
    int accepted = 0;
    int underway = 0;
    QStringList others;
    {
        Busy busy(m_window);
        busy.allowStop("ПРЕРВАТЬ");
        QElapsedTimer waited;
        waited.start();
        for (int i = 0; i < total && !busy.stopRequested(); ++i) {
            busy.progress("Результаты обработки документов", i, total);
            const auto &[package, document] = sent.at(i);
            HttpReply reply;
            Decision decision = Decision::Unknown;
            const auto ask = [&] {
                reply = GetDocForIdTrueApi(m_exchange, document, DocumentSort::Document,
                                           WithContent::No);
                const QString status = textOf(firstObject(readAnswer(reply)), "status");
                decision = reply.code == 200 ? decisionOn(status) : Decision::Unknown;
                return decision;
            };
            while (ask() == Decision::Open && !waited.hasExpired(longestProcessing.count()) &&
                   !busy.stopRequested())
                Activity::pause(1s);
            accepted += decision == Decision::Accepted;
            underway += decision == Decision::Open;
            decided({package.code}, decision);
            if (decision == Decision::Refused || decision == Decision::Unknown)
                others << "Упаковка " + package.code + ": " +
                              trimmedText(processingResult(reply, {}));
        }
    }
    QString result =
        "Обработано успешно: " + QString::number(accepted) + " из " + QString::number(total);
    if (underway > 0)
        result += "\r\nЕщё обрабатываются: " + QString::number(underway);
    if (others.isEmpty())
        showMessage(m_window, result);
    else
        showWarning(m_window, result + "\r\n" + shortList(others, "\r\n", 5));
}

bool PackageResults::mayClose(const SendingNotes &notes)
{
    if (m_underway.isEmpty())
        return true;
    PackagesUnderway::News news;
    {
        Busy busy(m_window);
        busy.allowStop("ПРЕРВАТЬ");
        const auto goesOn = [&busy, total = m_underway.count()](int asked) {
            busy.progress("Проверка упаковок в ГИС МТ", asked, total);
            return !busy.stopRequested();
        };
        goesOn(0);
        news = m_underway.ask(notes, goesOn);
    }
    QStringList told;
    if (!news.refused.isEmpty()) {
        emit refused(news.refused);
        told << "Отправлены, но отклонены ГИС МТ: " + shortList(news.refused, ", ", 5);
    }
    if (!news.lost.isEmpty()) {
        const QString file = saveContents(m_exchange.state().folder, news.lost);
        if (!file.isEmpty())
            told << "Их коды сохранены в файл " + file;
    }
    if (!news.open.isEmpty())
        told << "Отправлены, но ещё не подтверждены ГИС МТ: " + shortList(news.open, ", ", 5);
    return told.isEmpty() ||
           confirmed(m_window, told.join("\r\n") + "\r\nВсё равно закрыть программу?");
}
