/*
 * Hands out random challenges, checks the signatures that come back over them and trades good ones
 * for tokens, all in memory. A challenge goes out in giveChallenge() and returns through check(),
 * which both signIn() and describeCertificate() start with. signIn() then uses the challenge up
 * and notes which certificate signed in for whom, and faultOf() later accepts signatures by that
 * note. One mutex guards all the tables, as the handlers run in the server's thread while tests
 * call the public methods from theirs.
 */
#include "sign_in_service.h"

#include "json.h"

#include <QMutexLocker>
#include <QUuid>

#include <algorithm>

namespace
{
// Also tells the two kinds of token apart: signIn() gives a bearer token for exactly this path and
// a client token for a path below it.
const QString simpleSignInPath = "/api/v3/true-api/auth/simpleSignIn";

// 36 ASCII characters, so the conversions from Latin-1 lose nothing.
QByteArray randomText()
{
    return QUuid::createUuid().toByteArray(QUuid::WithoutBraces);
}

PracticeReply refusal(const QString &text)
{
    return {400, toBytes({{"error_message", text}, {"description", text}})};
}
} // namespace

/// What a sign-in body comes to.
struct SignInService::Attempt {
    // Empty when the attempt holds; the callers read the other fields only then.
    QString fault = {};
    QString uuid = {};
    QString certificateInn = {};
    QString inn = {}; ///< signed in for
};

// The handlers keep this pointer, so the service has to stay alive for as long as the server may
// call them.
SignInService::SignInService(PracticeServer &server)
{
    server.handle("GET", "/api/v3/true-api/auth/key",
                  [this](const PracticeRequest &) { return giveChallenge(); });
    server.handle("POST", simpleSignInPath,
                  [this](const PracticeRequest &request) { return signIn(request); });
    server.handle("POST", "/api/v3/auth/cert/",
                  [this](const PracticeRequest &request) { return describeCertificate(request); });
}

void SignInService::registerOrganisation(const QString &inn)
{
    const QMutexLocker lock(&m_mutex);
    // The first entry switches on the check in signIn(), which lets everybody pass while the set
    // is empty.
    m_registered.insert(inn);
}

void SignInService::grantPowerOfAttorney(const QString &certificateInn,
                                         const Organisation &organisation)
{
    const QMutexLocker lock(&m_mutex);
    // The first grant creates the list. From then on the certificate's owner can't sign in under
    // his own INN.
    m_powers[certificateInn].append(organisation);
}

QString SignInService::giveBearerToken(const QString &inn)
{
    const QMutexLocker lock(&m_mutex);
    const QByteArray token = randomText();
    m_bearerTokens.insert(token, inn);
    return QString::fromLatin1(token);
}

QString SignInService::giveClientToken(const QString &inn)
{
    const QMutexLocker lock(&m_mutex);
    const QByteArray token = randomText();
    m_clientTokens.insert(token, inn);
    return QString::fromLatin1(token);
}

QString SignInService::bearerInn(const PracticeRequest &request) const
{
    const QMutexLocker lock(&m_mutex);
    const QByteArray value = request.header("Authorization");
    // 7 is the length of "Bearer " with its space: "Bearer abc" looks up "abc". An unknown token
    // gives an empty string, just as a missing header does.
    return value.startsWith("Bearer ") ? m_bearerTokens.value(value.mid(7)) : QString();
}

QString SignInService::clientInn(const PracticeRequest &request) const
{
    const QMutexLocker lock(&m_mutex);
    return m_clientTokens.value(request.header("clientToken"));
}

QString SignInService::faultOf(const CheckedSignature &signature, const QString &inn) const
{
    const QMutexLocker lock(&m_mutex);
    // One return serves both outcomes: a broken signature gives its own fault, while a good one
    // has an empty fault, which means accepted.
    if (!signature.fault.isEmpty() || signature.inn == inn ||
        m_signers.contains({signature.inn, inn}))
        return signature.fault;
    return "сертификат с ИНН " + signature.inn + " не подписывает за " + inn;
}

PracticeReply SignInService::giveChallenge()
{
    const QMutexLocker lock(&m_mutex);
    const QByteArray uuid = randomText();
    const QByteArray data = randomText();
    // Stays until a sign-in succeeds with it, so several challenges can be open at once.
    m_challenges.insert(QString::fromLatin1(uuid), data);
    return {200, toBytes({{"uuid", uuid.toStdString()}, {"data", data.toStdString()}})};
}

// The caller holds m_mutex. Locking it here as well would block for ever, since a QMutex isn't
// recursive.
SignInService::Attempt SignInService::check(const PracticeRequest &request) const
{
    const std::optional<Json> body = parseJson(request.body);
    if (!body || !body->is_object())
        return {.fault = "Тело запроса не является объектом JSON"};
    Attempt attempt;
    attempt.uuid = textOf(*body, "uuid");
    const auto challenge = m_challenges.constFind(attempt.uuid);
    if (challenge == m_challenges.constEnd())
        return {.fault = "Неизвестный или уже использованный uuid"};

    const CheckedSignature signature = checkAttached(textOf(*body, "data").toLatin1());
    if (!signature.fault.isEmpty())
        return {.fault = "Подпись неверна: " + signature.fault};
    // The signature may be valid and yet cover something else, such as the data of another
    // challenge. The bytes have to be equal.
    if (signature.content != *challenge)
        return {.fault = "Подписаны не те данные"};
    attempt.certificateInn = signature.inn;
    // An INN in the body wins; without one the attempt is for the certificate's own.
    attempt.inn = body->contains("inn") ? textOf(*body, "inn") : signature.inn;
    return attempt;
}

PracticeReply SignInService::signIn(const PracticeRequest &request)
{
    const QMutexLocker lock(&m_mutex);
    const Attempt attempt = check(request);
    if (!attempt.fault.isEmpty())
        return refusal(attempt.fault);

    const QList<Organisation> powers = m_powers.value(attempt.certificateInn);
    const bool isOwn = attempt.inn == attempt.certificateInn;
    // With a power of attorney for 7811000004, a body without "inn" ends here, and so does one
    // that names the certificate's own INN. Only "inn": "7811000004" gets further.
    if (isOwn && !powers.isEmpty())
        return refusal("Укажите в запросе inn организации");
    if (!isOwn && std::none_of(powers.begin(), powers.end(), [&](const Organisation &granted) {
            return granted.inn == attempt.inn;
        }))
        return refusal("Нет действующей доверенности от организации " + attempt.inn);
    if (!m_registered.isEmpty() && !m_registered.contains(attempt.inn))
        return refusal("Организация не зарегистрирована");

    // A challenge opens the door once. Refusals leave it valid, so that the same signature can be
    // sent again with an INN.
    m_challenges.remove(attempt.uuid);
    // Lets this certificate sign for the organisation from now on, see faultOf().
    m_signers.insert({attempt.certificateInn, attempt.inn});
    const QByteArray token = randomText();
    const bool forStation = request.path != simpleSignInPath;
    (forStation ? m_clientTokens : m_bearerTokens).insert(token, attempt.inn);
    return {200, toBytes({{"token", token.toStdString()}})};
}

// Leaves the challenge valid, so that the client can pick one of the organisations listed and send
// the same signature to signIn() with its INN.
PracticeReply SignInService::describeCertificate(const PracticeRequest &request)
{
    const QMutexLocker lock(&m_mutex);
    const Attempt attempt = check(request);
    if (!attempt.fault.isEmpty())
        return refusal(attempt.fault);

    // Starts as an array, so that a certificate without powers gets [] and not null.
    Json organisations = Json::array();
    for (const Organisation &granted : m_powers.value(attempt.certificateInn))
        organisations.push_back({{"fullName", granted.fullName}, {"inn", granted.inn}});
    const QByteArray token = randomText();
    m_bearerTokens.insert(token, attempt.inn);
    return {200, toBytes({{"token", token.toStdString()},
                          {"mchdUser", !organisations.empty()},
                          {"organisations", organisations}})};
}
