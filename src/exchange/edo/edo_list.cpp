/*
 * Asks the service for incoming or outgoing documents of a period, turns the JSON items into grid
 * rows, and turns a chosen row back into a document with what can be done to it. askEdoList builds
 * the path, sends it and checks the reply, then either converts the items or lets failed word the
 * reason. Rows are positional: the order of cells in incomingRow and outgoingRow has to agree with
 * edoTitles and with EdoColumn, by which listedEdoDocument reads them. The texts for type and
 * status matter beyond display, as canBeAccepted and canBeViewed decide by them.
 */
#include "edo_list.h"

#include "dates.h"
#include "edo_texts.h"
#include "operator_exchange.h"
#include "service_failure.h"
#include "text.h"

#include <algorithm>

namespace
{
constexpr int usualLimit = 100;
constexpr int highestLimit = 10'000;

/// An amount in kopecks as the service writes it: "5" is "0.05".
QString amountText(QString kopecks)
{
    // Padding would otherwise turn an absent amount into "000" and show it as "0.00".
    if (kopecks.isEmpty())
        return {};
    // Three digits at least, so that one stands before the point: "50" becomes "050" and then
    // "0.50", while "12345" needs no padding and gives "123.45".
    kopecks = kopecks.rightJustified(3, '0');
    return kopecks.insert(kopecks.size() - 2, '.');
}

/// Empty for a draft, for instance, that has no date yet.
QDateTime timeOf(const Json &document, const char *member)
{
    // Text that is absent or no number converts to 0, so 0 counts as no time. The callers test the
    // result with isValid before they format it.
    const uint seconds = textOf(document, member).toUInt();
    return seconds == 0 ? QDateTime() : UnixSecondsToDateTime(seconds, MoscowBias);
}

QString dayText(const Json &document)
{
    const QDateTime time = timeOf(document, "date");
    return time.isValid() ? dateText(time.date()) : QString();
}

// Cell 0 stays empty under the "№" title. The raw type code comes last, at EdoType, because the
// type's name in cell 5 can't be turned back into the code that an acceptance needs.
GridModel::Row incomingRow(const Json &document)
{
    const Json &sender = memberOf(document, "sender");
    const QDateTime created = timeOf(document, "create_time_stamp");
    return {{},
            textOf(document, "number"),
            amountText(textOf(document, "total_price")),
            textOf(sender, "name"),
            textOf(sender, "inn"),
            EDO_TipDok(textOf(document, "type").toInt()),
            EDO_StatusDokInput(textOf(document, "status").toInt()),
            dayText(document),
            created.isValid() ? dateTimeText(created) : QString(),
            textOf(document, "id"),
            textOf(document, "type")};
}

// The sums stand behind the status here, which keeps type name, status and id at 5, 6 and 9 as in
// the incoming rows. There is no cell at EdoType.
GridModel::Row outgoingRow(const Json &document)
{
    const Json &recipient = memberOf(document, "recipient");
    return {{},
            textOf(document, "number"),
            dayText(document),
            textOf(recipient, "name"),
            textOf(recipient, "inn"),
            EDO_TipDok(textOf(document, "type").toInt()),
            EDO_StatusDokOutput(textOf(document, "status").toInt()),
            amountText(textOf(document, "total_price")),
            amountText(textOf(document, "total_vat_amount")),
            textOf(document, "id")};
}

QString pathOf(EdoDirection direction, const EdoListQuery &query)
{
    // What was made at night in Moscow is of the day too. The end stays where it is, behind that of
    // Moscow's day: whoever lives further east has later days.
    const qint64 from = DateTimeToUnix({query.from, QTime(0, 0)}) + MoscowBias * 60;
    // MoscowBias counts minutes, hence the 60 above. The last day ends at 23:59:59, so documents
    // made during it are still within the period.
    const QString period = "&created_from=" + QString::number(from) + "&created_to=" +
                           QString::number(DateTimeToUnix({query.to, QTime(23, 59, 59)}));
    const QString limit = QString::number(query.most);
    if (direction == EdoDirection::Incoming)
        return "/api/v1/incoming-documents?limit=" + limit + "&offset=0" + period;
    return "/api/v1/outgoing-documents?limit=" + limit + period;
}

/// Why there is no list.
EdoList failed(const HttpReply &reply, EdoDirection direction)
{
    if (direction == EdoDirection::Incoming) {
        // Tested before the status code, since this plain text is the whole body and names the
        // cause better than a code would. The service has answered, so isAnswered keeps its
        // default of true.
        if (trimmedText(reply.text()) == "Domain does not exist")
            return {.remark = "Ошибка: Домен не существует"};
        if (reply.code == 200 && reply.body.isEmpty())
            return {.remark = "Ошибка получения журнала документов. Нет ответа от сервера"};
        // Code 0 means that no answer came, and just then isAnswered becomes false.
        return {.remark = failureText(
                    Service::EdoLite, reply,
                    {.unanswered = "Сервер ЭДО не отвечает или отсутствует интернет",
                     .refused = "Ошибка (%1) при получении входящих документов ЭДО. Попробуйте "
                                "повторить запрос позже"}),
                .isAnswered = reply.code != 0};
    }
    const Json answer = readAnswer(reply);
    const QString error = textOf(answer, "error");
    QString refused = "Ошибка получения журнала документов.(%1) %2";
    // An error named by the service takes the place of %2; %1 stays in the text for failureText.
    if (!error.isEmpty())
        refused = "Ошибка получения журнала документов.(%1) " + error + ". Описание " +
                  textOf(answer, "message");
    return {.remark = failureText(Service::EdoLite, reply, {.refused = refused}),
            .isAnswered = reply.code != 0};
}
} // namespace

int edoLimit(const QString &typed)
{
    const int limit = toInteger(trimmedText(typed)).value_or(0);
    // Zero, a negative number or text that is no number gives 100; 20000 is cut to 10000.
    return limit > 0 ? std::min(limit, highestLimit) : usualLimit;
}

EdoList askEdoList(OperatorExchange &exchange, EdoDirection direction, const EdoListQuery &query)
{
    const bool isIncoming = direction == EdoDirection::Incoming;
    EdoList list;
    HttpReply reply = exchange.askEdoLite(pathOf(direction, query));
    Json answer = readAnswer(reply);
    // An empty list of incoming documents is no failure: a second request without the period
    // fetches up to 20 documents instead. Outgoing documents get no such second try.
    if (const Json &items = memberOf(answer, "items");
        isIncoming && reply.code == 200 && items.is_array() && items.empty()) {
        reply = exchange.askEdoLite("/api/v1/incoming-documents?limit=20&offset=0");
        answer = readAnswer(reply);
        list.remark = "За выбранные даты документов нет. Показаны последние документы";
    }
    // Looked up anew, because answer may have been replaced above and a reference taken before
    // that would no longer fit it.
    const Json &items = memberOf(answer, "items");
    // This judges the second reply too, if there was one; the remark prepared for it is then
    // dropped with the list.
    if (reply.code != 200 || !items.is_array())
        return failed(reply, direction);
    for (const Json &document : items)
        list.rows.push_back(isIncoming ? incomingRow(document) : outgoingRow(document));
    // With no rows even after the second request, a remark about documents being shown would be
    // untrue. A full list suggests that more exist: 100 rows for a limit of 100 bring the remark,
    // 99 don't. At the highest limit the advice to raise it is left out.
    if (list.rows.empty())
        list.remark.clear();
    else if (list.remark.isEmpty() && list.rows.size() >= std::size_t(query.most))
        list.remark =
            onlyNewest(query.most) +
            (query.most < highestLimit ? u" или увеличьте количество документов"_qs : QString());
    return list;
}

// One title for each cell of incomingRow or outgoingRow, in the same order: a column moved here
// has to move there and, if it is listed, in EdoColumn.
QStringList edoTitles(EdoDirection direction)
{
    if (direction == EdoDirection::Incoming)
        return {"№",      "Номер документа", "Сумма",  "Отправитель",
                "ИНН",    "Тип документа",   "Статус", "Дата",
                "Создан", "ID документа",    "Тип"};
    return {"№",
            "Номер документа",
            "Дата",
            "Получатель",
            "ИНН",
            "Тип документа",
            "Статус документа",
            "Сумма",
            "НДС",
            "ID документа"};
}

bool ListedEdoDocument::canBeAccepted() const
{
    // Decided by the wording from EDO_StatusDokInput, with case respected: "Подписан" anywhere in
    // the status rules acceptance out, "подписан" doesn't. Rewording those texts changes what can
    // be accepted.
    return direction == EdoDirection::Incoming && !status.contains("Подписан");
}

bool ListedEdoDocument::canBeViewed() const
{
    // An incoming type name has to match exactly to be ruled out, while for outgoing documents a
    // part of the name is enough.
    if (direction == EdoDirection::Incoming)
        return typeName != "Акт сверки взаимных расчетов";
    return !typeName.contains("Договор") && !typeName.contains("Заявка УОТ");
}

ListedEdoDocument listedEdoDocument(const GridModel::Row &row, EdoDirection direction)
{
    // These places hold for incoming rows alone; in an outgoing row cell 2 is the date and cell 7
    // the sum. That is why an outgoing document keeps an empty summary.
    enum IncomingColumn { Number = 1, Sum, Sender, Day = 7 };
    ListedEdoDocument document{direction, row.value(EdoId), row.value(EdoType),
                               row.value(EdoTypeName), row.value(EdoStatus)};
    if (direction == EdoDirection::Incoming)
        document.summary = "Документ " + numberText(row.value(Number)) + " от " + row.value(Day) +
                           ", " + row.value(Sender) + ", " + row.value(Sum) + " ₽";
    return document;
}
