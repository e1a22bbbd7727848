#include "scanner_settings.h"

#include "settings.h"

#include <algorithm>

namespace
{
const QString scannerSection = "Skaner";
const QString modeKey = "SkanerMode";
const QString usesPortKey = "UseCOMSkaner";
const QString portKey = "COM";
const QString usesPhonesKey = "UseAndroid";
const QString phoneAddressKey = "AndIP";
const QString phonePortKey = "AndPort";
const QString isKeyboardKey = "AndServer";
const QString knownPhonesKey = "AndPhones";
} // namespace

ScannerSettings::ScannerSettings(Settings &settings)
    : m_settings(settings)
{
}

ScanMode ScannerSettings::mode() const
{
    return ScanMode(
        std::clamp(m_settings.ReadInteger(scannerSection, modeKey), 0, int(ScanMode::Information)));
}

void ScannerSettings::setMode(ScanMode mode)
{
    m_settings.WriteInteger(scannerSection, modeKey, int(mode));
}

bool ScannerSettings::usesPort() const
{
    return m_settings.ReadInteger(scannerSection, usesPortKey) == 1;
}

QString ScannerSettings::port() const
{
    return m_settings.ReadString(scannerSection, portKey);
}

void ScannerSettings::setPort(const QString &port)
{
    m_settings.WriteInteger(scannerSection, usesPortKey, 1);
    m_settings.WriteString(scannerSection, portKey, port);
}

void ScannerSettings::forgetPort()
{
    m_settings.WriteInteger(scannerSection, usesPortKey, 0);
    m_settings.DeleteKey(scannerSection, portKey);
}

bool ScannerSettings::usesPhones() const
{
    return m_settings.ReadInteger(scannerSection, usesPhonesKey) == 1;
}

ScannerSettings::PhoneLink ScannerSettings::phoneLink() const
{
    return {m_settings.ReadString(scannerSection, phoneAddressKey, "0.0.0.0"),
            m_settings.ReadString(scannerSection, phonePortKey, "7778"),
            m_settings.ReadBool(scannerSection, isKeyboardKey)};
}

void ScannerSettings::setPhoneLink(const PhoneLink &link)
{
    m_settings.WriteInteger(scannerSection, usesPhonesKey, 1);
    m_settings.WriteBool(scannerSection, isKeyboardKey, link.isKeyboard);
    m_settings.WriteString(scannerSection, phoneAddressKey, link.address);
    m_settings.WriteString(scannerSection, phonePortKey, link.port);
}

void ScannerSettings::stopUsingPhones()
{
    m_settings.WriteInteger(scannerSection, usesPhonesKey, 0);
    m_settings.WriteBool(scannerSection, isKeyboardKey, false);
}

QStringList ScannerSettings::knownPhones() const
{
    return m_settings.ReadString(scannerSection, knownPhonesKey).split(u',', Qt::SkipEmptyParts);
}

void ScannerSettings::setKnownPhones(const QStringList &addresses)
{
    if (addresses.isEmpty())
        m_settings.DeleteKey(scannerSection, knownPhonesKey);
    else
        m_settings.WriteString(scannerSection, knownPhonesKey, addresses.join(u','));
}
