#pragma once

#include <QObject>
#include <QStringList>

class CodeTable;
class NotedReturns;
class OperatorExchange;
class QWidget;
class ReportedSales;

/// A marketplace's report of sales in the code table, on its way out of circulation: it has to pass
/// the check before it can be withdrawn.
class MarketplaceSales : public QObject
{
    Q_OBJECT

public:
    MarketplaceSales(QWidget *window, OperatorExchange &exchange);

    /// "Контроль": takes out of the table what can't be withdrawn, and tells why.
    void check();
    /// "Вывод": reports what is left, receipt by receipt.
    void withdraw();

signals:
    void protocolChanged(const QString &protocol);
    /// What can be done next with the table.
    void stepsOffered(bool check, bool withdrawal);

private:
    /// What can't be read is the user's to put right: it must not be sent as a guess.
    bool canBeRead();
    /// False when the operator has not told of all codes, so that nothing can be said of them.
    bool checkStatuses(const ReportedSales &sales, const NotedReturns &returns);
    /// Takes out and names what has to be returned to circulation. False when nobody knows.
    bool checkReturned(const ReportedSales &sales, const NotedReturns &returns);
    /// Beside the program's settings, as "Proverka_WB_25.12.2026_14.37.52.txt". False when it can't
    /// be written. The protocol tells either.
    bool saveProtocol(const QString &kind, const QString &saved, const QString &failed);
    void offerSteps();

    QWidget *m_window;
    OperatorExchange &m_exchange;
    CodeTable &m_table;
    const QString m_reported; ///< the file of what was sold and returned before
    QStringList m_protocol;
    bool m_isChecked = false;
};
