#include "package_documents.h"

#include "json_list.h"
#include "marking_code.h"
#include "xml_document.h"

namespace
{

QString operationCode(Reaggregation::Operation operation)
{
    return operation == Reaggregation::Operation::Adding ? QString("ADDING") : "REMOVING";
}
} // namespace

QString documentType(const Aggregation &aggregation)
{
    return aggregation.isOfSets ? QString("SETS_AGGREGATION") : "AGGREGATION_DOCUMENT";
}

QByteArray body(const Aggregation &aggregation)
{
    return toBytes({{"participantId", aggregation.participantInn}}, "aggregationUnits",
                   aggregation.packages.size(), [&](qsizetype index) {
                       const Package &package = aggregation.packages.at(index);
                       return Json{{"unitSerialNumber", package.code},
                                   {"aggregationType",
                                    aggregation.isOfSets ? "SETS_AGGREGATION" : "AGGREGATION"},
                                   {"sntins", arrayOf(package.contents)}};
                   });
}

QByteArray uploadFile(const Aggregation &aggregation)
{
    XmlDocument xml(3);
    xml.open("unit_pack");
    xml.open("Document");
    xml.open("organisation");
    xml.open("id_info");
    xml.open("LP_info", {{"LP_TIN", aggregation.participantInn}});
    xml.close();
    xml.close();
    xml.close();
    for (const Package &package : aggregation.packages) {
        xml.open("pack_content");
        xml.addCode("pack_code", package.code);
        for (const QString &code : package.contents)
            xml.addCode("cis", code);
        xml.close();
    }
    return xml.bytes();
}

QByteArray body(const Reaggregation &change)
{
    return toBytes({{"participant_inn", change.participantInn},
                    {"reaggregation_type", operationCode(change.operation)},
                    {"uit_uitu_list", nullptr},
                    {"uitu", change.package}},
                   "uit_uitu_list", change.codes.size(), [&](qsizetype index) {
                       const QString &code = change.codes.at(index);
                       Json entry;
                       entry[code.size() == SsccLength ? "kitu" : "uit_uitu"] = code;
                       return entry;
                   });
}

QByteArray uploadFile(const Reaggregation &change)
{
    XmlDocument xml(2);
    xml.open("reaggregation", {{"action_id", "32"}, {"version", "2"}});
    xml.add("trade_participant_inn", change.participantInn);
    xml.add("reaggregation_type", operationCode(change.operation));
    xml.add("reaggregating_kitu", change.package);
    xml.open("product_list");
    xml.addCodes("packing_product", "kit", change.codes);
    return xml.bytes();
}

QByteArray body(const Disaggregation &disaggregation)
{
    return toBytes({{"participant_inn", disaggregation.participantInn}}, "products_list",
                   disaggregation.packages.size(), [&](qsizetype index) {
                       Json entry;
                       entry["uitu"] = disaggregation.packages.at(index);
                       return entry;
                   });
}

QByteArray uploadFile(const Disaggregation &disaggregation)
{
    XmlDocument xml(2);
    xml.open("disaggregation", {{"action_id", "31"}, {"version", "2"}});
    xml.add("trade_participant_inn", disaggregation.participantInn);
    xml.open("packings_list");
    xml.addCodes("packing", "kitu", disaggregation.packages);
    return xml.bytes();
}
