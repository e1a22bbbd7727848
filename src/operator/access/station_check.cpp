/*
 * Makes the connection to the station ready for requests. checkStation() talks to the user and to
 * the StationConnection, while prove() makes the requests in between: the station's id, a client
 * token, then a ping. prove() shows nothing itself but collects messages in a CheckOutcome, which
 * checkStation() tells once the waiting is over.
 */
#include "station_check.h"

#include "busy.h"
#include "certificate_list.h"
#include "dialogs.h"
#include "hosts.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"
#include "sign_in.h"

namespace
{
constexpr int usualIdLength = 36;

/// What came of the requests, to be told once they are over.
struct CheckOutcome {
    int code = 0; ///< of the last ping; 0: it didn't come to an answer
    // Shown one after the other. A single entry is enough for checkStation() to return false.
    QStringList messages = {};
    QString error = {};
    bool signInWanted = false;
};

HttpReply GetOmsIdSUZ(OperatorExchange &exchange)
{
    HttpRequest request;
    request.url =
        serviceUrl(exchange.state().settings, Service::Station, "/api/v3/integration/profile");
    request.awaited = serviceName(Service::Station);
    return exchange.askWithToken(request);
}

HttpReply PingSUZ(OperatorExchange &exchange)
{
    return exchange.askStation("/api/v3/ping?omsId=" + urlPart(exchange.station().omsId()));
}

/// The company's, or, as long as it hasn't signed in, the one that the set-up would propose: codes
/// can be ordered without it.
QString certificateOf(ProgramState &state)
{
    if (!state.session.thumbprint().isEmpty())
        return state.session.thumbprint();
    // No thumbprint is passed, since there is none to look for. If the list selects nothing,
    // value() gives an empty entry and the result is an empty thumbprint.
    const CertificateList list =
        listCertificates(state.signer.certificates(), {}, state.participant.company());
    return list.entries.value(list.selected).thumbprint;
}

/// Whether there is a new client token. The old one stays until then.
bool renewToken(OperatorExchange &exchange, CheckOutcome &outcome)
{
    ProgramState &state = exchange.state();
    SignIn signIn(exchange.http(), state.settings, state.session, state.signer);
    // Read before signing in and kept, so that the session below is given the same certificate
    // that the token was asked with.
    const QString thumbprint = certificateOf(state);
    const SignIn::Outcome answer =
        signIn.GetTokenSUZ(exchange.station().connectionId(), thumbprint);
    // Both texts are taken over before the token is looked at, so they reach the user on failure
    // too.
    outcome.error = answer.error;
    if (!answer.message.isEmpty())
        outcome.messages << answer.message;
    if (answer.token.isEmpty())
        return false;
    exchange.station().setClientToken(answer.token);
    if (state.session.thumbprint().isEmpty()) // it has signed in for the company now
        state.session.setAccess(thumbprint, state.session.organisationInn());
    return true;
}

QString pingError(const HttpReply &reply)
{
    return failureText(Service::Station, reply,
                       {.unanswered = unanswered(Service::Monitoring),
                        .refused = "Ошибка проверки (%1) Описание: %2"});
}

CheckOutcome prove(OperatorExchange &exchange)
{
    // The order matters: the ping carries the omsId in its address, so that is settled first, then
    // the token.
    StationConnection &station = exchange.station();
    CheckOutcome outcome;
    if (station.omsId().isEmpty()) {
        const HttpReply profile = GetOmsIdSUZ(exchange);
        // Code 0 means that no answer came. A refusal goes on to the parsing below and is noticed
        // by the omsId staying empty.
        if (profile.code == 0) {
            outcome.messages << failureText(Service::Monitoring, profile);
            return outcome;
        }
        station.setOmsId(textOf(readAnswer(profile), "omsId"));
        if (station.omsId().isEmpty()) {
            outcome.messages << "Не удалось получить OMS ID. Настройте связь с ГИС МТ";
            outcome.signInWanted = true;
            return outcome;
        }
    }
    // Thanks to the short circuit, a token already there isn't renewed before the ping has been
    // tried.
    if (station.clientToken().isEmpty() && !renewToken(exchange, outcome)) {
        outcome.messages << "Не удалось получить динамический токен, попробуйте позже";
        return outcome;
    }

    HttpReply ping = PingSUZ(exchange);
    // Whatever the code, one renewal and one more ping follow. With 401, a new token and then 200,
    // the check succeeds. With 503 both times, code is 503 and error is set, but no message is
    // added for the ping.
    if (ping.code != 200) {
        // The stored token may have expired.
        if (!renewToken(exchange, outcome)) {
            outcome.messages << "Не удалось получить динамический токен СУЗ, попробуйте позже";
            return outcome;
        }
        ping = PingSUZ(exchange);
    }
    outcome.code = ping.code;
    if (ping.code != 200)
        outcome.error = pingError(ping);
    return outcome;
}

bool isIdLengthAccepted(QWidget *asking)
{
    Dialogs::Message question;
    question.icon = QMessageBox::Question;
    question.title = "Предупреждение о неверной длине Id соединения";
    question.text = "Обычно идентификатор соединения состоит из 36 символов\r\n"
                    "Вы уверены, что ввели верный Id соединения?";
    question.buttons = QMessageBox::Yes | QMessageBox::No;
    // Pressing Return at once doesn't confirm an odd id.
    question.defaultButton = QMessageBox::No;
    return Dialogs::instance().message(asking, question) == QMessageBox::Yes;
}
} // namespace

bool checkStation(OperatorExchange &exchange, QWidget *asking, CheckedFrom from)
{
    StationConnection &station = exchange.station();
    // Clears the error of an earlier check, which would otherwise stand beside the new result.
    station.tellError({});
    if (station.connectionId().isEmpty()) {
        showMessage(asking, "Необходимо заполнить идентификатор соединения");
        station.askForId();
        return false;
    }
    // The question comes up only for the operator form and an unusual length. With 35 characters,
    // a call from another window goes straight on to the requests.
    if (from == CheckedFrom::OperatorForm && station.connectionId().size() != usualIdLength &&
        !isIdLengthAccepted(asking)) {
        station.tellIdDoubted();
        return false;
    }

    CheckOutcome outcome;
    {
        // Ends with this block, so the messages below appear after the waiting is over.
        const Busy busy(asking);
        outcome = prove(exchange);
    }
    station.tellError(outcome.error);
    for (const QString &message : std::as_const(outcome.messages))
        showMessage(asking, message);
    if (outcome.signInWanted)
        station.askForSignIn();
    // Returns before store() and tellChecked(): a check that didn't get as far as a result neither
    // stores the connection nor marks it as accepted or refused.
    if (!outcome.messages.isEmpty())
        return false;

    // Only a connection that the station has accepted is stored. With 503 from the last ping,
    // tellChecked(false) goes out and the caller still gets true.
    if (outcome.code == 200)
        station.store();
    station.tellChecked(outcome.code == 200);
    // A station that refuses the ping may still take requests; it tells itself when it doesn't.
    return true;
}
