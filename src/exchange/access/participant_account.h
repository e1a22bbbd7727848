#pragma once

#include <QByteArray>
#include <QString>

#include <functional>

class OperatorExchange;
class QObject;
struct ProgramState;

// The participant's personal account with the operator, from which codes are paid, and his id in
// the exchange of electronic documents.

struct AccountBalance {
    QString contractId = {};
    qint64 kopecks = 0;
    QString error = {}; ///< why it isn't known; empty when it is
};

/// The account of the present product group.
AccountBalance askBalance(OperatorExchange &exchange);
QString balanceText(qint64 kopecks); ///< "Баланс: 45.67 руб."

/// An invoice by which the account is topped up.
struct Invoice {
    QString contractId;
    QString email;
    QString amount; ///< in roubles, "120,00"
};
QByteArray body(const Invoice &invoice);

enum class InvoiceField { None, Email, ContractId, Amount };
struct InvoiceFault {
    InvoiceField field = InvoiceField::None;
    QString message = {};
};
/// What keeps the invoice from being asked for.
InvoiceFault faultOf(const Invoice &invoice);

struct InvoiceOutcome {
    bool answered = false;
    QString text = {}; ///< for the form's error label, good news too
};
InvoiceOutcome requestInvoice(OperatorExchange &exchange, const Invoice &invoice);

struct EdoIdAnswer {
    QString id = {};    ///< empty when the participant has none
    QString error = {}; ///< when the service doesn't answer
};
/// An id that he has is kept in the settings.
EdoIdAnswer askEdoId(OperatorExchange &exchange);
QString storedEdoId(const ProgramState &state);

/// The id of any company, also when another operator gave it; the error tells the service's words.
/// It is kept in the settings.
EdoIdAnswer GetEdoIdByInn(OperatorExchange &exchange, const QString &inn);
/// The same for what nobody has commanded, see OperatorExchange::askMonitoringBehind().
void findEdoIdBehind(OperatorExchange &exchange, const QString &inn, QObject *context,
                     std::function<void(const EdoIdAnswer &answer)> answered);
