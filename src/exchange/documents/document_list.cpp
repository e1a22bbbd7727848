/*
 * Asks the monitoring API for the participant's documents or cash receipts of a period and turns
 * the answers into rows for the journal's grid. A ListedKind picks the path: its sort decides
 * between askDocuments(), which gets one capped list, and askReceipts(), which is called again
 * with the page token of the previous answer. The same sort must then go to documentTitles() and
 * documentRows(), because the two sorts have different columns. Nothing is kept between calls; the
 * chosen product group comes from the exchange's state.
 */
#include "document_list.h"

#include "code_information.h"
#include "dates.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"

namespace
{
constexpr std::size_t mostListed = 1000; // documents of an answer, and receipts of a page

// Documents and receipts share this wording, so a missing time reads the same in both lists
// instead of leaving a blank cell.
QString listedTime(const QString &serviceTime)
{
    return serviceTime.isEmpty() ? u"Не известно"_qs : ApiTimeToText(serviceTime, "  ");
}

// The cells stand in the order of documentTitles() for documents, seven in both. The first is left
// empty for the "№" column, which puts the document's number at index 1, where ListedId expects
// the id.
GridModel::Row documentRow(const Json &document)
{
    const auto text = [&](const char *member) { return textOf(document, member); };
    return {{},
            text("number"),
            listedTime(text("docDate")),
            TypeDocument(text("type")),
            StatusDocument(text("status")),
            text("senderName"),
            text("receiverName")};
}

// Eight cells in the order of the receipt titles, with "did" as the id at ListedId. The fields
// come from the nested "details", except the status, which stands on the receipt itself.
GridModel::Row receiptRow(const Json &receipt)
{
    const Json &details = memberOf(receipt, "details");
    const auto text = [&](const char *member) { return textOf(details, member); };
    QStringList groups;
    // A receipt may name several product groups; two of them, "a" and "b", share one cell as
    // "a,b".
    for (const Json &group : memberOf(details, "productGroups"))
        groups << textOf(group);
    return {{},
            text("did"),
            listedTime(text("documentDateTime")),
            TypeDocument(text("receiptType")),
            text("documentNumber"),
            text("fiscalDriveNumber"),
            StatusDocument(textOf(receipt, "status")),
            groups.join(',')};
}
} // namespace

const QList<ListedKind> &listedKinds()
{
    // Built on the first call and kept until the program ends, so references to its entries stay
    // valid. No entry sets a product group, hence each of them asks for the group that is chosen
    // at the moment of the request.
    static const QList<ListedKind> kinds = {
        {"Все документы"},
        {"Все кассовые чеки", "", DocumentSort::Receipt},
        {"Описание остатков", "OST_DESCRIPTION"},
        {"Ввод в оборот. Производство РФ", "LP_INTRODUCE_GOODS"},
        {"Ввод в оборот. Импорт", "LP_GOODS_IMPORT"},
        {"Ввод в оборот. Контрактное производство", "LK_CONTRACT_COMMISSIONING"},
        {"Ввод в оборот. Полученных от физических лиц", "LK_INDI_COMMISSIONING"},
        {"Ввод в оборот. Маркировка остатков", "LP_INTRODUCE_OST"},
        {"Ввод в оборот. Трансграничная торговля", "CROSSBORDER"},
        {"Ввод в оборот. На территории стран ЕАЭС", "LP_INTRODUCE_GOODS_CROSSBORDER_CSD"},
        {"Ввод в оборот. Импорт с ФТС", "LP_FTS_INTRODUCE"},
        {"Агрегация", "AGGREGATION_DOCUMENT"},
        {"Раcформирование агрегата", "DISAGGREGATION_DOCUMENT"},
        {"Трансформация агрегата", "REAGGREGATION_DOCUMENT"},
        {"Отгрузка", "LP_SHIP_GOODS"},
        {"Отгрузка с выводом из оборота", "LP_SHIP_RECEIPT"},
        {"Отгрузка при трансграничной торговле", "LP_SHIP_GOODS_CROSSBORDER"},
        {"Отмена отгрузки", "LP_CANCEL_SHIPMENT"},
        {"Отмена отгрузки трансграничная", "LP_CANCEL_SHIPMENT_CROSSBORDER"},
        {"Приемка", "LP_ACCEPT_GOODS"},
        {"Перемаркировка", "LK_REMARK"},
        {"Списание не нанесенных КМ", "LK_KM_CANCELLATION"},
        {"Списание нанесенных КМ", "LK_APPLIED_KM_CANCELLATION"},
        {"Возврат в оборот", "LP_RETURN"},
        {"Вывод из оборота", "LK_RECEIPT"},
        {"Формирование АТК", "ATK_AGGREGATION"},
        {"Трансформация АТК", "ATK_TRANSFORMATION"},
        {"Расформирование АТК", "ATK_DISAGGREGATION"},
        {"Кассовый чек прихода", "RECEIPT", DocumentSort::Receipt},
        {"Кассовый чек возврата", "RECEIPT_RETURN", DocumentSort::Receipt},
        {"Формирование наборов", "SETS_AGGREGATION"},
        {"Отгрузка в ЕАЭС с признанием КИ (экспорт)", "EAS_CROSSBORDER_EXPORT"},
        {"Корректировка сведений о кодах", "CIS_INFORMATION_CHANGE"},
        {"Списание (общий документ)", "WRITE_OFF"},
        {"Отмена вывода из оборота", "LK_RECEIPT_CANCEL"},
        {"Отмена вывода из оборота ОСУ", "LK_GTIN_RECEIPT_CANCEL"},
    };
    return kinds;
}

// Sorting by date in descending order is what makes the limit cut off the oldest documents and
// keep the newest. A kind's own product group wins over the chosen one.
HttpReply askDocuments(OperatorExchange &exchange, const ListedKind &kind, const Period &period)
{
    QString path = "/api/v4/true-api/doc/list?limit=" + QString::number(mostListed) +
                   "&dateFrom=" + ApiDayStart(period.from) + "&dateTo=" + ApiDayEnd(period.to) +
                   "&order=DESC&orderColumn=docDate&pageDir=NEXT&pg=" +
                   urlPart(kind.productGroup.isEmpty() ? exchange.state().group.GruppKod()
                                                       : kind.productGroup);
    // A document uploaded as a file has a type of its own, so one kind asks for three: "LP_RETURN"
    // becomes LP_RETURN, LP_RETURN_XML and LP_RETURN_CSV. Without a type there is no such filter
    // and documents of all types come.
    if (!kind.type.isEmpty()) {
        for (const QString &upload : {u""_qs, u"_XML"_qs, u"_CSV"_qs})
            path += "&documentType=" + urlPart(kind.type + upload);
    }
    HttpRequest request;
    request.keepAliveSeconds = 300;
    return exchange.askMonitoring(path, request);
}

bool leavesOutDocuments(const Json &answer)
{
    // The limit here must be the one that askDocuments() sends. With 999 results the list is
    // complete whatever "nextPage" says; with 1000 it counts as cut unless the service states
    // "false".
    return memberOf(answer, "results").size() >= mostListed &&
           textOf(answer, "nextPage") != "false";
}

// The end of the period is the earlier of the day's end and the present moment. The two are
// compared as text, which gives the earlier time as long as ApiDayEnd() writes UTC in the same ISO
// form.
HttpReply askReceipts(OperatorExchange &exchange, const ListedKind &kind, const Period &period,
                      const QString &pageToken)
{
    // The service refuses a time that has not come yet.
    const QString end = std::min(ApiDayEnd(period.to), now().toUTC().toString(Qt::ISODateWithMs));
    Json details = {{"productGroups", Json::array({exchange.state().group.GruppKod()})}};
    // Left out for the entry of all receipts, so that no filter by type applies.
    if (!kind.type.isEmpty())
        details["receiptTypes"] = Json::array({kind.type});
    Json pagination = {{"perPage", mostListed}};
    // The first page is asked for without the member; later ones pass on the "nextPageToken" of
    // the answer before.
    if (!pageToken.isEmpty())
        pagination["pageToken"] = pageToken;

    HttpRequest request;
    request.method = "POST";
    // A search changes nothing at the service although it is sent as POST, and the request has to
    // say so itself.
    request.effect = HttpRequest::Effect::None;
    request.keepAliveSeconds = 300;
    request.bodyInLog = HttpRequest::BodyInLog::AsLastDocument;
    request.body = toBytes({{"filter",
                             {{"sourceDocDate", {{"from", ApiDayStart(period.from)}, {"to", end}}},
                              {"details", details}}},
                            {"pagination", pagination}});
    return exchange.askMonitoring("/api/v3/true-api/receipt/search", request);
}

// The titles must keep the order and number of the cells in receiptRow() and documentRow(); a
// column added here needs its cell there.
QStringList documentTitles(DocumentSort sort)
{
    if (sort == DocumentSort::Receipt)
        return {
            "№",          "Идентификатор кассового чека", "Дата кассового чека", "Тип чека",
            "Номер чека", "№ фискального накопителя",     "Статус чека",         "Товарная группа"};
    return {"№",
            "Номер документа",
            "Дата документа",
            "Тип документа",
            "Статус документа",
            "Отправитель документа",
            "Получатель документа"};
}

// Rows keep the order of the service's "results", which both kinds of answers have. The sort must
// be the one that was asked for, since it selects the members that are read.
std::vector<GridModel::Row> documentRows(const Json &answer, DocumentSort sort)
{
    std::vector<GridModel::Row> rows;
    for (const Json &listed : memberOf(answer, "results"))
        rows.push_back(sort == DocumentSort::Receipt ? receiptRow(listed) : documentRow(listed));
    return rows;
}
