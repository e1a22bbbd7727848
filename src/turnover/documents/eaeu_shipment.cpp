#include "eaeu_shipment.h"

#include "countries.h"
#include "json_list.h"
#include "text.h"

namespace
{
QString countryOf(const EaeuShipment &shipment)
{
    return shipment.country == EaeuShipment::Country::Belarus ? u"112"_qs : u"398"_qs;
}
} // namespace

TurnoverDocument turnoverDocument(const EaeuShipment &shipment)
{
    const bool toBelarus = shipment.country == EaeuShipment::Country::Belarus;
    Json json = {{"sender_inn", shipment.senderInn},
                 {"receiver_inn", shipment.receiverId},
                 {"receiver_country_code", countryOf(shipment)}};
    if (toBelarus)
        json["receiver_gln"] = shipment.receiverGln;
    json["document_num"] = shipment.number;
    json["document_date"] = shipment.date.toString(Qt::ISODate);
    json["transfer_date"] = shipment.transferDate.toString(Qt::ISODate);
    return {TurnoverDocument::EAS_CROSSBORDER_EXPORT,
            toBytes(std::move(json), "products", shipment.codes.size(), [&](qsizetype index) {
                Json product;
                product["cis"] = shipment.codes.at(index);
                return product;
            })};
}

DocumentSummary summary(const EaeuShipment &shipment)
{
    return {.type = TurnoverDocument::EAS_CROSSBORDER_EXPORT,
            .codes = shipment.codes,
            .date = shipment.date,
            .details = {"документ " + numberText(shipment.number),
                        countryOfDigits(countryOf(shipment)),
                        shipment.receiverId.isEmpty() ? u"без ИНН получателя"_qs
                                                      : "получатель " + shipment.receiverId}};
}
