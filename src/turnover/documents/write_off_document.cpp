#include "write_off_document.h"

#include "json_list.h"
#include "marking_code.h"
#include "text.h"

namespace
{

QString CancellationReasonCode(const QString &reason)
{
    if (reason == "Испорчен")
        return "KM_SPOILED";
    if (reason == "Утерян")
        return "KM_LOST";
    return "KM_DESTROYED";
}

QByteArray cancellation(const WriteOff &writeOff)
{
    const QString reason = CancellationReasonCode(writeOff.reason);
    return toBytes({{"cancellation_doc_date", writeOff.document.date.toString(Qt::ISODate)},
                    {"cancellation_doc_number", writeOff.document.number},
                    {"cancellation_reason", reason},
                    {"trade_participant_inn", writeOff.inn}},
                   "km_list", writeOff.codes.size(), [&](qsizetype index) {
                       const QString &code = writeOff.codes.at(index);
                       Json entry;
                       entry["cancellation_reason"] = reason;
                       entry[isPackageCode(code) ? "uitu" : "uit"] = code;
                       return entry;
                   });
}

QByteArray earlyLeaving(const WriteOff &writeOff)
{
    const PrimaryDocument &document = writeOff.document;
    Json json = {{"participantId", writeOff.inn},
                 {"dropoutReason", "BEFORE_MARKING"},
                 {"sntins", arrayOf(writeOff.codes)},
                 {"sourceDocType", document.typeCode()}};
    if (document.isOther())
        json["sourceDocName"] = document.name;
    json["sourceDocDate"] = document.date.toString(Qt::ISODate);
    json["sourceDocNum"] = document.number;
    return toBytes(json);
}

TurnoverDocument::Type documentType(WriteOff::Kind kind)
{
    switch (kind) {
    case WriteOff::Kind::Codes:
        return TurnoverDocument::LK_KM_CANCELLATION;
    case WriteOff::Kind::AppliedCodes:
        return TurnoverDocument::LK_APPLIED_KM_CANCELLATION;
    case WriteOff::Kind::BeforeMarking:
        break;
    }
    return TurnoverDocument::WRITE_OFF;
}
} // namespace

TurnoverDocument turnoverDocument(const WriteOff &writeOff)
{
    return {documentType(writeOff.kind), writeOff.kind == WriteOff::Kind::BeforeMarking
                                             ? earlyLeaving(writeOff)
                                             : cancellation(writeOff)};
}

DocumentSummary summary(const WriteOff &writeOff)
{
    DocumentSummary summary{.type = documentType(writeOff.kind),
                            .codes = writeOff.codes,
                            .date = writeOff.document.date};
    if (writeOff.kind == WriteOff::Kind::BeforeMarking)
        summary.details << u"до начала маркировки"_qs << writeOff.document.title();
    else
        summary.details << writeOff.reason << "документ " + numberText(writeOff.document.number);
    return summary;
}
