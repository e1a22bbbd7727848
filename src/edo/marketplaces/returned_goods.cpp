/*
 * Looks through a checked table for pieces whose earlier sale still stands in the way of the next
 * one. Returned rows are judged by the status of the code and the last noted sale, sold rows by
 * the status, a noted return and the fate of their own document. The operator is asked only when
 * these leave the matter open, and the first failure ends the search.
 */
#include "returned_goods.h"

#include "code_statuses.h"
#include "code_table.h"
#include "noted_returns.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "sale_date.h"
#include "sale_documents.h"

namespace
{
const QString ToReturn = "Возвращены покупателем, верните их в оборот";
}

ReturnedGoods findReturned(OperatorExchange &exchange, const CodeTable &table,
                           const ReportedSales &sales, const NotedReturns &returns,
                           const WithdrawalProgress &goesOn)
{
    SaleDocuments documents(exchange, sales);
    ReturnedGoods found;
    const auto tell = [&found](const QString &code, const QString &what, const QString &remark) {
        found.codes << code;
        found.told[what] << code + remark;
    };
    const CodeLayout layout = table.layout();
    for (int row = 0; row < table.rows() && found.failure.isEmpty(); ++row) {
        const CodeFacts facts = factsOf(layout, table.row(row));
        const QString &code = facts.identifier;
        const bool isBack = isReturn(facts);
        const bool isRetired = facts.status == CodeStatus::Retired;
        const QDate day = saleTime(facts.receiptDate).value_or(QDateTime()).date();
        // A report may be loaded once more, or come after that of the piece's next sale.
        const QDate sold = sales.lastSaleDay(code);
        // Two different days tell which came first; equal or missing ones don't. A return of 03.03
        // with a noted sale of 05.03 is out of date and is passed over, while one of 05.03 gets
        // the text with the reservation.
        const bool isOrderKnown = day.isValid() && sold.isValid() && sold != day;
        if (isBack && isOrderKnown && sold > day)
            continue;
        const QString toReturn = isOrderKnown ? ToReturn : ToReturn + ", если они не проданы снова";
        if (isBack && isRetired) {
            tell(code, toReturn, {});
            continue;
        }
        // Other sales only matter when they follow a return and seem to be reported already.
        if (!isBack && (!isRetired || !returns.undone(code).isValid()))
            continue;
        const SoldReceipt receipt{
            facts.receiptNumber, day, facts.cashRegister, {}, facts.productGroup};
        // A return doesn't name the receipt of the sale it undoes, so the last noted sale stands
        // in for it.
        const auto note = isBack ? sales.lastSale(code) : sales.find(receipt, code);
        if (note && !goesOn(row, table.rows())) {
            found.failure = "Проверка остановлена";
            break;
        }
        // Without a receipt number any sale of the code matches. The product group is still needed
        // to list documents.
        SoldReceipt anySale;
        anySale.productGroup = receipt.productGroup;
        const DocumentFate fate = note ? documents.fateOf(*note, isBack ? anySale : receipt, code)
                                       : DocumentFate{DocumentFate::Gone};
        // A sale that is Gone here has a retired code and a noted return, but no document of its
        // own in effect: the code is still out of circulation from before.
        if (fate.kind == DocumentFate::Unknown) {
            found.failure = fate.text;
        } else if (!isBack && fate.kind == DocumentFate::Gone) {
            tell(code, "Проданы снова по чеку " + receipt.number + ", но не возвращены в оборот",
                 {});
        } else if (isBack && fate.kind != DocumentFate::Gone &&
                   fate.kind != DocumentFate::Accepted) {
            tell(code, toReturn, "   Документ о продаже ещё обрабатывается. " + fate.text);
        }
    }
    return found;
}
