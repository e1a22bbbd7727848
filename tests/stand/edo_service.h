#pragma once

#include "json.h"
#include "operator_books.h"
#include "practice_invoice.h"
#include "practice_server.h"

#include <QMutex>

class MonitoringService;
class SignInService;

/// A document of EDO Lite, which stands in the journals of both parties.
struct KeptEdoDocument {
    enum State { Draft, Sent, Viewed, Accepted };

    QString id = {}; ///< made up when empty
    PracticeInvoice invoice = {};
    QByteArray content = {}; ///< the very bytes that were uploaded
    State state = Draft;
    qint64 created = 0; ///< by the clock on the wall
    QString eventId = {};
    QByteArray event = {}; ///< the buyer's reply
};

/// EDO Lite: УПД are uploaded, signed by the seller and accepted by the buyer, whom the codes then
/// belong to.
class EdoService
{
public:
    EdoService(PracticeServer &server, const SignInService &signIn, OperatorBooks &books,
               MonitoringService &monitoring);

    /// Enters a document that its seller has signed; returns its id.
    QString addSent(const QByteArray &xml);
    QList<KeptEdoDocument> documents() const; ///< oldest first

private:
    struct Call;

    PracticeReply answer(const PracticeRequest &request);
    PracticeReply list(const Call &call);
    PracticeReply upload(const Call &call);
    PracticeReply sendSigned(const Call &call);
    PracticeReply makeEvent(const Call &call);
    PracticeReply accept(const Call &call);
    PracticeReply download(const Call &call);

    const SignInService &m_signIn;
    OperatorBooks &m_books;
    MonitoringService &m_monitoring;
    mutable QMutex m_mutex;
    QList<KeptEdoDocument> m_documents;
};
