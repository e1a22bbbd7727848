/*
 * Judges the JSON body of a new order before the station stores or charges anything. orderFault
 * works from the outside in: first the number of products, then each product through productFault,
 * then the group and the attributes. The first fault found ends the check, so the text names one
 * fault even when the body has several.
 */
#include "station_order_check.h"

#include <QStringList>

namespace
{
constexpr int mostProducts = 10;
// Limit for one product. It also keeps the quantity within an int, which
// StationService::createOrder relies on when it reads the number.
constexpr int mostCodes = 150'000;

bool isOneOf(const QString &text, const QStringList &allowed)
{
    return allowed.contains(text);
}

/// What is wrong with a product entry of an order; empty when nothing.
QString productFault(const Json &product)
{
    const Json &gtin = memberOf(product, "gtin");
    const Json &quantity = memberOf(product, "quantity");
    if (!gtin.is_string() || textOf(gtin).size() != 14)
        return "Поле gtin должно быть строкой из 14 цифр";
    // The type is tested first because get<qint64>() throws on a text or null. 1 and 150000 pass,
    // 0 and 150001 are refused.
    if (!quantity.is_number_integer() || quantity.get<qint64>() < 1 ||
        quantity.get<qint64>() > mostCodes)
        return "Поле quantity должно быть числом от 1 до 150000";
    if (!isOneOf(textOf(product, "serialNumberType"), {"OPERATOR", "SELF_MADE"}))
        return "Поле serialNumberType заполнено неверно";
    if (!memberOf(product, "templateId").is_number() &&
        !memberOf(product, "templateId").is_string())
        return "Поле templateId не заполнено";
    if (!isOneOf(textOf(product, "cisType"), {"UNIT", "GROUP", "SET", "BUNDLE"}))
        return "Поле cisType заполнено неверно";
    return {};
}

} // namespace

QString orderFault(const Json &order)
{
    const Json &products = memberOf(order, "products");
    if (!products.is_array() || products.empty() || products.size() > mostProducts)
        return "В заказе должно быть от 1 до 10 позиций";
    QStringList gtins;
    for (const Json &product : products) {
        const QString fault = productFault(product);
        if (!fault.isEmpty())
            return fault;
        // Later requests name a sub-order by order and GTIN and get the first match, so a second
        // entry with the same GTIN could not be reached.
        if (gtins.contains(textOf(product, "gtin")))
            return "GTIN " + textOf(product, "gtin") + " указан в заказе дважды";
        gtins << textOf(product, "gtin");
    }
    if (textOf(order, "productGroup").isEmpty())
        return "Поле productGroup не заполнено";
    const Json &attributes = memberOf(order, "attributes");
    if (!isOneOf(textOf(attributes, "releaseMethodType"),
                 {"PRODUCTION", "IMPORT", "REMARK", "COMMISSION", "REMAINS", "CROSSBORDER"}))
        return "Поле releaseMethodType заполнено неверно";
    if (textOf(attributes, "createMethodType") != "SELF_MADE")
        return "Поле createMethodType заполнено неверно";
    return {};
}
