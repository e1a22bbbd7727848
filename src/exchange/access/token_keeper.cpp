#include "token_keeper.h"

#include "activity.h"
#include "dates.h"
#include "http_client.h"
#include "program_state.h"
#include "sign_in.h"

#include <chrono>

using namespace std::chrono_literals;

namespace
{
constexpr auto CheckInterval = 30s;
// The windows stand still while a sign-in waits for a service that is away.
constexpr int RetrySeconds = 300;
} // namespace

TokenKeeper::TokenKeeper(ProgramState &state, QObject *parent)
    : QObject(parent)
    , m_state(state)
{
    connect(&m_timer, &QTimer::timeout, this,
            [this] { Activity::instance().whenIdle(this, [this] { refresh(); }); });
    m_timer.start(CheckInterval);
}

void TokenKeeper::refresh()
{
    if (m_signingIn || m_state.session.TokenValid() || m_state.session.restore())
        return;
    if (m_state.settings.ReadString("CRPT", "ThumbPrint").isEmpty()) {
        m_state.session.drop();
        return;
    }
    if (m_retryAt.isValid() && now() < m_retryAt)
        return;
    m_signingIn = true;
    signIn();
    m_signingIn = false;
}

void TokenKeeper::signIn()
{
    HttpClient http(m_state.exchangeLog);
    SignIn access(http, m_state.settings, m_state.session, m_state.signer);
    const SignIn::Outcome outcome = access.GetTokenCRPT();
    if (m_state.session.TokenValid()) {
        m_retryAt = {};
        return;
    }
    const bool alreadySaid = m_retryAt.isValid();
    m_retryAt = now().addSecs(RetrySeconds);
    m_state.session.drop();
    if (!outcome.message.isEmpty() && !alreadySaid)
        emit message(outcome.message);
}
