#pragma once

#include <QObject>
#include <QString>

struct ProgramState;

/// What opens the code-order station for the participant: the connection id that he copies from
/// his account, the station's id, and a client token that lives ten hours. Stored in the
/// participant's section of the settings; another participant brings his own.
class StationConnection : public QObject
{
    Q_OBJECT

public:
    explicit StationConnection(ProgramState &state, QObject *parent = nullptr);

    const QString &connectionId() const { return m_connectionId; }
    const QString &omsId() const { return m_omsId; }
    const QString &clientToken() const { return m_clientToken; }

    // Blanks at the ends are left out. None of these is stored before store().
    void setConnectionId(const QString &id);
    void setOmsId(const QString &id);
    void setClientToken(const QString &token);

    /// Takes what is stored for the present participant; an expired token is left out.
    void load();
    /// Stores the connection, which has just been proved, with ten more hours for its token.
    void store();
    /// Stores a new token alone: what else the windows hold has not been proved.
    void storeToken();

    // For whoever checks the connection (see checkStation()): tells the windows what came of it.
    void tellError(const QString &text) { emit errorText(text); }
    void tellChecked(bool accepted) { emit checked(accepted); }
    void tellIdDoubted() { emit connectionIdDoubted(); }
    void askForId() { emit connectionIdWanted(); }
    void askForSignIn() { emit signInWanted(); }

signals:
    void changed();

    void checked(bool accepted); ///< by the station
    void errorText(const QString &text);
    void connectionIdDoubted(); ///< by the user, when asked about its length
    /// The user has to fill in the connection id, or to sign in first: the program brings him to
    /// the place.
    void connectionIdWanted();
    void signInWanted();

private:
    ProgramState &m_state;
    QString m_connectionId;
    QString m_omsId;
    QString m_clientToken;
};
