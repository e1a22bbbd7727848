#include "participant.h"

#include "check_digits.h"
#include "settings.h"
#include "text.h"

Participant::Participant(const Settings &settings, QObject *parent)
    : QObject(parent)
    , m_inn(trimmedText(settings.ReadString("Ovner", "INN")))
    , m_userName(settings.ReadString("Ovner", "User"))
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
