/*
 * Composes the JSON of two documents that answer an existing one: the acceptance of a delivery and
 * the cancellation of a withdrawal. Both come back as a type with its bytes, ready to be signed
 * and sent; nothing is sent here. Optional names and amounts are left out when there is nothing
 * usable to write.
 */
#include "document_replies.h"

#include "dates.h"
#include "json.h"

namespace
{
/// What is no number would break the document, or add members to it.
void addAmount(Json &product, const char *member, const QString &amount)
{
    // "12500" is written as the number 12500, without quotes. An empty text or "12,5" is no JSON
    // number, so the product goes without that member.
    const std::optional<Json> number = parseJson(amount.toUtf8());
    if (number && number->is_number())
        product[member] = *number;
}

// A name of blanks counts as missing; any other is written untrimmed.
void addName(Json &document, const char *member, const QString &name)
{
    if (!name.trimmed().isEmpty())
        document[member] = name;
}
} // namespace

TurnoverDocument acceptance(const Delivery &delivery)
{
    Json document = {{"release_order_number", delivery.documentId},
                     {"trade_sender_inn", delivery.senderInn}};
    addName(document, "trade_sender_name", delivery.senderName);
    document["trade_recipient_inn"] = delivery.recipientInn;
    addName(document, "trade_recipient_name", delivery.recipientName);
    document["exporter_taxpayer_id"] = delivery.exporterId;
    addName(document, "exporter_name", delivery.exporterName);
    document["document_number"] = delivery.documentNumber;
    document["document_date"] = delivery.documentDate;
    document["transfer_date"] = delivery.transferDate;
    // Local time, though marked as UTC: that is what the service has always got.
    document["acceptance_date"] = now().toString("yyyy-MM-dd'T'hh:mm:ss.zzz'Z'");
    document["request_type"] = "ACCEPTANCE";
    document["release_method"] = "CROSSBORDER";
    document["products"] = Json::array();
    for (const Delivery::Product &delivered : delivery.products) {
        // "accepted" is the text "true" and not a JSON boolean. Each product gets it, so no part
        // of a delivery can be declined here.
        Json product = {{"uit_code", delivered.code},
                        {"accepted", "true"},
                        {"tnved_code", delivered.customsCode}};
        addAmount(product, "product_cost", delivered.cost);
        addAmount(product, "product_tax", delivered.tax);
        document["products"].push_back(std::move(product));
    }
    return {TurnoverDocument::LP_ACCEPT_GOODS, toBytes(document)};
}

TurnoverDocument withdrawalCancellation(const QString &inn, const QString &documentId)
{
    return {TurnoverDocument::LK_RECEIPT_CANCEL,
            toBytes({{"inn", inn}, {"lk_receipt_id", documentId}})};
}
