#include "session.h"

#include "dates.h"
#include "settings.h"

#include <utility>

namespace
{
const QString signInSection = "CRPT";
const QString tokenKey = "TokenCRPT";
const QString expiryKey = "TokenDate";
const QString thumbprintKey = "ThumbPrint";
const QString organisationKey = "MCHdINN";
const int lifetimeHours = 10;
} // namespace

QString tokenExpiry()
{
    QDateTime expiry = now().addSecs(lifetimeHours * 3600);
    expiry.setTime(QTime(expiry.time().hour(), expiry.time().minute()));
    return dateTimeText(expiry);
}

bool isTokenAlive(const QString &expiry)
{
    const std::optional<QDateTime> time = toDateTime(expiry);
    return time && now() < *time;
}

Session::Session(Settings &settings, QObject *parent)
    : QObject(parent)
    , m_settings(settings)
{
}

bool Session::TokenValid() const
{
    return !m_token.isEmpty() && isTokenAlive(m_expiry);
}

bool Session::restore()
{
    const QString token = m_settings.ReadSecret(signInSection, tokenKey);
    const QString expiry = m_settings.ReadString(signInSection, expiryKey);
    if (token.isEmpty() || !isTokenAlive(expiry))
        return false;
    m_token = token;
    m_expiry = expiry;
    emit changed();
    return true;
}

void Session::accept(const QString &token)
{
    m_token = token;
    m_expiry = tokenExpiry();
    // The token first: an old one must not be found with the new one's expiry.
    if (m_settings.WriteSecret(signInSection, tokenKey, m_token))
        m_settings.WriteString(signInSection, expiryKey, m_expiry);
    emit changed();
}

void Session::drop()
{
    m_settings.DeleteKey(signInSection, tokenKey);
    m_settings.DeleteKey(signInSection, expiryKey);
    m_expiry.clear();
    if (!std::exchange(m_token, {}).isEmpty())
        emit changed();
}

QString Session::thumbprint() const
{
    return m_settings.ReadString(signInSection, thumbprintKey);
}

QString Session::organisationInn() const
{
    return m_settings.ReadString(signInSection, organisationKey);
}

void Session::setAccess(const QString &thumbprint, const QString &organisationInn)
{
    m_settings.WriteString(signInSection, thumbprintKey, thumbprint);
    m_settings.WriteString(signInSection, organisationKey, organisationInn);
}
