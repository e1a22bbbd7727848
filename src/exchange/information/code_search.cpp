/*
 * Builds a search request for the participant's codes and turns the reply into rows for the code
 * table. askCodes() posts the filter together with the point to go on from, and foundCodes() reads
 * that reply into rows, a last-page flag and a new point. Nothing is remembered here between
 * pages: the caller carries the SearchPoint from one call to the next.
 */
#include "code_search.h"

#include "code_information.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"

namespace
{
constexpr qsizetype customsPackageLength = 25;

/// The service takes the INN as a number, which can't begin with 0.
Json innValue(const QString &inn)
{
    // "7701234567" goes out as a number, "0123456789" as text. Text that is no number would become
    // 0, so digits are expected here.
    return inn.startsWith('0') ? Json(inn) : Json(inn.toLongLong());
}

Json filterJson(const CodeFilter &filter, const QString &productGroup)
{
    Json json = Json::object();
    if (!filter.status.isEmpty())
        json["states"] = Json::array({{{"status", filter.status}}});
    if (!filter.emissionType.isEmpty())
        json["emissionTypes"] = Json::array({filter.emissionType});
    if (!filter.gtin.isEmpty())
        json["gtins"] = Json::array({filter.gtin});
    if (filter.onlyPackages)
        json["haveChildren"] = true;
    // Three cases: unset leaves the member out, true asks for codes inside a package, false for
    // those outside one.
    if (filter.isPacked)
        json["isAggregated"] = *filter.isPacked;
    if (filter.emitted)
        json["emissionDatePeriod"] = {{"from", ApiDayStart(filter.emitted->from)},
                                      {"to", ApiDayEnd(filter.emitted->to)}};
    if (!filter.producerInn.isEmpty())
        json["producerInns"] = Json::array({innValue(filter.producerInn)});
    json["productGroups"] = Json::array({productGroup});
    return json;
}

CodeFacts factsOf(const Json &code)
{
    const auto text = [&](const char *member) { return textOf(code, member); };
    CodeFacts facts;
    facts.identifier = text("cis").isEmpty() ? text("uitu") : text("cis");
    facts.status = StatusKM(text("status"));
    // The length of the parent's code decides its label: 25 characters make it an АТК, any other
    // length a КИТУ.
    if (const QString parent = text("parent"); !parent.isEmpty())
        facts.extendedStatus =
            (parent.size() == customsPackageLength ? u"УПАКОВАН! АТК="_qs : u"УПАКОВАН! КИТУ="_qs) +
            parent;
    facts.productName = text("productName");
    facts.ownerName = text("ownerName");
    facts.ownerInn = text("ownerInn");
    facts.emissionType = EmissionType(text("emissionType"));
    // "2024-05-01T10:20" has exactly 16 characters and is still too short; such a date leaves the
    // field empty.
    if (const QString date = text("emissionDate").trimmed(); date.size() > 16)
        facts.emissionDate = ApiTimeToText(date, " ");
    return facts;
}
} // namespace

// The product group is read from the exchange's state at each call and is not part of the
// SearchPoint, so the pages of one search belong together only while that group stays the same.
HttpReply askCodes(OperatorExchange &exchange, const CodeFilter &filter, const SearchPoint &from)
{
    HttpRequest request;
    request.method = "POST";
    request.effect = HttpRequest::Effect::None;
    request.keepAliveSeconds = 100;
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    request.body = toBytes({{"filter", filterJson(filter, exchange.state().group.GruppKod())},
                            {"pagination",
                             {{"perPage", 1000},
                              {"lastEmissionDate", from.emissionDate},
                              {"sgtin", from.sgtin},
                              {"direction", 1}}}});
    return exchange.askMonitoring("/api/v4/true-api/cises/search", request);
}

std::optional<FoundCodes> foundCodes(const HttpReply &reply)
{
    const Json answer = readAnswer(reply);
    const Json &result = memberOf(answer, "result");
    // An empty list is still an answer and gives a FoundCodes without rows; nullopt is kept for
    // replies that can't be read as one.
    if (reply.code != 200 || !result.is_array())
        return std::nullopt;
    const QString isLast = textOf(answer, "isLastPage");
    // When the service leaves the flag out, an empty page counts as the last, but a page with
    // codes does not.
    FoundCodes found{.isLastPage = isLast == "true" || (result.empty() && isLast != "false")};
    for (const Json &code : result)
        setFacts(found.rows.emplace_back(), codeLayout(TableContent::FoundCodes), factsOf(code));
    if (!result.empty())
        found.next = {textOf(result[0], "emissionDate"), textOf(result[0], "sgtin")};
    return found;
}
