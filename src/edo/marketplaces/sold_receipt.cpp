#include "sold_receipt.h"

#include "code_table.h"
#include "json.h"
#include "money.h"
#include "sale_date.h"
#include "text.h"

#include <QHash>

#include <algorithm>

bool SoldReceipt::isReadable() const
{
    return date.isValid() && std::all_of(sales.begin(), sales.end(),
                                         [](const Sale &sale) { return sale.price.has_value(); });
}

bool isReturn(const CodeFacts &sale)
{
    return trimmedView(sale.operation).startsWith(u"Возврат");
}

QVector<SoldReceipt> receiptsOf(const CodeTable &table)
{
    QVector<SoldReceipt> receipts;
    QHash<QStringList, qsizetype> places;
    const CodeLayout layout = table.layout();
    for (int row = 0; row < table.rows(); ++row) {
        const CodeFacts sale = factsOf(layout, table.row(row));
        const QStringList key{sale.receiptNumber, sale.cashRegister, sale.receiptDate,
                              sale.productGroup};
        auto place = places.find(key);
        if (place == places.end()) {
            place = places.insert(key, receipts.size());
            receipts << SoldReceipt{sale.receiptNumber,
                                    saleTime(sale.receiptDate).value_or(QDateTime()).date(),
                                    sale.cashRegister,
                                    {},
                                    trimmedText(sale.productGroup)};
        }
        receipts[*place].sales << SoldReceipt::Sale{row, sale.identifier, toKopecks(sale.price)};
    }
    return receipts;
}

TurnoverDocument turnoverDocument(const SoldReceipt &receipt, const QString &inn)
{
    const QString date = receipt.date.toString(Qt::ISODate);
    Json products = Json::array();
    for (const SoldReceipt::Sale &sale : receipt.sales)
        products.push_back({{"cis", sale.code},
                            // The service takes kopecks with their leading zeros.
                            {"product_cost", moneyText(sale.price.value()).remove(u',')}});
    return {TurnoverDocument::LK_RECEIPT,
            toBytes({{"action", "DISTANCE"},
                     {"action_date", date},
                     {"document_date", date},
                     {"document_number", receipt.number},
                     {"document_type", "RECEIPT"},
                     {"inn", inn},
                     {"products", std::move(products)}}),
            receipt.productGroup};
}
