#pragma once

#include "http_client.h"

#include <QString>

class OperatorExchange;

// Questions and commands to the code-order station about orders that exist. Each is one request;
// the reply's code is 0 when nothing came back.

HttpReply askOrderList(OperatorExchange &exchange);
/// `patience` is how many seconds of silence are waited out.
HttpReply askOrderStatus(OperatorExchange &exchange, const QString &orderId, const QString &gtin,
                         int patience = 120);

/// What is closed: one GTIN of the order, or the whole order when the GTIN is empty.
QByteArray closingBody(const QString &orderId, const QString &gtin);
struct ClosingReply {
    HttpReply reply = {};
    QString unsent = {}; ///< why the command could not be signed: the station has not got it
};
ClosingReply CloseZakazSUZ(OperatorExchange &exchange, const QString &orderId, const QString &gtin);
/// Cancels an order that the station has not yet approved.
HttpReply DeleteZakazSUZ(OperatorExchange &exchange, const QString &orderId);

/// The products of an order, an object with a member for each GTIN.
HttpReply ZakazProductSUZ(OperatorExchange &exchange, const QString &orderId);

/// What the station says about its refusal: all its errors, or the first one; what the code
/// means when it names none.
QString refusalText(const HttpReply &reply);
QString firstRefusal(const HttpReply &reply);
