#pragma once

#include "http_client.h"
#include "sign_in.h"

#include <QDateTime>
#include <QObject>
#include <QTimer>

struct ProgramState;

/// Keeps the program signed in: takes the stored token at the start, and gets a new one when it has
/// expired and a certificate is set up. A company that takes over needn't wait for the next check.
class TokenKeeper : public QObject
{
    Q_OBJECT

public:
    explicit TokenKeeper(ProgramState &state, QObject *parent = nullptr);

    /// Sees to it that a token is held, if that can be. The user goes on working meanwhile, and a
    /// call that comes while another sign-in is under way does nothing.
    void refresh();

signals:
    /// The sign-in has something to say to the user.
    void message(const QString &text);

private:
    void refreshWhenIdle();
    void finish(const SignIn::Outcome &outcome);

    ProgramState &m_state;
    HttpClient m_http;
    SignIn m_access;
    QTimer m_timer;
    bool m_signingIn = false;
    bool m_isOwnerChecked = false;
    QDateTime m_retryAt; // set while sign-ins fail
};
