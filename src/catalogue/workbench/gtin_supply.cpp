#include "gtin_supply.h"

#include "busy.h"
#include "card_editor.h"
#include "card_table_pane.h"
#include "dialogs.h"
#include "gtin_generation.h"
#include "marking_code.h"
#include "program_state.h"
#include "row_editing.h"
#include "sent_cards.h"
#include "table_feed.h"
#include "workbench_settings.h"

#include <QSet>

using namespace CardFields;

GtinSupply::GtinSupply(QWidget &window, ProgramState &state, CatalogueClient &client,
                       CardEditor &editor, RowEditing &rows, CardTablePane &pane,
                       const SentCards &sent)
    : QObject(&window)
    , m_window(window)
    , m_state(state)
    , m_client(client)
    , m_editor(editor)
    , m_rows(rows)
    , m_pane(pane)
    , m_sentCards(sent)
{
    connect(&editor, &CardEditor::gtinWanted, this, [this] { sbGenerateGTINClick(GtinFor::This); });
    connect(&editor, &CardEditor::anotherGtinWanted, this,
            [this] { sbGenerateGTINClick(GtinFor::Another); });
    connect(&editor, &CardEditor::freeGtinsWanted, this, &GtinSupply::sbMyGtinClick);
}

void GtinSupply::sbGenerateGTINClick(GtinFor card)
{
    GivenGtins given;
    {
        const Busy busy(&m_window);
        given = generateGtin(m_client);
    }
    if (!given.gtins.isEmpty() && card == GtinFor::Another)
        m_editor.beginAnother(given.gtins);
    else if (!given.gtins.isEmpty())
        m_editor.offerGtins(given.gtins);
    if (!given.gtins.isEmpty() || given.technicalOnly)
        writeTechnicalOnly(m_state.settings, m_state.participant.inn(), given.technicalOnly);
    if (!given.message.isEmpty())
        showMessage(&m_window, given.message);
    if (given.technicalOnly && m_editor.owner().kind == FieldsOwner::NewCard)
        m_editor.setKind(CardKind::Technical);
}

void GtinSupply::sbMyGtinClick()
{
    GivenGtins given;
    {
        const Busy busy(&m_window);
        given = freeGtins(m_client);
    }
    if (!given.message.isEmpty())
        showMessage(&m_window, given.message);
    if (given.gtins.isEmpty())
        return;
    CardTable &table = m_pane.table();
    QSet<QString> used;
    for (const CatalogueCard &card : table.cards())
        used.insert(gtinOf(card[Gtin]));
    const auto removed = given.gtins.removeIf([&](const QString &gtin) {
        return used.contains(gtinOf(gtin)) || m_sentCards.isTaken(gtin);
    });
    if (given.gtins.isEmpty()) {
        showMessage(&m_window,
                    QString("Доступные ГТИН уже стоят в таблице, в сохранённых таблицах или "
                            "в отправленных карточках: %1. Сгенерируйте новый!")
                        .arg(removed));
        return;
    }
    for (int row = 0; row < table.cards().size() && !given.gtins.isEmpty(); ++row) {
        CatalogueCard card = table.cards().at(row);
        if (!takesGtin(card))
            continue;
        card.set(Gtin, given.gtins.takeFirst());
        table.setCard(row, card);
    }
    m_rows.showGivenGtin();
    // A row keeps the fields: only those without a GTIN were to be filled.
    if (m_editor.owner().kind == FieldsOwner::SentCard && !given.gtins.isEmpty())
        m_editor.beginAnother(given.gtins);
    else
        m_editor.offerGtins(given.gtins);
    m_pane.fitColumns();
}
