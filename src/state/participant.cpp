#include "participant.h"

#include "check_digits.h"
#include "settings.h"
#include "text.h"

namespace
{
const QString ownerSection = "Ovner";
const QString innKey = "INN";
const QString userKey = "User";
const QString personKey = "Person";
} // namespace

Participant::Participant(Settings &settings, QObject *parent)
    : QObject(parent)
    , m_settings(settings)
    , m_inn(trimmedText(settings.ReadString(ownerSection, innKey)))
    , m_userName(settings.ReadString(ownerSection, userKey))
{
}

bool Participant::isValid() const
{
    return CheckINN(m_inn);
}

void Participant::setInn(const QString &inn)
{
    const QString trimmed = trimmedText(inn);
    if (trimmed == m_inn)
        return;
    m_inn = trimmed;
    emit changed();
}

void Participant::setUserName(const QString &name)
{
    if (name == m_userName)
        return;
    m_userName = name;
    emit changed();
}

void Participant::store()
{
    m_settings.WriteString(ownerSection, innKey, m_inn);
    m_settings.WriteString(ownerSection, userKey, m_userName);
}

QString Participant::person() const
{
    return m_settings.ReadString(ownerSection, personKey);
}

void Participant::setPerson(const QString &name)
{
    m_settings.WriteString(ownerSection, personKey, name);
}
