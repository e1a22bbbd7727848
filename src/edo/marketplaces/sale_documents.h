#pragma once

#include "lost_documents.h"
#include "reported_sales.h"

#include <QHash>

class OperatorExchange;
struct HttpReply;

/// What has become of a document with sales.
struct DocumentFate {
    enum Kind {
        Gone,     ///< refused, cancelled or never arrived: the sale has still to be reported
        Underway, ///< the operator is at it
        Accepted,
        InDoubt, ///< it may still turn up
        Unclear, ///< for a day its status has been a word that this program doesn't know
        Unknown, ///< the operator could not be asked
    };
    Kind kind = Unknown;
    QString document = {}; ///< its id
    QString text = {};     ///< for the user: its status and errors, or why nobody knows
};

/// Asks the operator for documents that were noted, each of them once.
class SaleDocuments
{
public:
    SaleDocuments(OperatorExchange &exchange, const ReportedSales &reported)
        : m_exchange(exchange)
        , m_reported(reported)
    {
    }

    /// Of the document that the note of this sale is about. A receipt without a number stands for
    /// any sale of the code.
    DocumentFate fateOf(const SendingNotes::Note &note, const SoldReceipt &receipt,
                        const QString &code);

private:
    /// A document with its content, or why there is none.
    struct Answer {
        int code = 0;
        Json document;
        QString failure;
    };
    const Answer &read(const QString &id);
    const UnknownDocuments &list(const QDateTime &time, const QString &productGroup);
    DocumentFate search(const SendingNotes::Note &note, const SoldReceipt &receipt,
                        const QString &code);

    OperatorExchange &m_exchange;
    const ReportedSales &m_reported;
    QHash<QString, Answer> m_answers;
    QHash<std::pair<QDate, QString>, UnknownDocuments> m_lists; ///< by day and product group
};

/// Of a document that was created just now, as far as the operator is with it.
DocumentFate askFate(OperatorExchange &exchange, const QString &id);
