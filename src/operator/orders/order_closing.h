#pragma once

#include <QWidget>

class Journal;
class OperatorExchange;

/// Closes the journal's orders, after which the station gives their codes no more: so what is in no
/// file yet is named before.
class OrderClosing : public QObject
{
    Q_OBJECT

public:
    /// The widget is the one that asks.
    OrderClosing(OperatorExchange &exchange, Journal &journal, QWidget *widget);

    void closeSubOrder(int row);
    /// The whole order that the row belongs to, which the station has not approved yet.
    void cancelOrder(int row);

    bool isAgreedToCloseAll() const;
    /// Closes all that the table shows, and nothing else of these orders; false when it was stopped
    /// or refused.
    bool closeAll();
    void stop() { m_isStopped = true; }

signals:
    void errorText(const QString &text);
    void doneText(const QString &text);

private:
    void showClosed(int row);

    OperatorExchange &m_exchange;
    Journal &m_journal;
    QWidget *m_widget;
    bool m_isStopped = false;
};
