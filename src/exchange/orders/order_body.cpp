/*
 * Divides the table of order lines into orders and writes each as JSON for the station.
 * cutIntoOrders() keeps every set apart from other sets and from loose lines, and orderBody()
 * relies on that: it takes the set ID and the release method for the whole order from the first
 * row.
 */
#include "order_body.h"

#include "json.h"
#include "order_group.h"

#include <algorithm>

namespace
{
constexpr int MostProducts = 10;

void cut(const QList<int> &rows, QList<QList<int>> &orders)
{
    // 23 rows become orders of 10, 10 and 3; an empty list adds none, so no order is without rows.
    for (qsizetype from = 0; from < rows.size(); from += MostProducts)
        orders << rows.mid(from, MostProducts);
}

QString releaseMethod(const OrderLine &first, const OrderTerms &terms)
{
    return first.setId.isEmpty() ? terms.releaseMethod : first.releaseMethod;
}
} // namespace

QList<QList<int>> cutIntoOrders(const OrderTable &orders)
{
    // Keeps the sets in the order of their first rows, which the hash does not.
    QStringList setIds;
    QHash<QString, QList<int>> sets;
    QList<int> others;
    for (int row = 0; row < orders.rows(); ++row) {
        const QString setId = orders.text(row, OrderTable::SetId);
        if (setId.isEmpty()) {
            others << row;
            continue;
        }
        if (!sets.contains(setId))
            setIds << setId;
        sets[setId] << row;
    }

    QList<QList<int>> cutOrders;
    for (const QString &setId : std::as_const(setIds))
        cut(sets.value(setId), cutOrders);
    cut(others, cutOrders);
    return cutOrders;
}

QStringList releaseMethods(const OrderTable &orders, const OrderTerms &terms)
{
    QStringList methods;
    for (int row = 0; row < orders.rows(); ++row)
        methods << releaseMethod(orders.line(row), terms);
    methods.removeDuplicates();
    return methods;
}

QByteArray orderBody(const OrderTable &orders, const QList<int> &rows, const OrderTerms &terms)
{
    const OrderGroup &group = orderGroup(terms.group);
    // For an empty list value(0) would give row 0, so the rows must not be empty.
    const OrderLine first = orders.line(rows.value(0));
    const bool isSet = !first.setId.isEmpty();
    // The owner is told for loose lines released as Remark or Remains; for a set it is left out
    // even when the user has entered one.
    const bool tellsOwner = !isSet && !terms.owner.isEmpty() && isMarkedAgain(terms.releaseMethod);

    Json products = Json::array();
    for (const int row : rows) {
        const OrderLine line = orders.line(row);
        Json product = {{"gtin", wholeGtin(line.gtin)},
                        {"quantity", orderedQuantity(line.quantity)},
                        {"serialNumberType", "OPERATOR"},
                        {"templateId", group.templateId},
                        {"cisType", cisType(line.codeType)}};
        if (tellsOwner)
            product["attributes"] = {{"producer", terms.owner}};
        products.push_back(product);
    }

    Json attributes = {{"releaseMethodType", ReleaseMethodType(releaseMethod(first, terms))},
                       {"createMethodType", "SELF_MADE"}};
    // The group decides too: without tellsPayment the user's choice is not sent.
    if (group.tellsPayment && terms.paidOnEmission)
        attributes["paymentType"] = 1;
    // A set's ID takes the place of the production order ID that the user entered.
    const QString &orderId = isSet ? first.setId : terms.productionOrderId;
    if (!orderId.isEmpty())
        attributes["productionOrderId"] = orderId;

    return toBytes(Json{
        {"products", products}, {"productGroup", terms.group.code}, {"attributes", attributes}});
}
