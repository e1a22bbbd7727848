#include "correction_document.h"

#include "json_list.h"
#include "json_object_text.h"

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
    change["code"] = Json(); // the list that is written last stands here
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
    return withList({{"participantInn", correction.participantInn}}, "codes", 1,
                    [&](QByteArray &bytes, qsizetype) {
                        bytes += withList(std::move(change), "code", correction.codes.size(),
                                          [&](QByteArray &list, qsizetype index) {
                                              appendJson(list, correction.codes.at(index));
                                          });
                    });
}
