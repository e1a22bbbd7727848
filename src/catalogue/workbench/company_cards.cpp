#include "company_cards.h"

#include "card_editor.h"
#include "card_table_pane.h"
#include "settings_page.h"

using namespace CardFields;

CompanyCards::CompanyCards(CardEditor &editor, CardTablePane &pane, SettingsPage &settings)
    : m_editor(editor)
    , m_pane(pane)
    , m_settings(settings)
{
}

void CompanyCards::putAside()
{
    const CardTable &table = m_pane.table();
    Kept kept{.listed = table.listed(),
              .fields = m_editor.owner(),
              .gtins = m_editor.offeredGtins(),
              .feedId = m_settings.feedId(),
              .isUnsaved = table.hasUnsaved()};
    for (int card = 0; card < table.cards().size(); ++card)
        kept.cards.insert(table.keyOf(card), table.cards().at(card));
    kept.fields.card = m_editor.wholeCard(); // a new card may have got its GTIN since
    m_kept.insert(table.company(), kept);

    if (!table.isComposed())
        m_pane.showListed({});
    m_pane.showProtocol({});
    m_settings.setFeedId({});
    m_editor.offerGtins({});
    changeRows({});
    changeFields({});
}

void CompanyCards::bringBack(const QString &company)
{
    CardTable &table = m_pane.table();
    table.setCompany(company);
    if (!m_kept.contains(company))
        return; // its first turn
    const Kept own = m_kept.take(company);
    if (table.count() == 0 && !own.listed.isEmpty())
        m_pane.showListed(own.listed);
    m_settings.setFeedId(own.feedId);
    changeRows(own.cards);
    table.setUnsaved(table.hasUnsaved() || own.isUnsaved);
    changeFields(own.fields);
    m_editor.offerGtins(own.gtins);
}

void CompanyCards::changeRows(const QHash<int, CatalogueCard> &own)
{
    CardTable &table = m_pane.table();
    QVector<CatalogueCard> cards = table.cards();
    for (int i = 0; i < cards.size(); ++i) {
        const CatalogueCard card = own.value(table.keyOf(i));
        cards[i].takeNumbers(card[Name] == cards.at(i)[Name] ? card : CatalogueCard());
    }
    const bool wasUnsaved = table.hasUnsaved();
    m_pane.changeCards(cards);
    table.setUnsaved(wasUnsaved); // the user has changed nothing
}

void CompanyCards::changeFields(const FieldsOwner &own)
{
    const CardTable &table = m_pane.table();
    const FieldsOwner &now = m_editor.owner();
    const int row = now.kind == FieldsOwner::TableCard ? table.cardWith(now.key) : -1;
    if (row >= 0)
        m_editor.setNumbers(table.cards().at(row), FieldsOwner::TableCard);
    else if (own.kind != FieldsOwner::TableCard && own.card[Name] == m_editor.wholeCard()[Name])
        m_editor.setNumbers(own.card, own.kind);
    else
        m_editor.setNumbers({}, FieldsOwner::NewCard);
}
