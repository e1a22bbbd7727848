#pragma once

#include "feed_sending.h"
#include "sent_cards.h"
#include "table_feed.h"

#include <QObject>

#include <chrono>

class SettingsPage;
struct ListedCard;

/// All by which cards go into the catalogue: they are sent, their feed is followed, and listed
/// cards are moderated and signed. It asks the user first, and tells him how it went.
class CardSending : public QObject
{
    Q_OBJECT

public:
    CardSending(QWidget &window, CatalogueClient &client, const WorkbenchGroup &group,
                CardTablePane &pane, SettingsPage &settings, SentCards &sent);

    /// The card in the editor.
    void sendOneCard(const CatalogueCard &card, bool moderation);
    /// All composed cards, or those drafts of the catalogue that the filter leaves.
    void sendTable(bool moderation);
    void moderateCurrent();

    /// Those that had their turn, with the reasons of those that failed; none when it was stopped.
    QVector<ListedCard> signAll();
    void signCurrent();

    void showFeedStatus();
    /// The same after a pause, if there is a feed at all.
    void followFeed(std::chrono::milliseconds pause);

signals:
    /// The catalogue took the editor's card, or may have; what it thinks of it comes later.
    void oneCardSent(const CatalogueCard &card);
    /// Cards of the table may have got their GTINs.
    void tablePrepared();

private:
    FeedOutcome send(const QVector<CatalogueCard> &cards, FeedSource source, bool moderation);
    QString forCompany() const;
    QString repeatWarnings(const QVector<CatalogueCard> &cards) const;
    void feedSent(const FeedOutcome &outcome, const QVector<CatalogueCard> &sent,
                  std::chrono::milliseconds pause);
    void moderate(const QVector<ListedCard> &cards);

    QWidget &m_window;
    CatalogueClient &m_client;
    const WorkbenchGroup &m_group;
    CardTablePane &m_pane;
    CardTable &m_table; ///< of the pane
    SettingsPage &m_settings;
    TableFeed m_feed;
    SentCards &m_sentCards;
};
