#include "package_documents.h"

#include "json_list.h"
#include "marking_code.h"
#include "short_list.h"
#include "xml_document.h"

namespace
{

QString operationCode(Reaggregation::Operation operation)
{
    return operation == Reaggregation::Operation::Adding ? QString("ADDING") : "REMOVING";
}

TurnoverDocument::Type documentType(const Aggregation &aggregation)
{
    return aggregation.isOfSets ? TurnoverDocument::SETS_AGGREGATION
                                : TurnoverDocument::AGGREGATION_DOCUMENT;
}
} // namespace

TurnoverDocument turnoverDocument(const Aggregation &aggregation)
{
    return {documentType(aggregation),
            toBytes({{"participantId", aggregation.participantInn}}, "aggregationUnits",
                    aggregation.packages.size(), [&](qsizetype index) {
                        const Package &package = aggregation.packages.at(index);
                        return Json{{"unitSerialNumber", package.code},
                                    {"aggregationType",
                                     aggregation.isOfSets ? "SETS_AGGREGATION" : "AGGREGATION"},
                                    {"sntins", arrayOf(package.contents)}};
                    })};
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

TurnoverDocument turnoverDocument(const Reaggregation &change)
{
    return {TurnoverDocument::REAGGREGATION_DOCUMENT,
            toBytes({{"participant_inn", change.participantInn},
                     {"reaggregation_type", operationCode(change.operation)},
                     {"uit_uitu_list", nullptr},
                     {"uitu", change.package}},
                    "uit_uitu_list", change.codes.size(), [&](qsizetype index) {
                        const QString &code = change.codes.at(index);
                        Json entry;
                        entry[isPackageCode(code) ? "kitu" : "uit_uitu"] = code;
                        return entry;
                    })};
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

TurnoverDocument turnoverDocument(const Disaggregation &disaggregation)
{
    return {TurnoverDocument::DISAGGREGATION_DOCUMENT,
            toBytes({{"participant_inn", disaggregation.participantInn}}, "products_list",
                    disaggregation.packages.size(), [&](qsizetype index) {
                        Json entry;
                        entry["uitu"] = disaggregation.packages.at(index);
                        return entry;
                    })};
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

DocumentSummary summary(const Aggregation &aggregation)
{
    DocumentSummary summary{.type = documentType(aggregation)};
    for (const Package &package : aggregation.packages)
        summary.codes << package.contents;
    summary.details << (aggregation.packages.size() == 1
                            ? "упаковка " + aggregation.packages.first().code
                            : "упаковок: " + QString::number(aggregation.packages.size()));
    return summary;
}

DocumentSummary summary(const Reaggregation &change)
{
    const bool isAdding = change.operation == Reaggregation::Operation::Adding;
    return {.type = TurnoverDocument::REAGGREGATION_DOCUMENT,
            .codes = change.codes,
            .purpose = (isAdding ? u"добавление в "_qs : u"изъятие из "_qs) + change.package};
}

DocumentSummary summary(const Disaggregation &disaggregation)
{
    return {.type = TurnoverDocument::DISAGGREGATION_DOCUMENT,
            .codes = disaggregation.packages,
            .details = {shortList(disaggregation.packages, ", ", 5)}};
}
