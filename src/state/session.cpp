#include "session.h"

#include "company_record.h"
#include "dates.h"
#include "settings.h"

#include <utility>

namespace
{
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
    readAccess();
}

void Session::readAccess()
{
    m_thumbprint = readCompany(m_settings, m_company, CompanyFact::Certificate);
    m_organisationInn = readCompany(m_settings, m_company, CompanyFact::Organisation);
}

void Session::setCompany(const QString &inn)
{
    if (inn == m_company)
        return;
    m_company = inn;
    readAgain();
}

void Session::readAgain()
{
    readAccess();
    m_token.clear();
    m_expiry.clear();
    if (!restore())
        emit changed();
}

bool Session::TokenValid() const
{
    return !m_token.isEmpty() && isTokenAlive(m_expiry);
}

bool Session::restore()
{
    const CompanyPlace place = placeOf(m_settings, m_company, CompanyFact::Token);
    const QString token = m_settings.ReadSecret(place.section, place.key);
    const QString expiry = readCompany(m_settings, m_company, CompanyFact::TokenEnd);
    if (token.isEmpty() || !isTokenAlive(expiry))
        return false;
    m_token = token;
    m_expiry = expiry;
    emit changed();
    return true;
}

void Session::accept(const QString &token, const QString &company)
{
    const QString expiry = tokenExpiry();
    const CompanyPlace place = placeOf(m_settings, company, CompanyFact::Token);
    // The token first: an old one must not be found with the new one's expiry.
    if (m_settings.WriteSecret(place.section, place.key, token))
        writeCompany(m_settings, company, CompanyFact::TokenEnd, expiry);
    if (company != m_company)
        return;
    m_token = token;
    m_expiry = expiry;
    emit changed();
}

void Session::drop(const QString &company)
{
    for (const CompanyFact fact : {CompanyFact::Token, CompanyFact::TokenEnd}) {
        const CompanyPlace place = placeOf(m_settings, company, fact);
        m_settings.DeleteKey(place.section, place.key);
    }
    tellOlderVersions(m_settings, company);
    if (company != m_company)
        return;
    m_expiry.clear();
    if (!std::exchange(m_token, {}).isEmpty())
        emit changed();
}

void Session::setAccess(const QString &thumbprint, const QString &organisationInn)
{
    settleOldSignIn(m_settings, m_company, {}); // this one is the company's own
    m_thumbprint = thumbprint;
    m_organisationInn = organisationInn;
    writeCompany(m_settings, m_company, CompanyFact::Certificate, thumbprint);
    writeCompany(m_settings, m_company, CompanyFact::Organisation, organisationInn);
}

bool Session::isOwnerUnchecked() const
{
    return isSignInUnchecked(m_settings, m_company);
}

void Session::checkOwner(const QString &certificateInn)
{
    if (settleOldSignIn(m_settings, m_company, certificateInn))
        readAgain();
}
