#include "company_change.h"

#include "activity.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"

CompanyChange::CompanyChange(OperatorExchange &exchange, QObject *parent)
    : QObject(parent)
    , m_exchange(exchange)
{
    connect(&exchange.state().participant, &Participant::anotherCompany, this,
            &CompanyChange::companyChanged);
}

std::function<void()> CompanyChange::add(const Part &part)
{
    m_parts.push_back({part});
    return [this, i = m_parts.size() - 1] {
        m_parts[i].owner = m_exchange.state().participant.company();
    };
}

void CompanyChange::companyChanged(const QString &before)
{
    // What it has signed is its own, whoever has filled the table. And the first company owns what
    // stood there before it.
    const bool hasSigned = m_signatures != m_exchange.signatures();
    m_signatures = m_exchange.signatures();
    for (OwnedPart &part : m_parts) {
        if (part.owner.isEmpty())
            part.owner = m_exchange.state().participant.company();
        else if (hasSigned)
            part.owner = before;
    }
    // A sign-in has more to tell first. A command that waits for the new company doesn't come
    // first.
    if (Activity::instance().isRunning())
        Activity::instance().whenIdle(this, [this] { ask(); });
    else
        ask();
}

void CompanyChange::ask()
{
    const Participant &participant = m_exchange.state().participant;
    const auto isAnothers = [&participant](const OwnedPart &part) {
        return part.owner != participant.company() && part.isFilled();
    };
    QStringList others;
    for (const OwnedPart &part : m_parts) {
        if (isAnothers(part))
            others << participant.nameOf(part.owner);
    }
    others.removeDuplicates();
    if (others.isEmpty())
        return;
    // Over the window where the user is, the main one or the operator's: it must not go behind.
    const QMessageBox::StandardButton answer = Dialogs::instance().message(
        nullptr, {.icon = QMessageBox::Question,
                  .text = "Таблицы и поля заполнены при работе за " + others.join(" и ") +
                          ". Оставить их для " + participant.nameOf(participant.company()) + "?",
                  .buttons = QMessageBox::Yes | QMessageBox::No,
                  .captions = {{QMessageBox::Yes, "Оставить"}, {QMessageBox::No, "Очистить"}},
                  .defaultButton = QMessageBox::Yes,
                  .escapeButton = QMessageBox::Yes});
    if (answer != QMessageBox::No)
        return;
    for (const OwnedPart &part : m_parts) {
        if (isAnothers(part) && part.mayBeEmptied())
            part.empty();
    }
}
