#pragma once

#include "json.h"

#include <QDateTime>

class OperatorExchange;
class SendingNotes;

// After an answer was lost, only the operator's list of documents tells whether he has got one.

/// Whether a document that was sent then may still turn up with him.
bool mayStillArrive(const QDateTime &sent);

/// The documents of a type that were created about that time, as he lists them.
struct UnknownDocuments {
    QList<Json> documents = {}; ///< without those that are noted
    bool isWhole = true;        ///< none was left out for there being too many
    QString failure = {};       ///< why nobody knows, for the user
};
UnknownDocuments unknownDocuments(OperatorExchange &exchange, const SendingNotes &notes,
                                  const QString &type, const QDateTime &sent);
