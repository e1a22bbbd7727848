#pragma once

#include "http_client.h"

#include <QDate>
#include <QStringList>

class CodeTable;
class OperatorExchange;

// Questions to the monitoring API about marking codes. Each is one request. The reply comes as the
// service gave it; its code is 0 when nothing came back. None of them shows a message.

/// Everything the service knows about these codes (at most 1000). The answer is an array with an
/// element for each, told apart by "cisInfo"."cis".
HttpReply InfoCIS_Full(OperatorExchange &exchange, const QStringList &identifiers);
/// The same with a longer keep-alive, for the builders of documents.
HttpReply GetInfoCIS(OperatorExchange &exchange, const QStringList &identifiers);

/// What has happened to one code.
HttpReply InfoCIS_History(OperatorExchange &exchange, const QString &identifier);

/// Asks for the short status of some rows of the code table, the last one included, and writes it
/// into their status column. True when the service gave the statuses; otherwise the table is as it
/// was.
bool InfoStatusAllCIS(OperatorExchange &exchange, CodeTable &table, int firstRow, int lastRow);

/// The codes as the services take them: a JSON array of texts.
QByteArray identifierList(const QStringList &identifiers);

// The service tells times of UTC. Here they are Moscow's, by which the operator counts his days;
// one without a zone stays as it is.

/// "2024-03-05T21:15:00.000Z" as "06.03.2024"; "" for a text that is too short to hold a date.
QString ApiDateToText(const QString &serviceDate);
/// The same with the time: "06.03.2024  00:15"; "" for an empty text.
QString ApiTimeToText(const QString &serviceTime, const QString &between);

/// The first and the last moment of a day, as the service is asked for them.
QString ApiDayStart(const QDate &day);
QString ApiDayEnd(const QDate &day);
/// The last day of which the service may know something: today, or his own when that is later.
QDate latestApiDay(const QDate &today);
