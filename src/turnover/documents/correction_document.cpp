#include "correction_document.h"

#include "json.h"

namespace
{
int permitType(const QString &kind)
{
    if (kind == "Сертификат соответствия")
        return 1;
    return kind == "Декларация о соответствии" ? 2 : 4;
}
} // namespace

bool Correction::changesSomething() const
{
    return customsCode || productionDate || expirationDate || !vsd.isEmpty() || emissionType ||
           !permits.isEmpty();
}

QByteArray body(const Correction &correction)
{
    Json change;
    change["code"] = arrayOf(correction.codes);
    if (correction.customsCode)
        change["tnved"] = *correction.customsCode;
    if (correction.productionDate)
        change["productionDate"] = correction.productionDate->toString(Qt::ISODate);
    if (correction.expirationDate)
        change["expirationDate"] = correction.expirationDate->toString(Qt::ISODate);
    if (!correction.vsd.isEmpty())
        change["vsd"] = correction.vsd;
    if (correction.emissionType)
        change["emissionType"] = *correction.emissionType;
    if (!correction.permits.isEmpty()) {
        change["permitDocsOperation"] = int(correction.replacesPermits);
        for (const Correction::Permit &permit : correction.permits)
            change["permitDocs"].push_back(Json{{"permitDocNumber", permit.number},
                                                {"permitDocDate", permit.date},
                                                {"permitDocType", permitType(permit.kind)}});
    }
    Json document = {{"participantInn", correction.participantInn}};
    document["codes"].push_back(std::move(change));
    return toBytes(document);
}
