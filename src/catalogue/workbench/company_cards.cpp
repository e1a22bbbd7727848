#include "company_cards.h"

#include "card_editor.h"
#include "card_table_pane.h"
#include "settings_page.h"

#include <algorithm>

using namespace CardFields;

namespace
{
/// Names can be alike: the next company may have opened its own card of these goods.
bool isSameCard(CatalogueCard card, CatalogueCard other)
{
    card.takeNumbers({});
    other.takeNumbers({});
    return card == other;
}
} // namespace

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
              .card = m_editor.wholeCard(),
              .gtins = m_editor.offeredGtins(),
              .feedId = m_settings.feedId(),
              .isUnsaved = table.hasUnsaved()};
    for (int card = 0; card < table.cards().size(); ++card)
        kept.cards.insert(table.keyOf(card), table.cards().at(card));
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
    const bool haveStayed = std::any_of(own.cards.keyBegin(), own.cards.keyEnd(),
                                        [&table](int key) { return table.cardWith(key) >= 0; });
    table.setUnsaved(table.hasUnsaved() || (own.isUnsaved && haveStayed));
    changeFields(own);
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

void CompanyCards::changeFields(const Kept &own)
{
    const CardTable &table = m_pane.table();
    const FieldsOwner &now = m_editor.owner();
    const int row = now.kind == FieldsOwner::TableCard ? table.cardWith(now.key) : -1;
    const bool hasStayed = own.fields.kind != FieldsOwner::TableCard &&
                           (isSameCard(own.fields.card, now.card) || // and was perhaps typed into
                            isSameCard(own.card, m_editor.wholeCard()));
    if (row >= 0)
        m_editor.setNumbers(table.cards().at(row), FieldsOwner::TableCard);
    else if (hasStayed)
        m_editor.setNumbers(own.card, own.fields.kind);
    else
        m_editor.setNumbers({}, FieldsOwner::NewCard);
}
