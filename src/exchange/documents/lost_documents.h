#pragma once

#include "json.h"

#include <QDateTime>

class OperatorExchange;
class SendingNotes;

// What became of documents that were sent earlier. After an answer was lost, only the operator's
// list of documents tells whether he has got one.

/// What his status of a document means for its codes.
enum class Decision {
    Open,     ///< he is at it
    Accepted, ///< what has become of the codes since, only they tell
    Refused,  ///< or taken in part: what is missing can go again
    Unknown,  ///< a word that this program doesn't know
};
Decision decisionOn(const QString &status);

/// Whether a document that was sent then may still turn up with him.
bool mayStillArrive(const QDateTime &sent);

/// The documents of a type that were created about that time, as he lists them.
struct UnknownDocuments {
    QList<Json> documents = {}; ///< without those that are noted
    bool isWhole = true;        ///< none was left out for there being too many
    QString failure = {};       ///< why nobody knows, for the user
};
/// The group is as in a TurnoverDocument.
UnknownDocuments unknownDocuments(OperatorExchange &exchange, const SendingNotes &notes,
                                  const QString &type, const QDateTime &sent,
                                  const QString &productGroup = {});
