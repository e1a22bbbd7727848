#include "name_by_inn.h"

#include "busy.h"
#include "check_digits.h"
#include "company_lookup.h"
#include "document_fields.h"
#include "text.h"

#include <QLineEdit>

#include <optional>

NameByInn::NameByInn(CompanyLookup &companies, QLineEdit *inn, QLineEdit *name,
                     DocumentFields *fields)
    : QObject(name)
    , m_companies(companies)
    , m_inn(inn)
    , m_name(name)
    , m_fields(fields)
{
    for (const QLineEdit *field : {inn, name})
        connect(field, &QLineEdit::textChanged, this, [this] {
            if (m_inn->text() != m_askedInn || m_name->text() != m_nameBefore)
                drop();
        });
}

void NameByInn::ask()
{
    if (m_question && m_inn->text() == m_askedInn)
        return;
    drop();
    m_askedInn = m_inn->text();
    m_nameBefore = m_name->text();
    const QString inn = trimmedText(m_askedInn);
    if (!CheckINN(inn))
        return;
    m_question = std::make_unique<QObject>();
    m_companies.findBehind(inn, m_question.get(), [this](const QString &name) {
        m_question.release()->deleteLater(); // its answer is just being told
        show(name);
    });
}

void NameByInn::settle()
{
    if (!m_question)
        return;
    drop();
    const Busy busy(m_name->window());
    show(m_companies.SearchNameFromINN(trimmedText(m_askedInn)));
}

void NameByInn::show(const QString &name)
{
    if (name.isEmpty())
        return;
    std::optional<DocumentFields::ByProgram> byProgram;
    if (m_fields && !m_fields->isTyped(m_inn)) // the document has gone meanwhile
        byProgram.emplace(*m_fields);
    m_name->setText(name);
    if (m_name->hasFocus())
        m_name->selectAll(); // whoever is about to type a name replaces this one, as after Tab
    emit found();
}
