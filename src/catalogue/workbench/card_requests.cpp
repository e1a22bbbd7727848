/*
 * Fetches cards from the catalogue and hands them to the table pane. readListing() asks for the
 * list of the chosen period and status, and both click handlers use it: one shows the list, the
 * other matches it with the composed cards. readAttributes() goes further and turns listed cards
 * into whole, composed ones. Each request runs under a Busy in a scope of its own, which ends
 * before the outcome is shown to the user.
 */
#include "card_requests.h"

#include "busy.h"
#include "card_table_pane.h"
#include "dialogs.h"
#include "goods_list_export.h"
#include "order_check.h"
#include "settings_page.h"

#include <QComboBox>

namespace
{
/// As the catalogue's query has the choice of "cbStatusNK".
QString statusCode(int choice)
{
    // value() gives a default string for an index out of range, such as the -1 of a box with
    // nothing chosen, where at() would fail.
    return QStringList{"", "published", "draft", "archived"}.value(choice);
}
} // namespace

CardRequests::CardRequests(QWidget &window, ProgramState &state, CatalogueClient &client,
                           const WorkbenchGroup &group, CardTablePane &pane,
                           const SettingsPage &settings, const QComboBox &statuses)
    : QObject(&window)
    , m_window(window)
    , m_state(state)
    , m_client(client)
    , m_group(group)
    , m_pane(pane)
    , m_table(pane.table())
    , m_settings(settings)
    , m_statuses(statuses)
{
}

CardListing CardRequests::readListing()
{
    CardListing listing;
    {
        Busy busy(&m_window);
        busy.allowStop("ПРЕРВАТЬ");
        const WorkbenchSettings settings = m_settings.values();
        listing =
            listCards(m_client, {settings.from, settings.to, statusCode(m_statuses.currentIndex())},
                      m_group, [&](int done, int total) {
                          busy.progress("Запрос карточек", done, total);
                          // The answer tells whether to go on: it turns false once the user has
                          // asked to stop.
                          return !busy.stopRequested();
                      });
    }
    if (!listing.message.isEmpty())
        showMessage(&m_window, listing.message);
    if (listing.tooMany)
        emit periodWanted();
    return listing;
}

void CardRequests::sbGetAllClick()
{
    if (m_table.isComposed() && m_table.count() > 0 &&
        !confirmed(&m_window, QString(8, u' ') +
                                  "Вы уверены, что хотите запросить карточки из НК?\r\nТабличная "
                                  "часть будет очищена и заполнена карточками из каталога."))
        return;
    if (!m_pane.mayLoseCards())
        return;
    m_pane.showProtocol({});
    const CardListing listing = readListing();
    // Without an answer the shown cards stay and answered() isn't emitted. An answer with no cards
    // leaves the table as it was too, but does emit it.
    if (!listing.isAnswered)
        return;
    if (!listing.cards.isEmpty())
        m_pane.showListed(listing.cards);
    else if (listing.message.isEmpty())
        showMessage(&m_window, "У Вас нет карточек в статусе: " + m_statuses.currentText());
    emit answered();
}

void CardRequests::readAttributes(const QVector<ListedCard> &listed)
{
    ReadCards read;
    {
        Busy busy(&m_window);
        busy.allowStop("ПРЕРВАТЬ");
        read = readCards(m_client, listed, m_group, m_settings.values().batch,
                         [&](int done, int total) {
                             busy.progress("Запрос реквизитов карточек", done, total);
                             return !busy.stopRequested();
                         });
    }
    // Unread cards are counted among read.cards, so equal numbers mean that nothing came; 0 of 0
    // ends here too. With 3 unread of 10, all 10 are shown and the last message tells of the 3.
    if (read.unread == read.cards.size()) {
        showMessage(&m_window, "Реквизиты карточек не получены. Попробуйте позже");
        return;
    }
    m_pane.showComposed(read.cards);
    const QString failure = exportToGoodsList(m_state, read.cards, m_group);
    if (!failure.isEmpty())
        showError(&m_window, failure);
    if (read.unread > 0)
        showMessage(&m_window,
                    QString("Реквизиты не получены для карточек: %1 из %2. Их нельзя отправить, "
                            "пока они не будут запрошены снова")
                        .arg(read.unread)
                        .arg(read.cards.size()));
}

std::optional<CatalogueCard> CardRequests::readCard(const QString &gtin, Whose whose)
{
    OneCard read;
    {
        const Busy busy(&m_window);
        read = readOneCard(m_client, gtin, m_group, whose);
    }
    if (!read.card)
        showMessage(&m_window, read.message);
    return read.card;
}

void CardRequests::sbPereborClick()
{
    const CardListing listing = readListing();
    // Matching works on this copy, so the table is untouched until something has matched.
    QVector<CatalogueCard> cards = m_table.cards();
    if (cards.isEmpty() || matchWithCatalogue(cards, listing.cards) == 0)
        return;
    m_pane.showComposed(cards);
    // Has to come after showing the cards: CardTable::showComposed() clears the mark of unsaved
    // changes.
    m_table.setUnsaved(true);
}
