/*
 * Asks the monitoring API about marking codes and converts between the service's times and
 * Moscow's. The requests are built alike by codeRequest() and differ in path, body and keep-alive.
 * InfoStatusAllCIS() reads its answer and writes it into the code table, while the other questions
 * hand the reply back to the caller. The conversions use one fixed Moscow offset, so the
 * computer's own zone doesn't shift them.
 */
#include "code_information.h"

#include "code_table.h"
#include "dates.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "text.h"

#include <QHash>

#include <algorithm>

namespace
{
HttpRequest codeRequest(const QByteArray &body, int keepAliveSeconds)
{
    HttpRequest request;
    request.method = "POST";
    // These are questions only: POST carries the list of codes and changes nothing at the service.
    request.effect = HttpRequest::Effect::None;
    request.body = body;
    request.keepAliveSeconds = keepAliveSeconds;
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    return request;
}

HttpReply askInformation(OperatorExchange &exchange, const QStringList &identifiers,
                         int keepAliveSeconds)
{
    return exchange.askMonitoring("/api/v3/true-api/cises/info",
                                  codeRequest(identifierList(identifiers), keepAliveSeconds));
}
} // namespace

QByteArray identifierList(const QStringList &identifiers)
{
    return toBytes(arrayOf(identifiers));
}

HttpReply InfoCIS_Full(OperatorExchange &exchange, const QStringList &identifiers)
{
    return askInformation(exchange, identifiers, 120);
}

HttpReply GetInfoCIS(OperatorExchange &exchange, const QStringList &identifiers)
{
    return askInformation(exchange, identifiers, 300);
}

HttpReply InfoCIS_History(OperatorExchange &exchange, const QString &identifier)
{
    // The code stands in the address, so it has to be escaped: marking codes may hold characters
    // such as "&" or "%" that would break the query. The body stays empty.
    return exchange.askMonitoring("/api/v3/true-api/cises/history?cis=" + urlPart(identifier),
                                  codeRequest({}, 120));
}

bool InfoStatusAllCIS(OperatorExchange &exchange, CodeTable &table, int firstRow, int lastRow)
{
    QStringList identifiers;
    QHash<QString, int> rowOf; // of equal codes the first
    for (int row = firstRow; row <= lastRow; ++row) {
        const QString identifier = table.text(row, CodeTable::Identifier);
        identifiers << identifier;
        if (!rowOf.contains(identifier))
            rowOf.insert(identifier, row);
    }

    const HttpReply reply =
        exchange.askMonitoring("/api/v3/true-api/cises/short/list",
                               codeRequest(identifierList(identifiers) + "\r\n", 300));
    const std::optional<Json> answer = parseJson(reply.body);
    // Checked before the table is touched, so that a failed request or an unreadable answer leaves
    // no new column behind.
    if (reply.code != 200 || !answer || !answer->is_array())
        return false;

    const GridModel::OneChange change(table);
    const int status = table.needColumn(&CodeFacts::status);
    table.setTitle(status, "Статус");
    for (const Json &element : *answer) {
        const Json &result = memberOf(element, "result");
        // Answers are matched by code, not by position. An element without a result object, or
        // with a code that wasn't asked for, is passed over.
        const auto row = rowOf.constFind(textOf(result, "cis"));
        if (result.is_object() && row != rowOf.constEnd())
            table.setText(*row, status, StatusKM(textOf(result, "status")));
    }
    return true;
}

namespace
{
// The bias is in minutes and negative to the east: -180 for UTC+3 gives 10800 seconds.
constexpr int moscowSeconds = -MoscowBias * 60;

QString moscowTime(const QString &serviceTime)
{
    const QDateTime time = QDateTime::fromString(serviceTime, Qt::ISODateWithMs);
    // Qt reads a text without a zone as local time. Shifting it would make the result depend on
    // the computer, so it is returned unchanged, like one that can't be read.
    if (!time.isValid() || time.timeSpec() == Qt::LocalTime)
        return serviceTime;
    return time.toOffsetFromUtc(moscowSeconds).toString(Qt::ISODate);
}

QString dottedDate(const QString &time)
{
    // Positions count from 1: in "2024-03-06T00:15:00+03:00" the day is at 9, the month at 6 and
    // the year at 1.
    return cutText(time, 9, 2) + "." + cutText(time, 6, 2) + "." + cutText(time, 1, 4);
}
} // namespace

QString ApiDateToText(const QString &serviceDate)
{
    return serviceDate.size() < 10 ? QString() : dottedDate(moscowTime(serviceDate));
}

QString ApiTimeToText(const QString &serviceTime, const QString &between)
{
    if (serviceTime.isEmpty())
        return {};
    const QString time = moscowTime(serviceTime);
    // The time is converted before it is cut, so date and clock agree: 21:15 UTC on the 5th gives
    // the 6th and "00:15", which is characters 12 to 16.
    return dottedDate(time) + between + cutText(time, 12, 5);
}

QString ApiDayStart(const QDate &day)
{
    // 6 March 2024 starts at "2024-03-05T21:00:00.000Z".
    return QDateTime(day, QTime(0, 0), Qt::OffsetFromUTC, moscowSeconds)
        .toUTC()
        .toString(Qt::ISODateWithMs);
}

QString ApiDayEnd(const QDate &day)
{
    // The last millisecond counts as part of the day: 6 March 2024 ends at
    // "2024-03-06T20:59:59.999Z".
    return QDateTime(day, QTime(23, 59, 59, 999), Qt::OffsetFromUTC, moscowSeconds)
        .toUTC()
        .toString(Qt::ISODateWithMs);
}

QDate latestApiDay(const QDate &today)
{
    // At 23:30 on the 5th at UTC+2 it is already the 6th in Moscow, and the 6th is returned. East
    // of Moscow today is the later one and stays.
    return std::max(today, now().toOffsetFromUtc(moscowSeconds).date());
}
