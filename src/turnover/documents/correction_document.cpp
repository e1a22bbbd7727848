#include "correction_document.h"

#include "dates.h"
#include "json_list.h"
#include "json_object_text.h"
#include "text.h"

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

TurnoverDocument turnoverDocument(const Correction &correction)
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
    const QByteArray bytes =
        withList({{"participantInn", correction.participantInn}}, "codes", 1,
                 [&](QByteArray &all, qsizetype) {
                     all += withList(std::move(change), "code", correction.codes.size(),
                                     [&](QByteArray &list, qsizetype index) {
                                         appendJson(list, correction.codes.at(index));
                                     });
                 });
    return {TurnoverDocument::CIS_INFORMATION_CHANGE, bytes};
}

DocumentSummary summary(const Correction &correction)
{
    QStringList changes;
    if (correction.customsCode)
        changes << "ТН ВЭД " + *correction.customsCode;
    if (correction.productionDate)
        changes << "дата производства " + dateText(*correction.productionDate);
    if (correction.expirationDate)
        changes << "срок годности " + dateText(*correction.expirationDate);
    if (!correction.vsd.isEmpty())
        changes << "ВСД " + correction.vsd;
    if (correction.emissionType)
        changes << (*correction.emissionType == 1 ? u"произведен в РФ"_qs : u"ввезен в РФ"_qs);
    for (const Correction::Permit &permit : correction.permits)
        changes << permit.kind + ' ' + numberText(permit.number) + " от " + permit.date;
    DocumentSummary summary{.type = TurnoverDocument::CIS_INFORMATION_CHANGE,
                            .codes = correction.codes,
                            .purpose = changes.join(", ")};
    if (!correction.permits.isEmpty())
        summary.details << (correction.replacesPermits ? u"вместо прежних документов"_qs
                                                       : u"в дополнение к прежним документам"_qs);
    return summary;
}
