#include "atk_document.h"

#include "json.h"
#include "xml_document.h"

QString documentType(const AtkChange &change)
{
    switch (change.kind) {
    case AtkChange::Kind::Forming:
        return "ATK_AGGREGATION";
    case AtkChange::Kind::Dissolution:
        return "ATK_DISAGGREGATION";
    default:
        return "ATK_TRANSFORMATION";
    }
}

QByteArray body(const AtkChange &change)
{
    using Kind = AtkChange::Kind;
    Json json = {{"trade_participant_inn", change.inn}};
    if (change.kind == Kind::Dissolution) {
        json["products_list"].push_back({{"atk", change.atk}});
        return toBytes(json);
    }
    if (change.kind != Kind::Forming) {
        json["atk"] = change.atk;
        json["transformation_type"] = change.kind == Kind::Adding ? "ADDING" : "REMOVING";
    }
    Json products = Json::array();
    for (const QString &code : change.codes)
        products.push_back({{"ki", code}});
    json["products_list"] = std::move(products);
    return toBytes(json);
}

QByteArray uploadFile(const AtkChange &forming)
{
    XmlDocument xml(4);
    xml.open("atk_aggregation", {{"version", "1"}});
    xml.add("trade_participant_inn", forming.inn);
    xml.open("product_list");
    xml.addCodes("packing_product", "ki", forming.codes);
    return xml.bytes();
}
