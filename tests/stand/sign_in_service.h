#pragma once

#include "practice_server.h"
#include "signature_check.h"

#include <QHash>
#include <QMutex>
#include <QSet>

/// The operator's sign-in: a challenge, its signature, a token. Also keeps the tokens for the other
/// services of the practice server, which ask it whether a request may pass.
class SignInService
{
public:
    struct Organisation {
        QString fullName;
        QString inn;
    };

    explicit SignInService(PracticeServer &server);

    /// From the first call on only organisations named here may sign in; before that everybody.
    void registerOrganisation(const QString &inn);
    /// Lets the owner of a certificate sign in for another organisation. He then has to say for
    /// which one.
    void grantPowerOfAttorney(const QString &certificateInn, const Organisation &organisation);

    /// Tokens for tests that are not about signing in.
    QString giveBearerToken(const QString &inn);
    QString giveClientToken(const QString &inn);

    /// The INN that the request's bearer token was given to; empty when it has none that is known.
    QString bearerInn(const PracticeRequest &request) const;
    /// The same of the code-order station's client token.
    QString clientInn(const PracticeRequest &request) const;
    /// What speaks against a signature under what this participant sends; "" when nothing does. Its
    /// certificate bears his INN or has signed in for him.
    QString faultOf(const CheckedSignature &signature, const QString &inn) const;

private:
    struct Attempt;
    PracticeReply giveChallenge();
    PracticeReply signIn(const PracticeRequest &request);
    PracticeReply describeCertificate(const PracticeRequest &request);
    Attempt check(const PracticeRequest &request) const;

    mutable QMutex m_mutex;
    QHash<QString, QByteArray> m_challenges; // data by uuid
    QSet<QString> m_registered;
    QHash<QString, QList<Organisation>> m_powers; // by the certificate's INN
    QHash<QByteArray, QString> m_bearerTokens;    // INN by token
    QHash<QByteArray, QString> m_clientTokens;
    QSet<std::pair<QString, QString>> m_signers; // the certificate's INN and whom it signed in for
};
