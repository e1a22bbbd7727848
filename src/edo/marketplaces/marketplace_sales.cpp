#include "marketplace_sales.h"

#include "busy.h"
#include "code_checks.h"
#include "code_questions.h"
#include "code_status_check.h"
#include "code_statuses.h"
#include "counted.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"
#include "document_summary.h"
#include "money.h"
#include "noted_returns.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "receipt_withdrawal.h"
#include "report_history.h"
#include "reported_sales.h"
#include "returned_goods.h"
#include "sale_date.h"
#include "sold_receipt.h"
#include "text.h"
#include "whole_file.h"

#include <algorithm>
#include <functional>
#include <optional>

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

/// "5 кодов, Дистанционная продажа, 25.12.2026, чеков: 2, сумма 14500,00"
QString summaryOf(const QVector<SoldReceipt> &receipts, const Participant &participant)
{
    DocumentSummary summary{.type = TurnoverDocument::LK_RECEIPT, .title = "Дистанционная продажа"};
    qint64 sum = 0;
    QList<QDate> days;
    for (const SoldReceipt &receipt : receipts) {
        days << receipt.date;
        for (const SoldReceipt::Sale &sale : receipt.sales) {
            summary.codes << sale.code;
            sum += sale.price.value_or(0);
        }
    }
    if (!days.isEmpty()) {
        const auto [first, last] = std::minmax_element(days.cbegin(), days.cend());
        if (*first == *last)
            summary.date = *first;
        else
            summary.details << dateText(*first) + " - " + dateText(*last);
    }
    summary.details << QString("чеков: %1").arg(receipts.size()) << "сумма " + moneyText(sum);
    summary.details << participant.signedFor();
    return summary.text();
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
    , m_reported(exchange.state().folder.file("Reported_sales.txt"))
{
    const auto startAnew = [this] {
        m_isChecked = false;
        offerSteps();
    };
    connect(&m_table, &CodeTable::sourceChanged, this, startAnew);
    // What has been checked for one company may not be another's.
    connect(&exchange.state().participant, &Participant::anotherCompany, this, startAnew);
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
    if (!canBeRead())
        return;
    std::optional<Busy> reading(m_window);
    const NotesText noted(m_reported);
    const ReportedSales sales(noted, state.participant.inn());
    NotedReturns returns(noted);
    const QString stopped = checkHistory(m_table, sales, returns, m_protocol);
    reading.reset();
    if (!stopped.isEmpty()) {
        m_protocol << stopped << QString();
        emit protocolChanged(m_protocol.join('\n'));
        showError(m_window, stopped);
        return;
    }
    {
        const Busy busy(m_window);
        checkReceipts(m_table, m_protocol);
        if (!m_table.isEmpty())
            checkCharacters(m_table, m_protocol);
    }
    emit protocolChanged(m_protocol.join('\n'));
    if (m_table.isEmpty())
        m_protocol << "Кодов для вывода не найдено!!!" << QString();
    else
        m_isChecked = checkStatuses(sales, returns);
    saveProtocol("Proverka", "Протокол проверки успешно сохранен в файл ",
                 "Протокол проверки сохранить не удалось");
    offerSteps();
}

bool MarketplaceSales::canBeRead()
{
    const CodeLayout layout = m_table.layout();
    QStringList unreadable;
    for (int row = 0; row < m_table.rows(); ++row) {
        const CodeFacts sale = factsOf(layout, m_table.row(row));
        QStringList faults;
        if (!saleTime(sale.receiptDate))
            faults << "дата \"" + sale.receiptDate + '"';
        if (!isReturn(sale) && !toKopecks(sale.price))
            faults << "цена \"" + sale.price + '"';
        if (!faults.isEmpty())
            unreadable << sale.identifier + "   " + faults.join(", ");
    }
    if (unreadable.isEmpty())
        return true;
    const QString stopped = "Не удалось прочитать дату или цену. Кодов: " + count(unreadable) +
                            ". Контроль остановлен, коды оставлены в таблице";
    m_protocol << "Проверка дат и цен..." << unreadable << separator << stopped << QString();
    saveProtocol("Proverka", "Протокол проверки успешно сохранен в файл ",
                 "Протокол проверки сохранить не удалось");
    constexpr int mostNamed = 10;
    showError(m_window, stopped + "\r\nИсправьте их в отчете и загрузите его снова\r\n\r\n" +
                            unreadable.mid(0, mostNamed).join("\r\n") +
                            (unreadable.size() > mostNamed ? QString("\r\n...") : QString()));
    return false;
}

bool MarketplaceSales::checkStatuses(const ReportedSales &sales, const NotedReturns &returns)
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

    if (!checkReturned(sales, returns))
        return false;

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

bool MarketplaceSales::checkReturned(const ReportedSales &sales, const NotedReturns &returns)
{
    ReturnedGoods returned;
    {
        Busy busy(m_window);
        busy.allowStop("ПРЕРВАТЬ");
        returned = findReturned(m_exchange, m_table, sales, returns, [&busy](int done, int total) {
            busy.progress("Проверка возвращенных товаров", done, total);
            return !busy.stopRequested();
        });
    }
    if (!returned.failure.isEmpty()) {
        const QString stopped = "Проверка возвращенных товаров не завершена. Коды оставлены в "
                                "таблице, повторите контроль";
        m_protocol << stopped << returned.failure << QString();
        showError(m_window, stopped + "\r\n" + returned.failure);
        return false;
    }
    takeOut(m_table,
            [&](const CodeFacts &sale) { return returned.codes.contains(sale.identifier); });
    for (auto told = returned.told.cbegin(); told != returned.told.cend(); ++told)
        tell(m_protocol, told.value(),
             told.key() + ": " + counted(told.value().size(), u"код", u"кода", u"кодов") +
                 ". Удалены из таблицы",
             {});
    return true;
}

void MarketplaceSales::withdraw()
{
    const Activity::Mark mark;
    ReceiptWithdrawal run;
    {
        Busy busy(m_window);
        busy.allowStop("ПРЕРВАТЬ");
        run = planWithdrawal(m_exchange, m_table, m_reported, [&busy](int done, int total) {
            busy.progress("Проверка отправленных ранее чеков", done, total);
            return !busy.stopRequested();
        });
    }
    if (run.stopped.isEmpty() && !run.unclear.isEmpty()) {
        const bool again = confirmed(
            m_window, QString("Чеков, документы которых больше суток имеют неизвестный программе "
                              "статус: %1 (№ %2)\r\nПосмотрите эти документы в журнале. Если они "
                              "не приняты, чеки можно отправить снова\r\n\r\nОтправить их снова?")
                          .arg(run.unclear.size())
                          .arg(run.unclear.first().number));
        if (again)
            run.toSend += run.unclear;
        else
            run.left += int(run.unclear.size());
    }
    const bool isAsked = run.stopped.isEmpty() && !run.toSend.isEmpty();
    if (isAsked &&
        !confirmed(m_window,
                   summaryOf(run.toSend, m_exchange.state().participant) +
                       "\r\n\r\n         Вы уверены, что хотите вывести коды из оборота?\r\n"
                       "Вся работа в программе будет заблокирована, до окончания вывода"))
        return;
    const bool isWildberries = m_table.SourceKind() == TableSource::WB;
    m_protocol = {"     ПРОТОКОЛ ВЫВОДА ИЗ ОБОРОТА ПО ОТЧЕТУ " +
                      (isWildberries ? QString("WILDBERRIES ") : "OZON "),
                  QString()};
    if (isAsked) {
        Busy busy(m_window);
        busy.allowStop("ПРЕРВАТЬ");
        withdrawReceipts(m_exchange, m_table, m_reported, run, [&busy](int done, int total) {
            busy.progress("Вывод из оборота", done, total);
            return !busy.stopRequested();
        });
        if (run.stopped.isEmpty() && !run.sent.isEmpty())
            awaitProcessing(m_exchange, m_table, run, [&busy](int done, int total) {
                busy.progress("Документы обрабатываются", done, total);
                return !busy.stopRequested();
            });
    }
    m_protocol += run.protocol;
    if (!run.stopped.isEmpty() && run.stopped != m_protocol.last())
        m_protocol << run.stopped;
    m_protocol << QString() << run.summary();
    const bool isSaved = saveProtocol("Protokol", "Протокол отправки успешно сохранен в файл ",
                                      "Протокол отправки сохранить не удалось");
    // The receipts that were not reached can go at once. Those that were refused, or whose answer
    // was lost, need another look.
    m_isChecked = !run.stopped.isEmpty() && !run.isUncertain;
    offerSteps();
    if (!run.stopped.isEmpty()) {
        showError(m_window, run.stopped + "\r\n\r\n" + run.summary());
        return;
    }
    const QString told =
        run.summary() + "\r\n" +
        (isSaved ? QString("Подробности в протоколе.") : "Протокол сохранить не удалось.");
    if (run.refused + run.notCreated + run.left > 0)
        showWarning(m_window, told);
    else
        showMessage(m_window, told);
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
