#pragma once

#include "scanned_code.h"

class Settings;

/// How the scanners were set up last: what the settings file holds of them.
class ScannerSettings
{
public:
    explicit ScannerSettings(Settings &settings);

    ScanMode mode() const;
    void setMode(ScanMode mode);

    /// Whether a serial scanner is opened when the program starts, and its port.
    bool usesPort() const;
    QString port() const;
    void setPort(const QString &port);
    void forgetPort();

    /// Where phones connect to.
    struct PhoneLink {
        QString address;
        QString port;
        bool isKeyboard = false; ///< the codes are typed into the window in front
    };
    bool usesPhones() const;
    PhoneLink phoneLink() const;
    void setPhoneLink(const PhoneLink &link);
    void stopUsingPhones(); ///< address and port are offered again

    /// The addresses of the phones that may connect.
    QStringList knownPhones() const;
    void setKnownPhones(const QStringList &addresses);

private:
    Settings &m_settings;
};
