/*
 * Turns a Withdrawal into the JSON document to be sent, the XML file for uploading and the summary
 * shown to the user. Each of the three finds the WithdrawalReason by the withdrawal's reason name
 * and lets its flags choose the values, so a value that is filled in but not called for by the
 * reason is left out. Nothing is validated here: the caller checks the values first. A name that
 * is not in the list gives an empty reason, and so an empty action code.
 */
#include "withdrawal_document.h"

#include "countries.h"
#include "dates.h"
#include "json_list.h"
#include "money.h"
#include "withdrawal_reasons.h"
#include "xml_document.h"

#include <algorithm>
#include <limits>

namespace
{
using Buyer = WithdrawalReason::Buyer;

// An optional buyer is told only when an INN was entered; a required one is told even if it is
// empty, so the caller has to refuse an empty INN beforehand.
bool tellsBuyer(const WithdrawalReason &reason, const Withdrawal &withdrawal)
{
    return reason.buyer == Buyer::Required ||
           (reason.buyer == Buyer::Optional && !withdrawal.buyerInn.isEmpty());
}
} // namespace

TurnoverDocument turnoverDocument(const Withdrawal &withdrawal)
{
    const WithdrawalReason &reason = withdrawalReason(withdrawal.reason);
    Json json = {{"inn", withdrawal.inn},
                 {"action", reason.code},
                 {"action_date", withdrawal.date.toString(Qt::ISODate)}};
    if (reason.exportCountry) {
        json["destination_country_code"] = withdrawal.countryCode;
        json["importer_id"] = withdrawal.importerId;
    }
    if (tellsBuyer(reason, withdrawal))
        json["buyer_inn"] = withdrawal.buyerInn;
    // The contract's id and the free description come from the same field, explanation. No reason
    // sets both flags, so one text never goes out under both keys.
    if (reason.stateContract)
        json["state_contract_id"] = withdrawal.explanation;
    if (reason.description)
        json["withdrawal_type_other"] = withdrawal.explanation;
    if (reason.hasDocument()) {
        const PrimaryDocument &document = withdrawal.document;
        json["document_date"] = document.date.toString(Qt::ISODate);
        json["document_number"] = document.number;
        json["document_type"] = document.typeCode();
        if (document.isOther())
            json["primary_document_custom_name"] = document.name;
    }

    return {TurnoverDocument::LK_RECEIPT,
            toBytes(std::move(json), "products", withdrawal.products.size(), [&](qsizetype index) {
                const Withdrawal::Product &product = withdrawal.products.at(index);
                Json entry;
                entry["cis"] = product.code;
                // The price goes out as a string of whole kopecks: 4500,50 is held as 450050 and
                // sent as "450050".
                if (reason.priceSent)
                    entry["product_cost"] = QString::number(product.price);
                return entry;
            })};
}

QByteArray uploadFile(const Withdrawal &withdrawal)
{
    const WithdrawalReason &reason = withdrawalReason(withdrawal.reason);
    XmlDocument xml(0);
    xml.open("withdrawal", {{"version", "8"}});
    xml.add("trade_participant_inn", withdrawal.inn);
    xml.add("withdrawal_type", reason.code);
    xml.add("withdrawal_date", withdrawal.date.toString(Qt::ISODate));
    if (reason.detailsInFile && tellsBuyer(reason, withdrawal))
        xml.add("buyer_inn", withdrawal.buyerInn);
    if (reason.stateContract)
        xml.add("state_contract_id", withdrawal.explanation);
    if (reason.description)
        xml.add("withdrawal_type_other", withdrawal.explanation);

    xml.open("products_list");
    for (const Withdrawal::Product &product : withdrawal.products) {
        xml.open("product");
        xml.addCode("cis", product.code);
        if (reason.priceInFile)
            xml.add("cost", QString::number(product.price));
        // The file repeats the primary document inside each product, whereas the JSON document
        // tells it once for all of them.
        if (reason.detailsInFile && reason.hasDocument())
            addPrimaryDocument(xml, withdrawal.document,
                               withdrawal.document.date.toString(Qt::ISODate));
        xml.close();
    }
    return xml.bytes();
}

TurnoverDocument gtinWithdrawalCancellation(const QString &inn, const QString &documentId)
{
    return {TurnoverDocument::LK_GTIN_RECEIPT_CANCEL,
            toBytes({{"inn", inn}, {"lk_gtin_receipt_id", documentId}, {"version", 1}})};
}

DocumentSummary summary(const Withdrawal &withdrawal)
{
    DocumentSummary summary{
        .type = TurnoverDocument::LK_RECEIPT, .title = withdrawal.reason, .date = withdrawal.date};
    const WithdrawalReason &reason = withdrawalReason(withdrawal.reason);
    // Starting from the largest value lets the first price replace it. With no products it would
    // stay there, which is why the price line below also asks for a non-empty list. Prices 10000
    // and 25000 give a range, two of 10000 a single price.
    qint64 lowest = std::numeric_limits<qint64>::max();
    qint64 highest = 0;
    for (const Withdrawal::Product &product : withdrawal.products) {
        summary.codes << product.code;
        lowest = std::min(lowest, product.price);
        highest = std::max(highest, product.price);
    }
    if (reason.priceSent && !withdrawal.products.isEmpty())
        summary.details << (lowest == highest
                                ? "цена " + moneyText(lowest)
                                : "цены от " + moneyText(lowest) + " до " + moneyText(highest));
    const PrimaryDocument &paper = withdrawal.document;
    // A document without a number is left out of the summary, though the JSON document still
    // carries its fields.
    if (reason.hasDocument() && !paper.number.isEmpty())
        summary.details << paper.title() + " от " + dateText(paper.date);
    if (tellsBuyer(reason, withdrawal)) {
        summary.partnerInn = withdrawal.buyerInn;
        summary.details << "покупатель ИНН " + withdrawal.buyerInn;
    }
    if (reason.exportCountry)
        summary.details << countryOfDigits(withdrawal.countryCode)
                        << "покупатель " + withdrawal.importerId;
    return summary;
}
