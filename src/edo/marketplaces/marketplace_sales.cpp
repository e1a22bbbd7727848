#include "marketplace_sales.h"

#include "busy.h"
#include "code_checks.h"
#include "code_questions.h"
#include "code_status_check.h"
#include "code_statuses.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "receipt_withdrawal.h"
#include "text.h"
#include "whole_file.h"

#include <functional>

namespace
{
const QString separator(31, '=');
const QString removed = " кодов.Они были удалены";

QString count(const QStringList &codes)
{
    return QString::number(codes.size());
}

/// Takes the sales out of the table that are wrong in some way, and returns their codes.
QStringList takeOut(CodeTable &table, const std::function<bool(const CodeFacts &)> &isWrong)
{
    const CodeLayout layout = table.layout();
    QStringList codes;
    QSet<int> rows;
    for (int row = 0; row < table.rows(); ++row) {
        const CodeFacts sale = factsOf(layout, table.row(row));
        if (!isWrong(sale))
            continue;
        codes << sale.identifier;
        rows << row;
    }
    if (!rows.isEmpty())
        table.deleteRows(rows);
    return codes;
}

/// Lists the codes with a word on them, or says that there are none.
void tell(QStringList &protocol, const QStringList &codes, const QString &found,
          const QString &none)
{
    if (codes.isEmpty())
        protocol << none;
    else
        protocol << codes << separator << found;
    protocol << QString();
}

void checkRepeats(QWidget *window, CodeTable &table, QStringList &protocol)
{
    protocol << "Проверка дублей в таблице...";
    QStringList repeats;
    SortKode(window, table, false, &repeats);
    protocol << repeats << separator
             << (repeats.isEmpty()
                     ? QString("Повторов не обнаружено.")
                     : "Обнаружено " + count(repeats) + " повторов. Все дубли были удалены")
             << QString();
}

void checkReceipts(CodeTable &table, QStringList &protocol)
{
    protocol << "Проверка заполнения номера кассового чека...";
    const QStringList codes = takeOut(
        table, [](const CodeFacts &sale) { return trimmedView(sale.receiptNumber).isEmpty(); });
    tell(protocol, codes, "Не заполнен номер кассового чека для " + count(codes) + removed,
         "Номер кассового чека заполнен для всех кодов");
}

void checkCharacters(CodeTable &table, QStringList &protocol)
{
    protocol << "Проверка кодов на наличие кириллицы...";
    const QStringList codes =
        takeOut(table, [](const CodeFacts &sale) { return !fitsSymbol(sale.identifier); });
    if (!codes.isEmpty())
        protocol << separator;
    tell(protocol, codes, "Обнаружено  " + count(codes) + " кодов с кириллицей. Они были удалены",
         "Коды с кириллицей не найдены");
}
} // namespace

MarketplaceSales::MarketplaceSales(QWidget *window, OperatorExchange &exchange)
    : QObject(window)
    , m_window(window)
    , m_exchange(exchange)
    , m_table(exchange.state().codeTable)
{
    connect(&m_table, &CodeTable::sourceChanged, this, [this] {
        m_isChecked = false;
        offerSteps();
    });
}

void MarketplaceSales::offerSteps()
{
    const bool hasSales = isMarketplace(m_table.SourceKind()) && !m_table.isEmpty();
    emit stepsOffered(hasSales && !m_isChecked, hasSales && m_isChecked);
}

void MarketplaceSales::check()
{
    const Activity::Mark mark; // no scan may come between the checks
    ProgramState &state = m_exchange.state();
    m_protocol.clear();
    emit protocolChanged({});
    if (!hasParticipantInn(m_window, state.participant))
        return;
    if (!state.session.TokenValid()) {
        showError(m_window, "Для списания кодов необходимо настроить прямой обмен с ГИС МТ");
        return;
    }

    const bool isWildberries = m_table.SourceKind() == TableSource::WB;
    const QString fileName = m_table.fileName();
    m_protocol << QString()
               << "ПРОТОКОЛ ПРОВЕРКИ И ВЫГРУЗКИ ФАЙЛА ОТ " +
                      (isWildberries ? QString("WILDBERRIES") : "OZON")
               << "Проверяем файл:           " + fileName
               << "Количество кодов в файле: " + QString::number(m_table.rows()) << QString();
    {
        const Busy busy(m_window);
        checkRepeats(m_window, m_table, m_protocol);
        checkReceipts(m_table, m_protocol);
        if (!m_table.isEmpty())
            checkCharacters(m_table, m_protocol);
    }
    emit protocolChanged(m_protocol.join('\n'));
    if (m_table.isEmpty())
        m_protocol << "Кодов для вывода не найдено!!!" << QString();
    else
        m_isChecked = checkStatuses();
    saveProtocol("Proverka", "Протокол проверки успешно сохранен в файл ",
                 "Протокол проверки сохранить не удалось");
    offerSteps();
}

bool MarketplaceSales::checkStatuses()
{
    m_protocol << "Проверка статуса кодов...";
    if (!checkCodeStatus(m_window, m_exchange)) {
        m_protocol << "Проверка статуса не завершена. Коды оставлены в таблице, повторите контроль"
                   << QString();
        return false;
    }

    const Busy busy(m_window);
    const QStringList unknown = takeOut(m_table, [](const CodeFacts &sale) {
        const QString status = trimmedText(sale.status);
        return status.isEmpty() || status == CodeStatus::NotFound;
    });
    tell(m_protocol, unknown, "Не найдены в ГИС МТ " + count(unknown) + removed,
         "Все коды найдены в ГИС МТ");

    m_protocol << "Проверка владельца кодов...";
    const QString inn = m_exchange.state().participant.inn();
    const QStringList foreign =
        takeOut(m_table, [&](const CodeFacts &sale) { return sale.ownerInn != inn; });
    tell(m_protocol, foreign, "Не принадлежат владельцу " + count(foreign) + removed,
         "Все коды принадлежат владельцу");

    m_protocol << "Проверка выбывших кодов...";
    const QStringList gone = takeOut(m_table, [](const CodeFacts &sale) {
        return sale.status == CodeStatus::Retired || sale.status == CodeStatus::WrittenOff ||
               trimmedView(sale.operation) != u"Вывод из оборота";
    });
    tell(m_protocol, gone,
         "Уже выведены из оборота, списаны или с неверной операцией" + count(gone) + removed,
         "Выбывших кодов не обнаружено");

    m_protocol << "Проверка кодов для вывода...";
    const QStringList left = identifiers(m_table);
    tell(m_protocol, left, "Осталось вывести из оборота " + count(left) + " кодов",
         "Кодов для вывода не найдено");
    return true;
}

void MarketplaceSales::withdraw()
{
    const Activity::Mark mark;
    if (!confirmed(m_window, "         Вы уверены, что хотите вывести коды из оборота?\r\n"
                             "Вся работа в программе будет заблокирована, до окончания вывода"))
        return;
    const bool isWildberries = m_table.SourceKind() == TableSource::WB;
    m_protocol = {"     ПРОТОКОЛ ВЫВОДА ИЗ ОБОРОТА ПО ОТЧЕТУ " +
                      (isWildberries ? QString("WILDBERRIES ") : "OZON "),
                  QString()};
    ReceiptWithdrawal run;
    {
        Busy busy(m_window);
        busy.allowStop("ПРЕРВАТЬ");
        const QString reported = m_exchange.state().folder.file("Reported_sales.txt");
        run = withdrawReceipts(m_exchange, m_table, reported, [&busy](int done, int total) {
            busy.progress("Вывод из оборота", done, total);
            return !busy.stopRequested();
        });
    }
    m_protocol += run.protocol;
    if (!run.stopped.isEmpty() && run.stopped != m_protocol.last())
        m_protocol << run.stopped;
    const bool isSaved = saveProtocol("Protokol", "Протокол отправки успешно сохранен в файл ",
                                      "Протокол отправки сохранить не удалось");
    // The receipts that were not reached can go at once. Those that were refused, or whose answer
    // was lost, need another look.
    m_isChecked = !run.stopped.isEmpty() && !run.isUncertain;
    offerSteps();
    if (!run.stopped.isEmpty())
        showError(m_window, run.stopped);
    else if (isSaved)
        showMessage(m_window, "Отправка документов завершена. Подробности в протоколе.");
    else
        showMessage(m_window, "Отправка документов завершена. Протокол сохранить не удалось.");
}

bool MarketplaceSales::saveProtocol(const QString &kind, const QString &saved,
                                    const QString &failed)
{
    const QString fileName = m_exchange.state().folder.file(
        kind + (m_table.SourceKind() == TableSource::WB ? QString("_WB_") : "_OZON_") +
        timestampName(now()) + ".txt");
    const bool isSaved = writeWholeFile(fileName, toWindows1251(m_protocol.join("\r\n") + "\r\n"));
    m_protocol << (isSaved ? saved + fileName : failed);
    emit protocolChanged(m_protocol.join('\n'));
    return isSaved;
}
