/*
 * Gets tokens by having a challenge signed: a first request brings "uuid" and "data", the signer
 * signs the data, and a second request sends the uuid with the signature. GetTokenCRPT() does this
 * while the caller waits, signInBehind() takes the same steps through callbacks, and both hand the
 * result to takeToken(), which changes the session. GetTokenSUZ() goes a similar way but only
 * returns its token. m_uuid and m_signature carry the challenge from one step to the next, so they
 * have to be set before body() is used.
 */
#include "sign_in.h"

#include "activity.h"
#include "http_client.h"
#include "service_failure.h"
#include "session.h"
#include "settings.h"
#include "text.h"

#include <QUrl>

namespace
{
using Logged = HttpRequest::Logged;
using BodyInLog = HttpRequest::BodyInLog;

const QString simpleSignInPath = "/api/v3/true-api/auth/simpleSignIn";

SignIn::Answer answerOf(const HttpReply &reply)
{
    return {reply.code, reply.text(), parseJson(reply.body).value_or(Json())};
}

/// Everybody waits for a sign-in, and another one does no harm.
HttpRequest quickRequest()
{
    HttpRequest request;
    request.effect = HttpRequest::Effect::None;
    request.silenceSeconds = 20;
    request.wholeSeconds = 40;
    request.awaited = "Честный знак";
    return request;
}

bool isUnregistered(const SignIn::Answer &answer)
{
    // The code alone is not enough, as 400 stands for other refusals too. The phrase may be part
    // of a longer description.
    return answer.code == 400 &&
           textOf(answer.json, "description").contains("Организация не зарегистрирована");
}
} // namespace

SignIn::SignIn(HttpClient &http, Settings &settings, Session &session, Signer &signer)
    : m_http(http)
    , m_settings(settings)
    , m_session(session)
    , m_signer(signer)
{
}

HttpRequest SignIn::keyRequest() const
{
    HttpRequest request = quickRequest();
    request.url = serviceUrl(m_settings, Service::Monitoring, "/api/v3/true-api/auth/key");
    request.logged = Logged::WhenFileExists;
    return request;
}

HttpRequest SignIn::signInRequest(const QString &inn) const
{
    HttpRequest request = quickRequest();
    request.method = "POST";
    request.url = serviceUrl(m_settings, Service::Monitoring, simpleSignInPath);
    // Reads the uuid and signature as they are now, so the challenge has to be signed before this
    // request is built.
    request.body = body(inn);
    request.logged = Logged::WhenFileExists;
    return request;
}

SignIn::Answer SignIn::GetAuthKey()
{
    return answerOf(m_http.send(keyRequest()));
}

SignIn::Outcome SignIn::signChallenge(const Answer &challenge, const QString &thumbprint)
{
    const Signature signature =
        m_signer.sign(textOf(challenge.json, "data").toUtf8(), thumbprint, Signer::Kind::Attached);
    // Done even when the signature is empty: a new uuid is never left beside the signature of an
    // earlier challenge.
    takeSignature(challenge, QString::fromLatin1(signature.base64));
    // Neither a signature nor an error is taken to mean that the certificate was not found. Any
    // other failure arrives as the signer's error, which goes to the label and not to a message
    // box.
    if (signature.base64.isEmpty() && signature.error.isEmpty())
        return {.message =
                    "Не найден сертификат, сохраненный в настройках. Настройте связь заново."};
    return {.error = signature.error};
}

void SignIn::takeSignature(const Answer &challenge, const QString &signature)
{
    m_uuid = textOf(challenge.json, "uuid");
    m_signature = signature;
}

QByteArray SignIn::body(const QString &inn) const
{
    // The "inn" member is left out altogether when there is no INN, rather than sent empty.
    Json json{{"uuid", m_uuid}, {"data", m_signature}};
    if (!inn.isEmpty())
        json["inn"] = inn;
    return toBytes(json);
}

SignIn::Answer SignIn::SimpleSignIn(const QString &inn)
{
    return answerOf(m_http.send(signInRequest(inn)));
}

SignIn::Answer SignIn::GetCertOrganisations(const QString &inn)
{
    HttpRequest request = quickRequest();
    request.method = "POST";
    request.url = serviceUrl(m_settings, Service::Monitoring, "/api/v3/auth/cert/");
    request.body = body(inn);
    return answerOf(m_http.send(request));
}

SignIn::Party SignIn::party() const
{
    return {m_session.company(), m_session.thumbprint(), m_session.organisationInn()};
}

SignIn::Outcome SignIn::signForToken(const Answer &challenge, const Party &party)
{
    // Without a new challenge the previous one is tried again: it may still be good.
    return challenge.code == 200 ? signChallenge(challenge, party.thumbprint) : Outcome();
}

SignIn::Outcome SignIn::takeToken(Outcome outcome, const Answer &answer, const Party &party)
{
    // The outcome comes from the signing, so its error survives here unless the service says that
    // the organisation is unregistered.
    if (answer.code == 200)
        outcome.token = trimmedText(textOf(answer.json, "token"));
    if (isUnregistered(answer))
        outcome.error = "(400) Организация не зарегистрирована в ГИС МТ";
    // A reply of 200 whose token is missing or blank counts as a refusal too. The company is named
    // in both calls because the session may have passed to another one since the sign-in began.
    if (outcome.token.isEmpty())
        m_session.drop(party.company);
    else
        m_session.accept(outcome.token, party.company);
    return outcome;
}

SignIn::Outcome SignIn::GetTokenCRPT()
{
    // Read once before the first request, so that both halves work for the same company.
    const Party signedIn = party();
    const Answer challenge = GetAuthKey();
    // Returning before takeToken() is what leaves the session untouched.
    if (challenge.code == 0)
        return {.message = monitoringUnavailable};
    const Outcome outcome = signForToken(challenge, signedIn);
    return takeToken(outcome, SimpleSignIn(signedIn.organisationInn), signedIn);
}

void SignIn::signInBehind(QObject *context, std::function<void(const Outcome &)> done)
{
    const Party asking = party();
    // The user's own request may have signed in meanwhile.
    const auto hasToken = [this, asking] {
        return m_session.company() == asking.company && m_session.TokenValid();
    };
    // The callbacks run after this function has returned, so they hold copies of asking, done and
    // hasToken. Only this and context are pointers.
    m_http.sendInBackground(keyRequest(), context, [=, this](const HttpReply &reply) {
        const Answer challenge = answerOf(reply);
        if (challenge.code == 0) {
            done({.message = monitoringUnavailable});
            return;
        }
        Activity::instance().whenIdle(context, [=, this] {
            // Checked just before signing, since the wait for an idle moment may be long. A token
            // got meanwhile or a change of company makes the signature needless, and the user is
            // not asked for a pass phrase in vain. The empty outcome says that there is nothing to
            // tell.
            if (hasToken() || m_session.company() != asking.company) {
                done({});
                return;
            }
            const Outcome outcome = signForToken(challenge, asking);
            m_http.sendInBackground(
                signInRequest(asking.organisationInn), context, [=, this](const HttpReply &answer) {
                    // Checked again for the time of the second request: if the company has got a
                    // token by then, this answer is ignored, and a refusal can't drop the good
                    // token. If another company is present, hasToken() is false and the answer is
                    // filed under the one that asked.
                    done(hasToken() ? Outcome() : takeToken(outcome, answerOf(answer), asking));
                });
        });
    });
}

SignIn::Outcome SignIn::GetTokenSUZ(const QString &connectionId, const QString &thumbprint)
{
    const Answer challenge = GetAuthKey();
    if (challenge.code == 0)
        return {.message = unanswered(Service::Monitoring)};
    // Unlike signForToken(), this doesn't fall back on the previous challenge. The service's text
    // becomes the error as it stands.
    if (challenge.code != 200 || challenge.text.isEmpty())
        return {.error = challenge.text};

    Outcome outcome = signChallenge(challenge, thumbprint);
    HttpRequest request = quickRequest();
    request.method = "POST";
    // The connection id is a part of the path here, so it is encoded: "a/b" goes as "a%2Fb" and
    // adds no further level.
    request.url = serviceUrl(m_settings, Service::Monitoring, simpleSignInPath + u'/') +
                  QString::fromLatin1(QUrl::toPercentEncoding(connectionId));
    request.body = body(m_session.organisationInn());
    request.bodyInLog = BodyInLog::AfterHeadersLabelled;
    const Answer answer = answerOf(m_http.send(request));
    // The unregistered case has to come before the plain 400, which would catch it as well. Any
    // other code, such as 500, leaves the outcome as the signing made it.
    if (answer.code == 0)
        outcome.error = "Станция управления заказами (СУЗ) не доступна или отсутствует интернет";
    else if (answer.code == 200)
        outcome.token = textOf(answer.json, "token");
    else if (isUnregistered(answer))
        outcome.error = "Ошибка (400) Организация не зарегистрирована в ГИС МТ";
    else if (answer.code == 400)
        outcome.error = textOf(answer.json, "error_message");
    return outcome;
}
