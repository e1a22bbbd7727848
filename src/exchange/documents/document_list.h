#pragma once

#include "document_submission.h"
#include "grid_model.h"

#include <QDate>

// The participant's turnover documents and cash receipts, as the journal lists them.

/// What can be asked for: an entry of `cbTipDoc`.
struct ListedKind {
    QString title;
    QString type = {}; ///< the service's code; all when empty
    DocumentSort sort = DocumentSort::Document;
    QString productGroup = {}; ///< the service's code; the chosen one when empty
};
const QList<ListedKind> &listedKinds();

struct Period {
    QDate from;
    QDate to;
};

/// The newest 1000 documents of the period.
HttpReply askDocuments(OperatorExchange &exchange, const ListedKind &kind, const Period &period);
/// Whether an answer to askDocuments() leaves out older ones.
bool leavesOutDocuments(const Json &answer);
/// A page of receipts; the answer's "nextPageToken" leads to the next one. The first has none.
HttpReply askReceipts(OperatorExchange &exchange, const ListedKind &kind, const Period &period,
                      const QString &pageToken);

/// The columns of the journal, where the id of the document or receipt stands in ListedId.
enum DocumentColumn { ListedId = 1 };
QStringList documentTitles(DocumentSort sort);
std::vector<GridModel::Row> documentRows(const Json &answer, DocumentSort sort);
