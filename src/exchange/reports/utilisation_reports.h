#pragma once

#include "json.h"

#include <QDate>
#include <QStringList>

#include <vector>

class OperatorExchange;
struct HttpReply;
struct ProductGroup;

// Reports to the code-order station: that codes have been put on goods ("отчет о нанесении"), or
// that they never will be ("отчет о отбраковке").

/// What the product group has no place for is left out of the report; so are empty texts.
struct UtilisationReport {
    QStringList codes; ///< with their check parts
    QDate productionDate;
    QDate expirationDate = {};
    QString vetisGuid = {};
    QString batchNumber = {};
    QString seriesNumber = {};
};
QByteArray utilisationBody(const ProductGroup &group, const UtilisationReport &report);

/// The reason is one of DropoutReason().
QByteArray dropoutBody(const ProductGroup &group, const QString &reason, const QStringList &codes);

enum class ReportKind { Utilisation, Dropout };
/// "нанесении" or "отбраковке", as in "Отчет о нанесении".
QString reportSubject(ReportKind kind);

/// A text from the station, or else the message that tells the user why there is none.
struct ReportAnswer {
    QString text = {};
    QString message = {};
};

/// Both give the report's id.
ReportAnswer NewReportApplication(OperatorExchange &exchange, const QByteArray &body);
ReportAnswer KillReportApplication(OperatorExchange &exchange, const QByteArray &body);

/// The code of the report's state, for ReportStatus().
ReportAnswer ReportInfo(OperatorExchange &exchange, const QString &reportId);

/// What became of a report, as a text for the user, and the document that tells it code by code.
struct Receipt {
    QString text = {};
    QString documentId = {};
    QString message = {}; ///< why there is no receipt
};
Receipt GetReceipts(OperatorExchange &exchange, const QString &reportId);
Receipt readReceipt(const Json &answer);

ReportAnswer GetDocument(OperatorExchange &exchange, const QString &reportId,
                         const QString &documentId);

/// What such a document says of one code.
struct CodeResult {
    QString identifier;
    QString description;

    bool operator==(const CodeResult &) const = default;
};
std::vector<CodeResult> codeResults(const QString &document);

/// Why the station refused a request: its errors, those of the request as a whole first, else what
/// the code means. Each ends its line.
QString errorLines(const HttpReply &reply);
