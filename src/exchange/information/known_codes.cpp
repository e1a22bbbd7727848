/*
 * Reads the service's answer into KnownCode records and finds which of the asked codes each record
 * speaks of. readKnownCodes() makes one record per element, in the order of the answer. AskedCodes
 * copies the asked list and indexes it once, in its constructor; find() and places() then look
 * records up without changing it.
 */
#include "known_codes.h"

#include "json_flag.h"
#include "text.h"

#include <algorithm>

namespace
{
/// As a number it has lost the zeros in front.
QString gtinIn(const Json &info)
{
    const Json &gtin = memberOf(info, "gtin");
    // The number 4600000000017 has 13 digits and becomes "04600000000017"; a GTIN sent as text is
    // kept as it came.
    return gtin.is_number() ? textOf(gtin).rightJustified(14, '0') : textOf(gtin);
}

/// Of 10 or 12 digits; as a number it has lost a zero in front.
QString innIn(const Json &info, const char *member)
{
    const Json &inn = memberOf(info, member);
    const QString text = textOf(inn);
    // Both valid lengths are even, so an odd one betrays the lost zero: 9 digits become 10, and 11
    // become 12.
    return inn.is_number() && text.size() % 2 == 1 ? '0' + text : text;
}

/// The elements of a list; none when the member is something else.
const Json &listIn(const Json &info, const char *member)
{
    // Static because a reference to it is returned and the callers' loops go on using it after the
    // call.
    static const Json none = Json::array();
    const Json &list = memberOf(info, member);
    return list.is_array() ? list : none;
}

KnownCode readKnownCode(const Json &element)
{
    // Declared outside the branch because member, and info after it, may point to it until the end
    // of the function. Text that can't be parsed leaves it a null Json.
    Json parsed; // some answers have the description as a text
    const Json *member = &memberOf(element, "cisInfo");
    if (member->is_string()) {
        parsed = parseJson(textOf(*member).toUtf8()).value_or(Json());
        member = &parsed;
    }
    const Json &info = *member;
    const auto text = [&info](const char *name) { return textOf(info, name); };

    // The error and its code stand beside cisInfo in the element; the other fields come from
    // inside it.
    KnownCode code{.error = textOf(element, "errorMessage"),
                   .errorCode = textOf(element, "errorCode"),
                   .identifier = text("cis"),
                   .requested = text("requestedCis"),
                   .status = text("status"),
                   .extendedStatus = text("statusEx"),
                   .withdrawReason = text("withdrawReason"),
                   .package = text("parent"),
                   .packageType = text("packageType"),
                   .isSoldByOther = isTrue(info, "markWithdraw"),
                   .gtin = gtinIn(info),
                   .productName = text("productName"),
                   .brand = text("brand"),
                   .productGroup = text("productGroup"),
                   .customsCode = text("tnVedEaes"),
                   .emissionType = text("emissionType"),
                   .turnoverType = text("turnoverType"),
                   .veterinaryDocument = text("prVetDocument"),
                   .ownerName = text("ownerName"),
                   .ownerInn = innIn(info, "ownerInn"),
                   .producerName = text("producerName"),
                   .producerInn = innIn(info, "producerInn"),
                   .agentName = text("agentName"),
                   .agentInn = innIn(info, "agentInn"),
                   .exporterName = text("exporterName"),
                   .emitted = text("emissionDate"),
                   .produced = text("producedDate"),
                   .applied = text("applicationDate"),
                   .introduced = text("introducedDate"),
                   .expires = text("expirationDate")};
    for (const Json &child : listIn(info, "child"))
        code.contents << textOf(child);
    for (const Json &permit : listIn(info, "certDoc"))
        code.permits << KnownCode::Permit{textOf(permit, "type"), textOf(permit, "number"),
                                          textOf(permit, "date"), textOf(permit, "wellNumber")};
    for (const Json &licence : listIn(info, "licences"))
        code.licences << KnownCode::Licence{textOf(licence, "licenceNumber"),
                                            textOf(licence, "licenceDate")};
    return code;
}
} // namespace

QList<KnownCode> readKnownCodes(const Json &answer)
{
    QList<KnownCode> codes;
    // A refusal is often an object rather than a list, and gives no records.
    if (answer.is_array())
        std::transform(answer.begin(), answer.end(), std::back_inserter(codes), readKnownCode);
    return codes;
}

AskedCodes::AskedCodes(const QStringList &identifiers)
    : m_identifiers(identifiers)
{
    // Places are added in rising order, so the first of each list is the lowest. For "A", "B", "A"
    // the index holds A at 0 and 2, and B at 1.
    for (int i = 0; i < int(identifiers.size()); ++i)
        m_places[identifiers.at(i)] << i;
}

// Exact matches go first, by the requested code and then by the identifier, each a single hash
// lookup. The scan for a shortened code comes last, since it walks the whole list and could settle
// on a longer code that merely contains the right one.
std::optional<int> AskedCodes::find(const KnownCode &code) const
{
    const QStringList names = {code.requested, code.identifier};
    for (const QString &name : names) {
        const auto found = m_places.constFind(name);
        // The asked list may hold blanks, so an empty name would otherwise be found at a blank's
        // place.
        if (!name.isEmpty() && found != m_places.constEnd())
            return found->first();
    }
    const QString &part = code.identifier.isEmpty() ? code.requested : code.identifier;
    // An answer naming "0104600" is matched to the first asked code that contains it, such as
    // "0104600XYZ".
    for (int i = 0; i < int(m_identifiers.size()); ++i) {
        if (containsText(m_identifiers.at(i), part))
            return i;
    }
    return {};
}

QList<int> AskedCodes::places(const KnownCode &code) const
{
    const std::optional<int> first = find(code);
    // Looks up by the asked code that was found, not by the answer's, which may be shortened and
    // so missing from the index. This also brings in the repeats of that code.
    return first ? m_places.value(m_identifiers.at(*first)) : QList<int>();
}
