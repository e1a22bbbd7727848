#pragma once

#include <QDateTime>
#include <QObject>

class Settings;

/// When a token given now ends, as the settings store it: all of them live ten hours.
QString tokenExpiry();
/// Whether a stored expiry lies ahead. One that can't be read has passed.
bool isTokenAlive(const QString &expiry);

/// The operator token, which opens the monitoring API, the EDO Lite API and the national catalogue
/// for ten hours, and what gets a new one. Each company has its own. Whoever depends on it listens
/// to changed().
class Session : public QObject
{
    Q_OBJECT

public:
    explicit Session(Settings &settings, QObject *parent = nullptr);

    /// Whose sign-in this is, by INN; "" before there is one. Another company brings its own.
    const QString &company() const { return m_company; }
    void setCompany(const QString &inn);

    const QString &TokenGISMT() const { return m_token; }
    /// "dd.mm.yyyy hh:nn:00"
    const QString &TokenGISMTDate() const { return m_expiry; }
    /// A token is held and has not expired.
    bool TokenValid() const;

    /// Takes the stored token. False when there is none or it has expired.
    bool restore();
    /// Takes a new token for ten hours from now and stores it.
    void accept(const QString &token) { accept(token, m_company); }
    /// Forgets the token, the stored one too.
    void drop() { drop(m_company); }
    // The same for a sign-in that has begun for this company and may end in another one's time.
    void accept(const QString &token, const QString &company);
    void drop(const QString &company);

    /// The certificate that has signed in for the company; "" until the exchange is set up. Another
    /// copy of the program may sign in with another one.
    const QString &thumbprint() const { return m_thumbprint; }
    /// The organisation that the certificate's owner signs in for; "" when for his own.
    const QString &organisationInn() const { return m_organisationInn; }
    void setAccess(const QString &thumbprint, const QString &organisationInn);

    /// An older version may have stored another company's sign-in as this one's. Whoever can read
    /// certificates tells which INN the company's own bears, "" for none.
    bool isOwnerUnchecked() const;
    void checkOwner(const QString &certificateInn);

signals:
    void changed();

private:
    void readAgain();
    void readAccess();

    Settings &m_settings;
    QString m_company;
    QString m_thumbprint;
    QString m_organisationInn;
    QString m_token;
    QString m_expiry;
};
