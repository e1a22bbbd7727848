#pragma once

#include "order_body.h"

#include <QElapsedTimer>
#include <QWidget>

class OperatorExchange;
struct SentOrders;

/// Turns the order table into orders at the code-order station, after the user has confirmed it,
/// and tells him when their codes are ready.
class OrderCreation : public QObject
{
    Q_OBJECT

public:
    /// The widget is the one that asks.
    OrderCreation(OperatorExchange &exchange, OrderTable &orders, QWidget *widget);

    /// True when all has been ordered. Otherwise the table holds what has not been.
    bool create(const OrderTerms &terms);

signals:
    void errorText(const QString &text);
    void doneText(const QString &text);
    /// There are new orders, or codes are ready.
    void ordersChanged();

private:
    void warnOfBalance();
    bool isConfirmed(const OrderTerms &terms);
    bool asksNothing() const; ///< `TOptionSUZform.cbDialog`
    SentOrders send(const OrderTerms &terms);
    SentOrders sendAll(const OrderTerms &terms);
    bool mayExist() const;
    void offerNotice(const SentOrders &sent);
    void noticeReady(const QString &orderId);

    OperatorExchange &m_exchange;
    OrderTable &m_orders;
    QWidget *m_widget;
    // When the codes of the last order will be ready, as the station announced it.
    int m_preparation = 0; // ms
    QElapsedTimer m_announced;
};
