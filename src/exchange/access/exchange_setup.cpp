/*
 * Signs in to the operator by certificate and sets the program up for the organisation that the
 * user works for. setUpExchange() gets a challenge, has it signed, signs in, settles the
 * organisation, and then stores the participant, the session and the station's token in that
 * order. signChallenge() and signInByCertificate() return nothing to go on, or the outcome that
 * ends the set-up, so a failure or an unanswered question stops it there. The participant is
 * changed only once there is a token.
 */
#include "exchange_setup.h"

#include "company_lookup.h"
#include "operator_exchange.h"
#include "ordering.h"
#include "program_state.h"
#include "service_failure.h"
#include "sign_in.h"
#include "text.h"

#include <curl/curl.h>

#include <algorithm>

namespace
{
SetupOutcome withoutChallenge(const SignIn::Answer &challenge)
{
    // Code 0 stands for no reply. A libcurl without TLS would lead to that too, so it is ruled out
    // before the operator is called unavailable.
    if (challenge.code != 0)
        return {.error = "Ошибка (" + QString::number(challenge.code) +
                         ") при запросе к \"Честному знаку\" " + HttpStatusText(challenge.code)};
    QString missing;
    if (!CheckDll(missing))
        return {.error = "Для дальнейшей работы нужна " + missing};
    return {.error = operatorUnavailable};
}

SetupOutcome refused(const SignIn::Answer &answer)
{
    // failureText() works on an HttpReply, so the answer is put back into the form of one.
    HttpReply reply;
    reply.code = answer.code;
    reply.body = answer.text.toUtf8();
    return {.error = failureText(
                Service::Monitoring, reply,
                {.unanswered = "Сервер честного знака не доступен или отсутствует интернет",
                 .refused = "Ошибка (%1) %2"})};
}

QList<GrantingOrganisation> grantingOrganisations(const Json &answer)
{
    QList<GrantingOrganisation> organisations;
    for (const Json &organisation : memberOf(answer, "organisations"))
        organisations << GrantingOrganisation{textOf(organisation, "fullName"),
                                              textOf(organisation, "inn")};
    return offeredOrganisations(organisations);
}

/// The service doesn't take it. Another one that is signed in with loses nothing by that.
void forgetCertificate(Session &session, const QString &thumbprint)
{
    if (thumbprint != session.thumbprint())
        return;
    session.setAccess({}, {});
    session.drop();
}

/// The participant is the organisation that he works for, or else the certificate's owner. What
/// neither of them tells stays as it was.
void storeParticipant(OperatorExchange &exchange, const CertificateEntry &certificate,
                      const GrantingOrganisation &organisation)
{
    ProgramState &state = exchange.state();
    QString inn = organisation.inn;
    QString name = certificate.name;
    if (inn.isEmpty()) {
        inn = certificate.inn;
    } else {
        // The lookup may have to ask the network. The name that came with the organisation is the
        // fallback.
        name = CompanyLookup(exchange.http(), state.settings).SearchNameFromINN(inn);
        if (name.isEmpty())
            name = organisation.fullName;
    }
    // Without an INN the name isn't set either, or it would end up with the participant of before.
    if (!inn.isEmpty()) {
        state.participant.workFor(inn);
        if (!name.isEmpty())
            state.participant.setUserName(name);
        state.participant.store();
    }
    if (!trimmedText(certificate.person).isEmpty())
        state.participant.setPerson(certificate.person);
}

/// The station's token of before may be another company's.
SetupOutcome renewStationToken(OperatorExchange &exchange, SignIn &signIn,
                               const QString &thumbprint)
{
    StationConnection &station = exchange.station();
    // Without a connection, or without a certificate to sign with, no station token can be
    // fetched. The sign-in is done all the same, so this is no failure.
    if (station.connectionId().isEmpty() || thumbprint.isEmpty())
        return {.isSetUp = true};
    const SignIn::Outcome outcome = signIn.GetTokenSUZ(station.connectionId(), thumbprint);
    // Stored whatever the outcome, so that a failure replaces the old token too. isSetUp is true
    // even then, because the sign-in itself has succeeded; message and error only go along.
    station.setClientToken(outcome.token);
    station.storeToken();
    return {true, outcome.message, outcome.error};
}
/// Nothing when it is signed; else how the set-up ends.
std::optional<SetupOutcome> signChallenge(SignIn &signIn, const SignIn::Answer &challenge,
                                          const QString &thumbprint, const SetupQuestions &ask)
{
    // Without a thumbprint the signature comes from outside: the caller is handed the data and
    // returns it. When none is given, the set-up ends without an error to show.
    if (thumbprint.isEmpty()) {
        const std::optional<QString> signature = ask.signature(textOf(challenge.json, "data"));
        if (!signature)
            return SetupOutcome{};
        signIn.takeSignature(challenge, *signature);
        return {};
    }
    const SignIn::Outcome failure = signIn.signChallenge(challenge, thumbprint);
    // Success is told by both texts being empty.
    if (failure.message.isEmpty() && failure.error.isEmpty())
        return {};
    QString message = "Не удалось создать прикрепленную подпись. Проверьте ЭЦП";
    if (!failure.error.isEmpty())
        message += "\r\n" + failure.error;
    return SetupOutcome{.message = message, .error = failure.error};
}

std::optional<SetupOutcome> askOrganisation(const QList<GrantingOrganisation> &offered,
                                            const SetupQuestions &ask,
                                            GrantingOrganisation &organisation)
{
    // The INN needn't be among those offered, and there may be none on offer. fullName then stays
    // empty, and storeParticipant() has only the lookup to get a name from.
    const std::optional<QString> inn = ask.inn(offered);
    if (!inn)
        return SetupOutcome{};
    organisation.inn = *inn;
    for (const GrantingOrganisation &known : offered) {
        if (known.inn == *inn)
            organisation.fullName = known.fullName;
    }
    return {};
}

/// Signs in by certificate and finds out for which organisation; none when for the certificate's
/// own. Nothing when the set-up can go on; else how it ends.
std::optional<SetupOutcome> signInByCertificate(Session &session, const QString &thumbprint,
                                                SignIn &signIn, const SetupQuestions &ask,
                                                SignIn::Answer &answer,
                                                GrantingOrganisation &organisation)
{
    // The answer is handed back to setUpExchange(), which takes the token from it when
    // organisation stays empty.
    answer = signIn.GetCertOrganisations({});
    if (answer.code == 200) {
        if (textOf(answer.json, "mchdUser") != "true")
            return {};
        const QList<GrantingOrganisation> offered = grantingOrganisations(answer.json);
        if (!offered.isEmpty())
            return askOrganisation(offered, ask, organisation);
        // The user acts for others, but no organisation is listed: the one that the session has is
        // taken. If that is empty too, the answer itself must bear the token.
        organisation.inn = session.organisationInn();
        return {};
    }
    // A reply other than 200 leads to a second try with the plain sign-in. After no reply at all
    // (0) that try is spared and the set-up ends in refused().
    if (answer.code != 0)
        answer = signIn.SimpleSignIn({});
    if (answer.code == 0)
        return refused(answer);
    if (answer.code == 200)
        return {};
    // That an INN is wanted shows only in the wording of the message. With other wording the
    // sign-in would count as refused, and the certificate would be forgotten.
    if (textOf(answer.json, "error_message").contains("Укажите в запросе inn"))
        return askOrganisation({}, ask, organisation);
    // Only a reply that refuses gets this far; code 0 has returned above. So a broken connection
    // doesn't cost the user his stored certificate.
    forgetCertificate(session, thumbprint);
    return refused(answer);
}
} // namespace

SetupOutcome setUpExchange(OperatorExchange &exchange, const CertificateEntry &certificate,
                           const SetupQuestions &ask)
{
    ProgramState &state = exchange.state();
    SignIn signIn(exchange.http(), state.settings, state.session, state.signer);
    const SignIn::Answer challenge = signIn.GetAuthKey();
    if (challenge.code != 200)
        return withoutChallenge(challenge);
    if (const auto end = signChallenge(signIn, challenge, certificate.thumbprint, ask))
        return *end;

    SignIn::Answer answer;
    GrantingOrganisation organisation;
    if (const auto end = signInByCertificate(state.session, certificate.thumbprint, signIn, ask,
                                             answer, organisation))
        return *end;
    // This sign-in replaces the answer, so the token read next is the one for the chosen
    // organisation.
    if (!organisation.inn.isEmpty())
        answer = signIn.SimpleSignIn(organisation.inn);
    const QString token = trimmedText(textOf(answer.json, "token"));
    // A reply of 200 without a token counts as refused as well.
    if (answer.code != 200 || token.isEmpty())
        return refused(answer);

    storeParticipant(exchange, certificate, organisation);
    state.session.setAccess(certificate.thumbprint, organisation.inn);
    state.session.accept(token);
    return renewStationToken(exchange, signIn, certificate.thumbprint);
}

QList<GrantingOrganisation> offeredOrganisations(QList<GrantingOrganisation> organisations)
{
    // std::unique() drops only equal neighbours, so sorting must come first: B, A, B becomes A, B,
    // B and then A, B. Two entries are the same when their text() is, whatever else they hold.
    std::sort(organisations.begin(), organisations.end(),
              [](const GrantingOrganisation &a, const GrantingOrganisation &b) {
                  return CompareStringsAsc(a.text(), b.text()) < 0;
              });
    const auto end = std::unique(organisations.begin(), organisations.end(),
                                 [](const GrantingOrganisation &a, const GrantingOrganisation &b) {
                                     return a.text() == b.text();
                                 });
    organisations.erase(end, organisations.end());
    return organisations;
}

bool CheckDll(QString &missing)
{
    // Asks the libcurl that is loaded at run time, not the headers it was built with. missing is
    // written only when the result is false.
    if (curl_version_info(CURLVERSION_NOW)->features & CURL_VERSION_SSL)
        return true;
    missing = "библиотека libcurl с поддержкой TLS (пакет libcurl4)";
    return false;
}
