#pragma once

#include <QDateTime>
#include <QObject>
#include <QTimer>

struct ProgramState;

/// Keeps the program signed in: takes the stored token at the start, and gets a new one when it has
/// expired and a certificate is set up.
class TokenKeeper : public QObject
{
    Q_OBJECT

public:
    explicit TokenKeeper(ProgramState &state, QObject *parent = nullptr);

    /// Sees to it that a token is held, if that can be. One sign-in at a time: a call that comes
    /// while another one asks for a pass phrase or shows its message does nothing.
    void refresh();

signals:
    /// The sign-in has something to say to the user.
    void message(const QString &text);

private:
    void signIn();

    ProgramState &m_state;
    QTimer m_timer;
    bool m_signingIn = false;
    QDateTime m_retryAt; // set while sign-ins fail
};
