#include "token_keeper.h"

#include "activity.h"
#include "certificate_list.h"
#include "dates.h"
#include "program_state.h"

#include <chrono>

using namespace std::chrono_literals;

namespace
{
constexpr auto CheckInterval = 30s;
constexpr int RetrySeconds = 300;
} // namespace

TokenKeeper::TokenKeeper(ProgramState &state, QObject *parent)
    : QObject(parent)
    , m_state(state)
    , m_http(state.exchangeLog)
    , m_access(m_http, state.settings, state.session, state.signer)
{
    connect(&m_timer, &QTimer::timeout, this, &TokenKeeper::refreshWhenIdle);
    m_timer.start(CheckInterval);
    connect(&state.participant, &Participant::anotherCompany, this, [this] {
        m_retryAt = {};
        refreshWhenIdle();
    });
}

void TokenKeeper::refreshWhenIdle()
{
    Activity::instance().whenIdle(this, [this] { refresh(); });
}

void TokenKeeper::refresh()
{
    // Once: a pass phrase may be asked for.
    if (!std::exchange(m_isOwnerChecked, true))
        checkOwner(m_state.session, m_state.signer);
    if (m_signingIn || m_state.session.TokenValid() || m_state.session.restore())
        return;
    if (m_state.session.thumbprint().isEmpty()) {
        m_state.session.drop();
        return;
    }
    // A clock that was ahead and has been set right must not make the user wait for hours.
    const qint64 wait = m_retryAt.isValid() ? now().secsTo(m_retryAt) : 0;
    if (wait > 0 && wait <= RetrySeconds)
        return;
    if (m_state.signer.isDeclined(m_state.session.thumbprint()))
        return; // the user's next command asks for the pass phrase again
    m_signingIn = true;
    m_access.signInBehind(
        this, [this, company = m_state.session.company()](const SignIn::Outcome &outcome) {
            m_signingIn = false;
            if (m_state.session.company() == company)
                finish(outcome);
            else
                refreshWhenIdle(); // the one that has taken over has waited for this
        });
}

void TokenKeeper::finish(const SignIn::Outcome &outcome)
{
    if (m_state.session.TokenValid()) {
        m_retryAt = {};
        return;
    }
    const bool alreadySaid = m_retryAt.isValid();
    m_retryAt = now().addSecs(RetrySeconds);
    m_state.session.drop();
    if (outcome.message.isEmpty() || alreadySaid)
        return;
    Activity::instance().whenIdle(this, [this, text = outcome.message] { emit message(text); });
}
