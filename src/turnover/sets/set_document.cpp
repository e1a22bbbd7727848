/*
 * Turns filled sets into what leaves the program: a JSON document, an XML file for upload, and a
 * summary for the user. All three skip whatever isSet() refuses, so they agree on which sets are
 * sent. They expect the goods to hold identifiers by now, not GTINs.
 */
#include "set_document.h"

#include "json.h"
#include "xml_document.h"

TurnoverDocument turnoverDocument(const SetsAggregation &aggregation)
{
    Json units = Json::array();
    for (const GoodsSet &set : aggregation.sets) {
        if (set.isSet())
            units.push_back({{"aggregationType", "SETS_AGGREGATION"},
                             {"unitSerialNumber", set.code.identifier},
                             {"sntins", arrayOf(set.goods)}});
    }
    return {TurnoverDocument::SETS_AGGREGATION,
            toBytes({{"participantId", aggregation.inn}, {"aggregationUnits", std::move(units)}})};
}

QByteArray uploadFile(const SetsAggregation &aggregation)
{
    XmlDocument xml;
    xml.open("unit_pack", {{"action_id", "30"}, {"version", "1"}});
    xml.open("organisation");
    xml.open("id_info");
    xml.open("LP_info", {{"LP_TIN", aggregation.inn}});
    // These end LP_info, id_info and organisation, so that each pack_content below stands directly
    // in unit_pack.
    xml.close();
    xml.close();
    xml.close();
    for (const GoodsSet &set : aggregation.sets) {
        if (!set.isSet())
            continue;
        xml.open("pack_content");
        xml.addCode("pack_code", set.code.identifier);
        for (const QString &code : set.goods)
            xml.addCode("cis", code);
        xml.close();
    }
    return xml.bytes();
}

DocumentSummary summary(const SetsAggregation &aggregation)
{
    DocumentSummary summary{.type = TurnoverDocument::SETS_AGGREGATION};
    int sets = 0;
    for (const GoodsSet &set : aggregation.sets) {
        if (!set.isSet())
            continue;
        ++sets;
        // Only the goods are listed as codes; the sets are just counted. Two sets of 2 and 3 goods
        // give 5 codes and "наборов: 2".
        summary.codes << set.goods;
    }
    summary.details << "наборов: " + QString::number(sets);
    return summary;
}
