#include "receipt_withdrawal.h"

#include "code_table.h"
#include "document_submission.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "reported_sales.h"
#include "service_failure.h"
#include "sold_receipt.h"

namespace
{
const QString ResultTitle = "Результат";

int resultColumn(CodeTable &table)
{
    const CodeLayout layout = table.layout();
    for (int column = 0; column < layout.size(); ++column) {
        if (layout.at(column).title == ResultTitle)
            return column;
    }
    return table.addColumns({{nullptr, ResultTitle}});
}

/// The first code of a receipt has the result, the others a "+".
void showResult(CodeTable &table, int column, const SoldReceipt &receipt, const QString &result)
{
    const GridModel::OneChange change(table);
    for (const SoldReceipt::Sale &sale : receipt.sales)
        table.setText(sale.row, column,
                      sale.row == receipt.sales.first().row ? result : QString("+"));
}
} // namespace

ReceiptWithdrawal withdrawReceipts(OperatorExchange &exchange, CodeTable &table,
                                   const QString &reported,
                                   const std::function<bool(int done, int total)> &goesOn)
{
    ReceiptWithdrawal run;
    ReportedSales earlier(reported);
    if (!earlier.isReadable()) {
        run.stopped = "Не удалось прочитать файл " + reported +
                      ", в котором записано, о каких продажах уже сообщено. Ничего не отправлено";
        return run;
    }
    const int column = resultColumn(table);
    const QVector<SoldReceipt> receipts = receiptsOf(table);
    const QString inn = exchange.state().participant.inn();
    for (int i = 0; i < receipts.size(); ++i) {
        const SoldReceipt &receipt = receipts.at(i);
        if (!goesOn(i, int(receipts.size()))) {
            run.stopped =
                QString("Вывод остановлен. Не отправлено чеков: %1").arg(receipts.size() - i);
            break;
        }
        if (const QString document = earlier.documentOf(receipt); !document.isEmpty()) {
            const QString result = "Уже выведен документом № " + document;
            showResult(table, column, receipt, result);
            run.protocol << "Чек " + receipt.number + ": " + result;
            continue;
        }
        run.protocol << "Выводим из оборота код " + receipt.sales.first().code + " ...";
        for (const SoldReceipt::Sale &sale : receipt.sales.mid(1))
            run.protocol << "   +дополнительный код " + sale.code;

        const DocumentOutcome outcome = NewDocTrueApi(exchange, turnoverDocument(receipt, inn));
        const bool isRefused = !outcome.isCreated() && outcome.code != 0;
        const QString result =
            outcome.isCreated()
                ? "Документ вывода из оборота № " + outcome.id + " успешно создан в системе"
                : (isRefused ? QString("Ошибка создания документа ВЫВОД ИЗ ОБОРОТА  ")
                             : QString()) +
                      outcome.message;
        showResult(table, column, receipt, result);
        run.protocol << result;
        run.isUncertain = outcome.mayExist;
        if (outcome.isCreated() && !earlier.add(receipt, outcome.id))
            run.stopped = "Документ создан, но записать это в файл " + reported +
                          " не удалось. Освободите место на диске, прежде чем продолжать";
        else if (outcome.code == 0 || run.isUncertain)
            run.stopped = result;
        if (!run.stopped.isEmpty())
            break;
    }
    return run;
}
