#include "remark_document.h"

#include "code_statuses.h"
#include "code_table.h"
#include "json_list.h"
#include "json_object_text.h"
#include "operator_dictionaries.h"
#include "text.h"
#include "xml_document.h"

#include <QHash>

namespace
{
const QHash<QString, QString> &causeCodes()
{
    static const QHash<QString, QString> codes = {
        {"Испорчен или утерян", "KM_SPOILED"},
        {"Ошибки описания", "DESCRIPTION_ERRORS"},
        {"Возврат по кассовому чеку", "RETAIL_RETURN"},
        {"Возврат интернет-продажи", "REMOTE_SALE_RETURN"},
        {"Возврат накладной от ЮЛ (ИП)", "LEGAL_RETURN"},
        {"Продажа приобретенного не для продажи", "INTERNAL_RETURN"},
        {"Возврат из ЕАЭС", "EEC_EXPORT_RETURN"},
    };
    return codes;
}
} // namespace

QString RemarkCauseCode(const QString &cause)
{
    return causeCodes().value(cause);
}

TurnoverDocument turnoverDocument(const Remark &remark)
{
    const QString date = remark.date.toString(Qt::ISODate);
    Json permits;
    if (remark.permit) {
        permits.push_back(Json{{"certificate_type", CertificateTypeCode(remark.permit->kind)},
                               {"certificate_date", remark.permit->date.toString(Qt::ISODate)},
                               {"certificate_number", trimmedText(remark.permit->number)}});
    }
    const QByteArray permitData = toBytes(permits);
    const QByteArray bytes =
        withList({{"participant_inn", remark.participantInn},
                  {"remarking_date", date},
                  {"remarking_cause", remark.causeCode}},
                 "products", remark.products.size(), [&](QByteArray &list, qsizetype index) {
                     const Remark::Product &product = remark.products.at(index);
                     JsonObjectText json(list);
                     if (!product.previousCode.isEmpty())
                         json.add("last_uin", product.previousCode);
                     json.add("new_uin", product.code);
                     json.add("remarking_date", date);
                     if (remark.permit)
                         json.addJson("certificate_document_data", permitData);
                     json.add("tnved_10", product.customsCode);
                 });
    return {TurnoverDocument::LK_REMARK, bytes};
}

QByteArray uploadFile(const Remark &remark)
{
    const QString date = remark.date.toString(Qt::ISODate);
    XmlDocument xml(4);
    xml.open("remark", {{"version", "7"}});
    xml.add("trade_participant_inn", remark.participantInn);
    xml.add("remark_date", date);
    xml.add("remark_cause", remark.causeCode);
    xml.open("products_list");
    for (const Remark::Product &product : remark.products) {
        xml.open("product");
        if (!product.previousCode.isEmpty())
            xml.addCode("last_ki", product.previousCode);
        xml.addCode("new_ki", product.code);
        xml.add("tnved_code_10", product.customsCode);
        xml.add("remark_date", date);
        addPermit(xml, remark.permit);
        xml.close();
    }
    return xml.bytes();
}

QString remarkFault(const CodeTable &checked)
{
    struct Condition {
        Fact fact;
        bool (*isMet)(const QString &text);
        QString fault;
    };
    static const QList<Condition> conditions = {
        {&CodeFacts::emissionType,
         [](const QString &text) {
             return text == EmissionType("REMARK") || text == EmissionType("REAPPLY");
         },
         "Не у всех кодов в таблице тип эмиссии \"Перемаркировка\""},
        {&CodeFacts::status, [](const QString &text) { return text == CodeStatus::Applied; },
         "Не у всех кодов в таблице допустимый статус \"НАНЕСЕН\""},
        {&CodeFacts::customsCode,
         [](const QString &text) { return trimmedView(text).size() == 10; },
         "Не у всех кодов в таблице заполнен ТН ВЭД"},
    };
    for (const Condition &condition : conditions) {
        const int column = checked.column(condition.fact);
        for (int row = 0; row < checked.rows(); ++row) {
            if (!condition.isMet(checked.text(row, column)))
                return condition.fault + " (первая ошибка в строке " +
                       checked.text(row, CodeTable::Number) +
                       ")\r\nУдалите такие коды из таблицы и попробуйте снова";
        }
    }
    return {};
}

DocumentSummary summary(const Remark &remark)
{
    DocumentSummary summary{.type = TurnoverDocument::LK_REMARK, .date = remark.date};
    for (const Remark::Product &product : remark.products)
        summary.codes << product.code;
    summary.details << causeCodes().key(remark.causeCode);
    const auto previous = std::count_if(
        remark.products.begin(), remark.products.end(),
        [](const Remark::Product &product) { return !product.previousCode.isEmpty(); });
    if (previous > 0)
        summary.details << "прежних кодов: " + QString::number(previous);
    if (remark.permit)
        summary.details << permitText(remark.permit);
    return summary;
}
