#pragma once

#include <QByteArray>
#include <QString>

class OperatorExchange;
class QDateTime;

// Single documents in EDO Lite, the operator's exchange of electronic documents. Their bytes are
// never decoded here: what is signed or saved is what the service holds. Nothing here tries again.

/// Whether a partner has sent the document or the participant.
enum class EdoDirection { Incoming, Outgoing };

/// Either what was asked for or, for the user, why there is none.
struct UploadedUpd {
    QString id = {};
    QString message = {};
    bool isInDoubt = false; ///< it may have been stored all the same
};
/// Stores the document as a draft that can be signed.
UploadedUpd UploadUPD(OperatorExchange &exchange, const QByteArray &xml, const QString &fileName);

/// The document as the service holds it; empty when it can't be had.
QByteArray GetContentUPD(OperatorExchange &exchange, const QString &id, EdoDirection direction);

/// The printed form of a document (PDF), and the archive (ZIP) of all that was exchanged about it.
QByteArray GetPrintEDO(OperatorExchange &exchange, const QString &id, EdoDirection direction);
QByteArray GetArchiveEDO(OperatorExchange &exchange, const QString &id, EdoDirection direction);

/// What became of a document that was to be sent.
struct UpdSending {
    QString failure = {};   ///< why it was not sent, for the user; empty when it was
    bool isInDoubt = false; ///< it may have been sent all the same
};
/// Signs the content, which sends the document to the buyer.
UpdSending SendSignUPD(OperatorExchange &exchange, const QString &id, const QByteArray &content);

/// Who answers for the participant.
struct EdoSigner {
    QString surname;
    QString name;
    QString patronymic;
    QString post;
};

/// Tells the partner that his document has been looked at.
void GetJsonID_EDO(OperatorExchange &exchange, const QString &id);

/// The reply to an incoming document that accepts it. The type is the journal's code.
struct EdoEvent {
    QString id = {};
    QString message = {}; ///< why there is none
};
EdoEvent GetEventID_EDO(OperatorExchange &exchange, const QString &id, const QString &type,
                        const EdoSigner &signer);

struct EdoAcceptance {
    bool isSigned = false;
    QString message; ///< for the user, good news too
};
/// Accepts an incoming document: makes the reply, reads it back and signs it.
EdoAcceptance acceptEdoDocument(OperatorExchange &exchange, const QString &id, const QString &type,
                                const EdoSigner &signer);

/// What the reply says.
QByteArray acceptanceBody(const QString &type, const EdoSigner &signer, const QString &userName,
                          const QString &inn);

/// The service's times: Unix seconds of the clock on the wall, whatever its time zone.
qint64 DateTimeToUnix(const QDateTime &local);
