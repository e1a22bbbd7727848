/*
 * Reduces the table of a loaded report to one row per code. Rows are grouped by identifier, put in
 * order of time and replayed to find out whether the piece ended as sold, returned or undecided.
 * The returns found are noted before any row is deleted, so a failed write leaves the table whole.
 * A second pass then drops the rows that don't tell the outcome, and sales that a noted return has
 * undone. What was dropped, and why, goes into the protocol.
 */
#include "report_history.h"

#include "code_table.h"
#include "noted_returns.h"
#include "reported_sales.h"
#include "sale_date.h"
#include "sold_receipt.h"

#include <QHash>
#include <QMap>

#include <algorithm>
#include <tuple>

namespace
{
// The row number is that of the table before anything is deleted from it, so an operation must not
// outlive the deletion.
struct Operation {
    int row;
    bool isReturn;
    QDateTime time; ///< midnight when the report tells the day alone
    SoldReceipt receipt;
};

/// What the operations in a report come to.
struct History {
    enum State { Sold, Returned, Unclear };
    State state = Returned;
    int row = -1;            ///< tells it
    QDateTime undone = {};   ///< sales up to then have come back; invalid without a return
    bool isSoldThen = false; ///< again, on the day of the last return
};

// A receipt number alone isn't enough, as another register may use it too. A sale and its return
// with equal time and number stay two operations.
bool isSame(const Operation &one, const Operation &other)
{
    return one.isReturn == other.isReturn && one.time == other.time &&
           one.receipt.number == other.receipt.number &&
           one.receipt.cashRegister == other.receipt.cashRegister;
}

QDateTime endOf(const QDateTime &time)
{
    return time.time() == QTime(0, 0) ? QDateTime(time.date(), QTime(23, 59, 59)) : time;
}

/// Sales and returns of a piece take turns. So those of one time, whose order nobody tells, come to
/// what there is more of, and as many of both to what was before.
History historyOf(QList<Operation> operations, bool otherSaleReported)
{
    // Some reports begin with the newest. Registers count their receipts.
    const auto order = [](const Operation &operation) {
        // With the length compared first, "9" comes before "10", which plain text order would turn
        // round. The number only decides between operations of equal time.
        const QString &number = operation.receipt.number;
        return std::tuple(operation.time, number.size(), number);
    };
    std::stable_sort(operations.begin(), operations.end(),
                     [&](const Operation &a, const Operation &b) { return order(a) < order(b); });
    History history;
    // Both are positions in the sorted list, not rows of the table.
    int lastSale = -1;
    int lastReturn = -1;
    // One turn of the outer loop takes all operations of one time. Take a sale on 01.03 and both a
    // return and a sale on 05.03, told by day: the first group comes to +1, so Sold; the second
    // comes to 0 and leaves that as it was.
    for (qsizetype i = 0; i < operations.size();) {
        const qsizetype first = i;
        int sold = 0;
        for (; i < operations.size() && operations.at(i).time == operations.at(first).time; ++i) {
            const bool isReturn = operations.at(i).isReturn;
            sold += isReturn ? -1 : 1;
            (isReturn ? lastReturn : lastSale) = int(i);
        }
        // A balance of 0 in the first group has nothing before it in this report. Without another
        // noted sale the piece was sold and came back, the initial Returned. With one, either
        // order is possible; a later group with a balance other than 0 still settles it.
        if (sold != 0)
            history.state = sold > 0 ? History::Sold : History::Returned;
        else if (first == 0 && otherSaleReported)
            history.state = History::Unclear;
    }
    // The index can't be -1: Sold needs a group with a sale in it, the other two states need one
    // with a return. This holds only for a list that isn't empty.
    history.row = operations.at(history.state == History::Sold ? lastSale : lastReturn).row;
    if (lastReturn >= 0) {
        const QDateTime time = operations.at(lastReturn).time;
        history.isSoldThen = history.state == History::Sold && operations.at(lastSale).time == time;
        // A sale at the time of the last return has to survive it. In the example of 05.03 the
        // returns therefore reach to 04.03 23:59:59, one second before the sale's own 00:00:00.
        history.undone = history.isSoldThen ? time.addSecs(-1) : endOf(time);
    }
    return history;
}

/// False when it can't be written down.
bool noteReturns(NotedReturns &returns, const QHash<QString, History> &pieces)
{
    // Codes with the same moment share one entry, so they are noted in a single call.
    QMap<QDateTime, QStringList> news;
    for (auto piece = pieces.begin(); piece != pieces.end(); ++piece) {
        const QDateTime told = piece->undone;
        const QDateTime known = returns.undone(piece.key());
        // A fuller report of the day may tell that the piece was sold again.
        const bool isSameDay = piece->isSoldThen && known == endOf(told.addSecs(1));
        if (told.isValid() && (!known.isValid() || known < told || isSameDay))
            news[told] << piece.key();
    }
    // Stops at the first entry that can't be noted; the caller takes the reason from
    // returns.failure().
    return std::all_of(news.keyValueBegin(), news.keyValueEnd(),
                       [&](const auto &entry) { return returns.note(entry.first, entry.second); });
}

// The text needs a %1 for the number of codes. An empty list leaves no trace in the protocol.
void tellCodes(QStringList &protocol, QStringList codes, const QString &found)
{
    if (codes.isEmpty())
        return;
    codes.sort();
    protocol << codes << QString(31, '=') << found.arg(codes.size()) << QString();
}
} // namespace

QString checkHistory(CodeTable &table, const ReportedSales &sales, NotedReturns &returns,
                     QStringList &protocol)
{
    const QString reported = sales.notes().fileName();
    if (!sales.isReadable())
        return "Не удалось прочитать файл " + reported +
               ", в котором записаны проданные и возвращенные коды. Контроль остановлен, коды "
               "оставлены в таблице";

    QHash<QString, QList<Operation>> operations;
    QStringList repeats;
    const CodeLayout layout = table.layout();
    for (int row = 0; row < table.rows(); ++row) {
        const CodeFacts facts = factsOf(layout, table.row(row));
        const QDateTime time = saleTime(facts.receiptDate).value_or(QDateTime());
        const Operation operation{
            row, isReturn(facts), time, {facts.receiptNumber, time.date(), facts.cashRegister, {}}};
        // Any further row of a code counts as a repeat, even with another operation, but an
        // identical one stays out of the history. A sale, the same sale again and a return make
        // two repeats and two operations.
        QList<Operation> &known = operations[facts.identifier];
        if (!known.isEmpty())
            repeats << facts.identifier;
        if (std::none_of(known.cbegin(), known.cend(),
                         [&](const Operation &other) { return isSame(operation, other); }))
            known << operation;
    }

    QHash<QString, History> pieces;
    for (auto piece = operations.cbegin(); piece != operations.cend(); ++piece) {
        const QString &code = piece.key();
        const std::optional<SendingNotes::Note> last = sales.lastSale(code);
        // True when the last noted sale wasn't refused and is none of the sales in this report.
        // Time and document of the notes are compared, since a sale found by its receipt may have
        // an older note than the last.
        const bool isOther =
            last && !last->refused &&
            std::none_of(piece->begin(), piece->end(), [&](const Operation &operation) {
                const auto note = sales.find(operation.receipt, code);
                return !operation.isReturn && note && note->time == last->time &&
                       note->document == last->document;
            });
        pieces.insert(code, historyOf(*piece, isOther));
    }
    if (!noteReturns(returns, pieces))
        return "Не удалось записать возвраты в файл " + reported + ": " + returns.failure() +
               ". Контроль остановлен, коды оставлены в таблице. Исправьте это и повторите "
               "контроль";

    // Rows are collected first and deleted in one call, because the row numbers in the histories
    // would shift with each deletion.
    QSet<int> superseded;
    QStringList returned;
    QStringList unclear;
    QStringList returnedElsewhere;
    for (int row = 0; row < table.rows(); ++row) {
        const QString code = table.text(row, CodeTable::Identifier);
        const History &piece = pieces[code];
        if (piece.row != row) {
            superseded << row;
        } else if (piece.state == History::Unclear) {
            superseded << row;
            unclear << code;
        } else if (piece.state == History::Returned) {
            // The row of the return itself stays in the table. A lone return isn't told as sold
            // and returned, for the report has no sale with it.
            if (operations.value(code).size() > 1)
                returned << code;
        } else if (const QDateTime undone = returns.undone(code);
                   undone.isValid() &&
                   saleTime(factsOf(layout, table.row(row)).receiptDate) <= undone) {
            superseded << row;
            returnedElsewhere << code;
        }
    }
    if (!superseded.isEmpty())
        table.deleteRows(superseded);

    protocol
        << "Проверка дублей в таблице..." << repeats << QString(31, '=')
        << (repeats.isEmpty()
                ? QString("Повторов не обнаружено.")
                : QString("Обнаружено %1 повторов. Все дубли были удалены").arg(repeats.size()))
        << QString();
    tellCodes(protocol, returned,
              "Проданы и затем возвращены, кодов: %1. Они не выводятся из оборота");
    tellCodes(protocol, returnedElsewhere,
              "Возвращены по другому отчету, кодов: %1. Они не выводятся из оборота");
    tellCodes(protocol, unclear,
              "Проданы и возвращены в один день после другой продажи, кодов: %1. Что было "
              "последним, неизвестно. Коды удалены из таблицы, проверьте их сами");
    return {};
}
