#pragma once

#include "http_client.h"
#include "json.h"
#include "sent_documents.h"
#include "signer.h"
#include "station_connection.h"

#include <QString>

/// The operator's services, with what each of them wants in its headers. Window-free: outcomes are
/// values, and whoever has a window tells the user.
class OperatorExchange
{
public:
    explicit OperatorExchange(ProgramState &state);

    ProgramState &state() { return m_state; }
    HttpClient &http() { return m_http; }
    StationConnection &station() { return m_station; }
    SentDocuments &sentDocuments(); ///< those of the company that works now

    /// A detached signature over exactly these bytes, or else the reason why there is none. Only
    /// the certificate signs that has signed in for the participant.
    Signature CreateSign(const QByteArray &data);

    /// How many have been made.
    int signatures() const { return m_signatures; }

    /// Adds the signature of the body when a certificate is set up. Returns why it can't sign, or
    /// "".
    QString signBody(HttpRequest &request);

    /// Sends with the operator token. When the service no longer takes it, the program signs in
    /// anew and sends again; if that fails the session has no token any more, and the windows offer
    /// the set-up.
    HttpReply askWithToken(const HttpRequest &request);

    /// A request to the monitoring API with the operator token. The path comes with its query,
    /// percent-encoded (see urlPart).
    HttpReply askMonitoring(const QString &path, HttpRequest request = {});
    /// The same for what nobody has commanded: the user goes on typing, and the answer comes once
    /// no command runs. Nobody signs in anew for it. It is broken off when the context goes.
    void askMonitoringBehind(const QString &path, HttpRequest request, QObject *context,
                             std::function<void(const HttpReply &reply)> answered);

    /// A request to the exchange of electronic documents, on the same terms.
    HttpReply askEdoLite(const QString &path, HttpRequest request = {});

    /// A question to the national catalogue with the operator token.
    HttpReply askCatalogue(const QString &path);

    /// A request to the code-order station with the client token.
    HttpReply askStation(const QString &path, HttpRequest request = {});

private:
    HttpRequest toMonitoring(const QString &path, HttpRequest request) const;
    HttpRequest withToken(HttpRequest request) const;
    /// Without a signature there is always an error: the signer's, or else the text given.
    Signature sign(const QByteArray &data, const QString &noCertificate);
    /// Why the certificate of the session can't sign for the participant; "" when it can.
    QString signingFault();
    bool renewToken(QString &reason);

    ProgramState &m_state;
    HttpClient m_http;
    StationConnection m_station;
    SentDocuments m_sentDocuments;
    int m_signatures = 0;
};

/// A value as a path segment or query value: whatever it holds, it can't change the address.
QString urlPart(const QString &value);

/// The answer as a tree; null when it is not JSON.
Json readAnswer(const HttpReply &reply);

/// Whether the service has done what it answers nothing particular to, and not some proxy that sent
/// a page.
bool isDone(const HttpReply &reply);

/// The errors that a service names in its answer, which come in several shapes.
enum class ErrorStyle {
    Everything, ///< all texts of "globalErrors" and "fieldErrors", a line each
    First,      ///< the first of each
    Message,    ///< "error_message", else "description"
};
QString answerErrors(const Json &answer, ErrorStyle style);
