#include "receipt_withdrawal.h"

#include "activity.h"
#include "code_table.h"
#include "document_sending.h"
#include "document_submission.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "reported_sales.h"
#include "sale_documents.h"
#include "sold_receipt.h"

#include <QDeadlineTimer>

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace
{
constexpr auto longestProcessing = 60s;
constexpr auto betweenQuestions = 3s;

const QString ResultTitle = "Результат";

int resultColumn(CodeTable &table)
{
    const CodeLayout layout = table.layout();
    for (int column = 0; column < layout.size(); ++column) {
        if (layout.at(column).title == ResultTitle)
            return column;
    }
    return table.addColumns({{.title = ResultTitle, .isAnswer = true}});
}

/// The first code of a receipt has the result, the others a "+".
void showResult(CodeTable &table, int column, const QVector<SoldReceipt::Sale> &sales,
                const QString &result)
{
    const GridModel::OneChange change(table);
    for (const SoldReceipt::Sale &sale : sales)
        table.setText(sale.row, column, sale.row == sales.first().row ? result : QString("+"));
}

/// Whether the program can send documents with such goods; without a code they are the chosen
/// group's.
bool isKnownGroup(const QString &code)
{
    const QList<ProductGroup> &groups = productGroups();
    return code.isEmpty() ||
           std::any_of(groups.begin(), groups.end(),
                       [&](const ProductGroup &group) { return group.code == code; });
}

QString wordsFor(const DocumentFate &fate)
{
    switch (fate.kind) {
    case DocumentFate::Accepted:
        return "Уже выведен документом № " + fate.document;
    case DocumentFate::Underway:
    case DocumentFate::Unclear:
        return "Уже отправлен документ № " + fate.document + ". Статус: " + fate.text;
    default:
        return fate.text;
    }
}

/// One run over the table.
class Run
{
public:
    Run(OperatorExchange &exchange, CodeTable &table, const QString &reported,
        ReceiptWithdrawal &result)
        : m_exchange(exchange)
        , m_table(table)
        , m_column(resultColumn(table))
        , m_fileName(reported)
        , m_reported(reported, exchange.state().participant.inn())
        , m_documents(exchange, m_reported)
        , m_result(result)
    {
    }

    void plan(const WithdrawalProgress &goesOn);
    void withdraw(const WithdrawalProgress &goesOn);

private:
    bool isReadable();
    SoldReceipt withoutReported(const SoldReceipt &receipt);
    bool isNotedSince(const SoldReceipt &receipt) const;
    QString notNotedSale() const;
    bool note(const SoldReceipt &receipt);
    void send(const SoldReceipt &receipt);
    void tell(const SoldReceipt &receipt, const QVector<SoldReceipt::Sale> &sales,
              const QString &result);

    OperatorExchange &m_exchange;
    CodeTable &m_table;
    int m_column;
    QString m_fileName;
    ReportedSales m_reported;
    SaleDocuments m_documents;
    ReceiptWithdrawal &m_result;
};

bool Run::isReadable()
{
    if (m_reported.isReadable())
        return true;
    m_result.stopped = "Не удалось прочитать файл " + m_fileName +
                       ", в котором записано, о каких продажах уже сообщено. Ничего не отправлено";
    return false;
}

void Run::withdraw(const WithdrawalProgress &goesOn)
{
    if (!isReadable())
        return;
    const QVector<SoldReceipt> receipts = std::exchange(m_result.toSend, {});
    for (int i = 0; i < receipts.size() && m_result.stopped.isEmpty(); ++i) {
        const SoldReceipt &receipt = receipts.at(i);
        if (!goesOn(i, int(receipts.size()))) {
            m_result.stopped =
                QString("Вывод остановлен. Не отправлено чеков: %1").arg(receipts.size() - i);
        } else if (note(receipt)) {
            send(receipt);
        }
    }
}

bool Run::isNotedSince(const SoldReceipt &receipt) const
{
    return std::any_of(receipt.sales.begin(), receipt.sales.end(),
                       [this](const SoldReceipt::Sale &sale) {
                           return m_reported.notes().count(sale.code) != sale.notes;
                       });
}

void Run::plan(const WithdrawalProgress &goesOn)
{
    if (!isReadable())
        return;
    const QVector<SoldReceipt> receipts = receiptsOf(m_table);
    for (int i = 0; i < receipts.size() && m_result.stopped.isEmpty(); ++i) {
        if (!goesOn(i, int(receipts.size()))) {
            m_result.stopped = "Вывод остановлен. Ничего не отправлено";
            break;
        }
        const SoldReceipt &receipt = receipts.at(i);
        if (!receipt.isReadable()) {
            ++m_result.left;
            tell(receipt, receipt.sales, "Не отправлен: не удалось прочитать дату или цену");
            continue;
        }
        if (!isKnownGroup(receipt.productGroup)) {
            ++m_result.left;
            tell(receipt, receipt.sales,
                 "Не отправлен: программа не работает с товарной группой " + receipt.productGroup);
            continue;
        }
        const SoldReceipt toSend = withoutReported(receipt);
        if (m_result.stopped.isEmpty() && !toSend.sales.isEmpty())
            m_result.toSend << toSend;
    }
}

void Run::tell(const SoldReceipt &receipt, const QVector<SoldReceipt::Sale> &sales,
               const QString &result)
{
    showResult(m_table, m_column, sales, result);
    m_result.protocol << "Чек " + receipt.number + ": " + result;
}

/// What the operator has a document with, or may have, is told and left out.
SoldReceipt Run::withoutReported(const SoldReceipt &receipt)
{
    SoldReceipt rest = receipt;
    rest.sales.clear();
    SoldReceipt unclear = rest;
    QList<std::pair<QString, QVector<SoldReceipt::Sale>>> reported; // by what there is to tell
    bool isInDoubt = false;
    for (SoldReceipt::Sale sale : receipt.sales) {
        sale.notes = m_reported.notes().count(sale.code);
        const std::optional<SendingNotes::Note> note = m_reported.find(receipt, sale.code);
        const DocumentFate fate =
            note ? m_documents.fateOf(*note, receipt, sale.code) : DocumentFate{DocumentFate::Gone};
        if (fate.kind == DocumentFate::Unknown) {
            m_result.stopped =
                "Не удалось узнать, что стало с отправленным ранее документом. Вывод "
                "остановлен\r\n" +
                fate.text;
            return rest;
        }
        if (fate.kind == DocumentFate::Gone) {
            rest.sales << sale;
            continue;
        }
        if (fate.kind == DocumentFate::Unclear)
            unclear.sales << sale;
        isInDoubt = isInDoubt || fate.kind == DocumentFate::InDoubt;
        const QString words = wordsFor(fate);
        if (reported.isEmpty() || reported.last().first != words)
            reported.append({words, {}});
        reported.last().second << sale;
    }
    for (const auto &[words, sales] : std::as_const(reported))
        tell(receipt, sales, words);
    if (!unclear.sales.isEmpty())
        m_result.unclear << unclear;
    else if (!reported.isEmpty())
        ++(isInDoubt ? m_result.left : m_result.earlier);
    return rest;
}

QString Run::notNotedSale() const
{
    return "записать сведения о нём в файл " + m_fileName +
           " не удалось: " + m_reported.notes().failure() +
           ". Исправьте это, прежде чем продолжать";
}

/// Before it goes. Two users may have the same report before them.
bool Run::note(const SoldReceipt &receipt)
{
    bool isFree = true;
    const bool isNoted = m_reported.noteSending(receipt, [&] {
        isFree = !isNotedSince(receipt);
        return isFree;
    });
    if (!isFree) {
        ++m_result.left;
        tell(receipt, receipt.sales,
             "Не отправлен: его только что отправляла другая запущенная программа. Повторите "
             "контроль и вывод");
    } else if (!isNoted) {
        m_result.stopped = "Документ не отправлен: " + notNotedSale();
    }
    return isNoted;
}

void Run::send(const SoldReceipt &receipt)
{
    m_result.protocol << "Выводим из оборота код " + receipt.sales.first().code + " ...";
    for (const SoldReceipt::Sale &sale : receipt.sales.mid(1))
        m_result.protocol << "   +дополнительный код " + sale.code;

    // Invoices and other documents ask where these goods have gone.
    SentDocument withdrawal{.type = typeCode(TurnoverDocument::LK_RECEIPT)};
    for (const SoldReceipt::Sale &sale : receipt.sales)
        withdrawal.codes << sale.code;
    const QString key = noteSending(m_exchange, withdrawal);
    if (key.isEmpty()) {
        m_reported.noteRefusal(receipt);
        m_result.stopped = notNoted(m_exchange);
        return;
    }
    const DocumentOutcome outcome =
        NewDocTrueApi(m_exchange, turnoverDocument(receipt, m_exchange.state().participant.inn()));
    noteOutcome(m_exchange, key, withdrawal.codes, outcome.id, outcome.mayExist);
    const bool isRefused = !outcome.isCreated() && outcome.code != 0;
    const QString result =
        outcome.isCreated()
            ? "Документ вывода из оборота № " + outcome.id + " успешно создан в системе"
            : (isRefused ? QString("Ошибка создания документа ВЫВОД ИЗ ОБОРОТА  ") : QString()) +
                  outcome.message;
    showResult(m_table, m_column, receipt.sales, result);
    m_result.protocol << result;
    m_result.isUncertain = outcome.mayExist;
    if (outcome.isCreated()) {
        m_result.sent.append({outcome.id, receipt.number, receipt.sales.first().row});
        if (!m_reported.noteDocument(receipt, outcome.id))
            m_result.stopped = "Документ создан, но " + notNotedSale();
        return;
    }
    // An open note makes the next run look for the document.
    if (!m_result.isUncertain)
        m_reported.noteRefusal(receipt);
    if (outcome.code == 0 || m_result.isUncertain)
        m_result.stopped = result;
    else
        ++m_result.notCreated;
}
} // namespace

QString ReceiptWithdrawal::summary() const
{
    QStringList parts = {QString("Отправлено документов: %1").arg(sent.size())};
    const std::pair<const char *, qsizetype> counts[] = {
        {"Обработано", processed},
        {"Отклонено", refused + notCreated},
        {"Ещё проверяется", sent.size() - processed - refused},
        {"Уже отправлено ранее", earlier},
        {"Не отправлено", left},
    };
    for (const auto &[what, count] : counts) {
        if (count > 0)
            parts << QString::fromUtf8(what) + ": " + QString::number(count);
    }
    return parts.join(". ") + '.';
}

ReceiptWithdrawal planWithdrawal(OperatorExchange &exchange, CodeTable &table,
                                 const QString &reported, const WithdrawalProgress &goesOn)
{
    ReceiptWithdrawal planned;
    Run(exchange, table, reported, planned).plan(goesOn);
    return planned;
}

void withdrawReceipts(OperatorExchange &exchange, CodeTable &table, const QString &reported,
                      ReceiptWithdrawal &run, const WithdrawalProgress &goesOn)
{
    Run(exchange, table, reported, run).withdraw(goesOn);
}

void awaitProcessing(OperatorExchange &exchange, CodeTable &table, ReceiptWithdrawal &run,
                     const WithdrawalProgress &goesOn)
{
    const int column = resultColumn(table);
    const int total = int(run.sent.size());
    QList<ReceiptWithdrawal::Sent> waiting = run.sent;
    const QDeadlineTimer deadline(longestProcessing);
    while (true) {
        QList<ReceiptWithdrawal::Sent> still;
        for (const ReceiptWithdrawal::Sent &sent : std::as_const(waiting)) {
            if (!goesOn(run.processed + run.refused, total))
                return;
            const DocumentFate fate = askFate(exchange, sent.document);
            if (fate.kind == DocumentFate::Unknown) {
                run.protocol << "Не удалось узнать результат обработки документов. " + fate.text;
                return;
            }
            if (fate.kind == DocumentFate::Underway) {
                still << sent;
                continue;
            }
            const bool isAccepted = fate.kind == DocumentFate::Accepted;
            ++(isAccepted ? run.processed : run.refused);
            const QString result =
                "Документ вывода из оборота № " + sent.document +
                (isAccepted ? QString(" успешно обработан") : " отклонен: " + fate.text);
            table.setText(sent.row, column, result);
            run.protocol << "Чек " + sent.receipt + ": " + result;
        }
        waiting = still;
        if (waiting.isEmpty() || deadline.hasExpired())
            return;
        Activity::pause(betweenQuestions);
    }
}
