/*
 * Turns an AtkChange into what leaves the program: the JSON body to send, the XML file for the
 * upload page and the summary of the document. The kind decides which fields are filled. The body
 * and the summary take their document type from the same mapping, so the two agree.
 */
#include "atk_document.h"

#include "json.h"
#include "xml_document.h"

namespace
{
// Adding and removing share one type; only transformation_type in the body tells them apart.
TurnoverDocument::Type documentType(AtkChange::Kind kind)
{
    switch (kind) {
    case AtkChange::Kind::Forming:
        return TurnoverDocument::ATK_AGGREGATION;
    case AtkChange::Kind::Dissolution:
        return TurnoverDocument::ATK_DISAGGREGATION;
    default:
        return TurnoverDocument::ATK_TRANSFORMATION;
    }
}
} // namespace

TurnoverDocument turnoverDocument(const AtkChange &change)
{
    using Kind = AtkChange::Kind;
    Json json = {{"trade_participant_inn", change.inn}};
    // The ATK itself is the single product here, and change.codes is ignored even when it is
    // filled.
    if (change.kind == Kind::Dissolution) {
        json["products_list"].push_back({{"atk", change.atk}});
        return {documentType(change.kind), toBytes(json)};
    }
    if (change.kind != Kind::Forming) {
        json["atk"] = change.atk;
        json["transformation_type"] = change.kind == Kind::Adding ? "ADDING" : "REMOVING";
    }
    // An explicit array keeps products_list a list even without codes.
    Json products = Json::array();
    for (const QString &code : change.codes)
        products.push_back({{"ki", code}});
    json["products_list"] = std::move(products);
    return {documentType(change.kind), toBytes(json)};
}

// The kind isn't looked at, so the caller must pass a change that forms an ATK.
QByteArray uploadFile(const AtkChange &forming)
{
    XmlDocument xml(4);
    xml.open("atk_aggregation", {{"version", "1"}});
    xml.add("trade_participant_inn", forming.inn);
    xml.open("product_list");
    xml.addCodes("packing_product", "ki", forming.codes);
    return xml.bytes();
}

DocumentSummary summary(const AtkChange &change)
{
    using Kind = AtkChange::Kind;
    switch (change.kind) {
    case Kind::Forming:
        return {.type = documentType(change.kind), .codes = change.codes};
    case Kind::Dissolution:
        return {.type = documentType(change.kind), .codes = {change.atk}, .purpose = change.atk};
    default:
        return {.type = documentType(change.kind),
                .codes = change.codes,
                .purpose = (change.kind == Kind::Adding ? u"добавление в "_qs : u"изъятие из "_qs) +
                           change.atk};
    }
}
