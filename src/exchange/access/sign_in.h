#pragma once

#include "json.h"
#include "signer.h"

#include <QString>

#include <functional>

class HttpClient;
class QObject;
class Session;
class Settings;
struct HttpRequest;

/// Signing in to the monitoring API: the service gives a challenge, the user's certificate signs
/// it, and the signature buys a token.
///
/// Each object has one challenge at a time. Whoever signs in over several steps and dialogs needs
/// an object of his own, or the renewal of the token would change the challenge under him.
class SignIn
{
public:
    struct Answer {
        int code = 0; ///< 0: nothing came back
        QString text;
        Json json; ///< null when the text is no JSON
    };
    struct Outcome {
        QString token = {};   ///< empty when there is none
        QString message = {}; ///< for a message box; empty when there is nothing to say
        QString error = {};   ///< for the form's error label
    };

    SignIn(HttpClient &http, Settings &settings, Session &session, Signer &signer);

    /// Signs in as the settings say and hands the token to the session, or takes the old one from
    /// it when the service refuses. When the service can't be reached the session stays as it is;
    /// its token may have expired.
    Outcome GetTokenCRPT();
    /// The same while the user goes on working. Only the signing, which may ask for a pass phrase,
    /// waits until nothing else runs. When another company has taken over by then nothing is
    /// signed; later answers are stored for the company that asked. This object has to live as long
    /// as the context.
    void signInBehind(QObject *context, std::function<void(const Outcome &outcome)> done);

    /// The client token of the code-order station, for the device with this connection id.
    Outcome GetTokenSUZ(const QString &connectionId, const QString &thumbprint);

    // The single steps.

    /// Its "uuid" and "data" go into the next two calls.
    Answer GetAuthKey();
    /// Signs the challenge's data. Without a signature the outcome says why.
    Outcome signChallenge(const Answer &challenge, const QString &thumbprint);
    /// Takes a signature that was made on another computer.
    void takeSignature(const Answer &challenge, const QString &signature);

    /// Both send the signed challenge; the INN is that of an organisation that gave a power of
    /// attorney, or empty.
    Answer SimpleSignIn(const QString &inn);
    Answer GetCertOrganisations(const QString &inn);

private:
    /// For whom it began. He may have given way to another company when the answer comes.
    struct Party {
        QString company;
        QString thumbprint;
        QString organisationInn;
    };
    Party party() const;
    QByteArray body(const QString &inn) const;
    HttpRequest keyRequest() const;
    HttpRequest signInRequest(const QString &inn) const;
    /// The two halves of GetTokenCRPT(), before and after its second request.
    Outcome signForToken(const Answer &challenge, const Party &party);
    Outcome takeToken(Outcome outcome, const Answer &answer, const Party &party);

    HttpClient &m_http;
    Settings &m_settings;
    Session &m_session;
    Signer &m_signer;
    QString m_uuid;
    QString m_signature;
};
