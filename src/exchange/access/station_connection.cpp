/*
 * Holds the connection of the present participant in memory and moves it between the windows and
 * the settings. The setters change only the memory and emit changed(); store() and storeToken()
 * write to the section named by the company's INN. load() runs at the start and at each change of
 * company, and replaces what was not stored. Without a company nothing is read or written.
 */
#include "station_connection.h"

#include "program_state.h"
#include "text.h"

StationConnection::StationConnection(ProgramState &state, QObject *parent)
    : QObject(parent)
    , m_state(state)
{
    load();
    connect(&state.participant, &Participant::anotherCompany, this, &StationConnection::load);
}

// To set both, call this before setClientToken(): a changed id clears the token.
void StationConnection::setConnectionId(const QString &id)
{
    // Compared after trimming, so " A1 " in place of "A1" keeps the token.
    const QString trimmed = trimmedText(id);
    // The token was given to the device with the old id and would prove nothing of the new one.
    if (trimmed != m_connectionId)
        m_clientToken.clear();
    m_connectionId = trimmed;
    emit changed();
}

void StationConnection::setOmsId(const QString &id)
{
    m_omsId = trimmedText(id);
    emit changed();
}

void StationConnection::setClientToken(const QString &token)
{
    m_clientToken = trimmedText(token);
    emit changed();
}

void StationConnection::load()
{
    const QString &inn = m_state.participant.company();
    if (inn.isEmpty())
        return;
    const Settings &settings = m_state.settings;
    m_connectionId = settings.ReadString(inn, "IdConnect");
    m_omsId = settings.ReadString(inn, "OMS_ID");
    // An expired token is left out of memory only; the settings keep it until the next one is
    // written.
    m_clientToken = isTokenAlive(settings.ReadString(inn, "TokDate"))
                        ? settings.ReadSecret(inn, "Token")
                        : QString();
    emit changed();
}

void StationConnection::store()
{
    const QString &inn = m_state.participant.company();
    if (inn.isEmpty())
        return;
    Settings &settings = m_state.settings;
    settings.WriteString(inn, "OMS_ID", m_omsId);
    settings.WriteString(inn, "IdConnect", m_connectionId);
    storeToken();
}

void StationConnection::storeToken()
{
    const QString &inn = m_state.participant.company();
    if (inn.isEmpty())
        return;
    Settings &settings = m_state.settings;
    // The token first: an old one must not be found with the new one's expiry.
    if (settings.WriteSecret(inn, "Token", m_clientToken))
        settings.WriteString(inn, "TokDate", tokenExpiry());
}
