#pragma once

#include <QDateTime>
#include <QObject>

class Settings;

/// When a token given now ends, as the settings store it: all of them live ten hours.
QString tokenExpiry();
/// Whether a stored expiry lies ahead. One that can't be read has passed.
bool isTokenAlive(const QString &expiry);

/// The operator token, which opens the monitoring API, the EDO Lite API and the national catalogue
/// for ten hours. Whoever depends on it listens to changed().
class Session : public QObject
{
    Q_OBJECT

public:
    explicit Session(Settings &settings, QObject *parent = nullptr);

    const QString &TokenGISMT() const { return m_token; }
    /// "dd.mm.yyyy hh:nn:00"
    const QString &TokenGISMTDate() const { return m_expiry; }
    /// A token is held and has not expired.
    bool TokenValid() const;

    /// Takes the stored token. False when there is none or it has expired.
    bool restore();
    /// Takes a new token for ten hours from now and stores it.
    void accept(const QString &token);
    /// Forgets the token, the stored one too.
    void drop();

    /// The certificate that signs in; "" until the exchange is set up.
    QString thumbprint() const;
    /// The organisation that the certificate's owner signs in for; "" when for his own.
    QString organisationInn() const;
    void setAccess(const QString &thumbprint, const QString &organisationInn);

signals:
    void changed();

private:
    Settings &m_settings;
    QString m_token;
    QString m_expiry;
};
