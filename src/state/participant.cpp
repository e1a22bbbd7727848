/*
 * Two INNs are kept apart here: m_inn is what was typed, and m_company is the one under which
 * names and signers are stored. setInn() passes an INN that CheckINN accepts on to workFor(),
 * which changes the company; any other INN leaves company and name as they are.
 */
#include "participant.h"

#include "check_digits.h"
#include "company_record.h"
#include "settings.h"
#include "text.h"

Participant::Participant(Settings &settings, QObject *parent)
    : QObject(parent)
    , m_settings(settings)
    , m_inn(lastCompany(settings))
{
    // Without a valid INN m_company stays empty, and the name is read under that empty INN.
    if (isValid()) {
        m_company = m_inn;
        enterCompany(settings, m_company);
    }
    m_userName = readCompany(settings, m_company, CompanyFact::Name);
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
    if (CheckINN(trimmed)) {
        workFor(trimmed);
        return;
    }
    m_inn = trimmed;
    emit changed();
}

void Participant::workFor(const QString &inn)
{
    // Both are compared, since m_inn may hold a half-typed INN while the company is still this
    // one; then only changed() follows.
    if (inn == m_inn && inn == m_company)
        return;
    m_inn = inn;
    const QString before = m_company;
    if (inn != before) {
        // Has to come before m_company changes, because store() writes under it.
        if (!before.isEmpty())
            store();
        m_company = inn;
        enterCompany(m_settings, inn);
        const QString known = readCompany(m_settings, inn, CompanyFact::Name);
        // A name typed before the first INN is that company's.
        if (!before.isEmpty() || !known.isEmpty())
            m_userName = known;
    }
    // The signals come last, so that slots find INN, company and name in agreement.
    emit changed();
    if (inn != before)
        emit anotherCompany(before);
}

void Participant::setUserName(const QString &name)
{
    if (name == m_userName)
        return;
    m_userName = name;
    emit changed();
}

QString Participant::nameOf(const QString &inn) const
{
    // The present company's name may have been edited and not stored yet.
    const QString name =
        inn == m_company ? m_userName : readCompany(m_settings, inn, CompanyFact::Name);
    return trimmedView(name).isEmpty() ? "ИНН " + inn : "«" + trimmedText(name) + "»";
}

QString Participant::signedFor() const
{
    if (!haveSeveralWorked(m_settings))
        return {};
    const QString name = trimmedText(m_userName);
    return "за " + (name.isEmpty() ? QString() : name + ", ") + "ИНН " + m_company;
}

void Participant::store()
{
    if (readCompany(m_settings, m_company, CompanyFact::Name) != m_userName)
        writeCompany(m_settings, m_company, CompanyFact::Name, m_userName);
}

QString Participant::person() const
{
    return readCompany(m_settings, m_company, CompanyFact::Signer);
}

void Participant::setPerson(const QString &name)
{
    writeCompany(m_settings, m_company, CompanyFact::Signer, name);
}
