#pragma once

#include "http_client.h"
#include "json.h"
#include "turnover_document.h"

#include <QString>

class OperatorExchange;

// Turnover documents on their way to the monitoring API. A document is sent once and only once:
// after a failure nothing here tries again.

/// What became of a document that was sent.
struct DocumentOutcome {
    int code = 0;    ///< of the service's answer; 0 when there was none, or nothing could be signed
    QString id;      ///< of the document that the service has created
    QString message; ///< why it has not, for the user
    /// The answer was lost or is unclear: the document must not be sent again unseen.
    bool mayExist = false;
    int retryAfter = 0; ///< seconds that the service asks to wait before the next document

    bool isCreated() const { return !id.isEmpty(); }
};

/// Signs the document and sends it. Shows nothing.
DocumentOutcome NewDocTrueApi(OperatorExchange &exchange, const TurnoverDocument &document);

/// Documents and cash receipts have ids of their own kinds.
enum class DocumentSort { Document, Receipt };
enum class WithContent { No, Yes };

/// Reads a document or receipt. The answer is an array of one; see firstObject(). Whoever asks,
/// SentDocuments learns its status.
HttpReply GetDocForIdTrueApi(OperatorExchange &exchange, const QString &id, DocumentSort sort,
                             WithContent content);

/// A document for a viewer, with its body and content.
struct ViewedDocument {
    Json document;   ///< null when there is none
    QString message; ///< why not, for the user

    /// Invoices have a viewer of their own; their XML text is the document's "content".
    bool isInvoice() const;
};
ViewedDocument readDocument(OperatorExchange &exchange, const QString &id, DocumentSort sort);

/// What to tell the user of a document that was sent a while ago, by the answer to a question for
/// it. The name is the document's kind and number.
QString processingResult(const HttpReply &reply, const QString &documentName);
