#pragma once

#include "feed_sending.h"
#include "table_feed.h"

#include <QObject>

#include <chrono>

class SettingsPage;

/// All by which cards go into the catalogue: they are sent, their feed is followed, and listed
/// cards are moderated and signed. It asks the user and tells him how it went.
class CardSending : public QObject
{
    Q_OBJECT

public:
    CardSending(QWidget &window, CatalogueClient &client, const WorkbenchGroup &group,
                CardTablePane &pane, SettingsPage &settings);

    /// The card in the editor.
    void sendOneCard(const CatalogueCard &card, bool moderation);
    /// All composed cards, or those drafts of the catalogue that the filter leaves.
    void sendTable(bool moderation);
    void moderateCurrent();

    /// False when some cards didn't have their turn.
    bool signAll();
    void signCurrent();

    void showFeedStatus();
    /// The same after a pause, if there is a feed at all.
    void followFeed(std::chrono::milliseconds pause);

signals:
    /// Cards of the table may have got their GTINs.
    void tablePrepared();

private:
    void feedSent(const FeedOutcome &outcome, const QVector<CatalogueCard> &sent,
                  std::chrono::milliseconds pause);
    void moderateListed();

    QWidget &m_window;
    CatalogueClient &m_client;
    const WorkbenchGroup &m_group;
    CardTablePane &m_pane;
    CardTable &m_table; ///< of the pane
    SettingsPage &m_settings;
    TableFeed m_feed;
    bool m_wasSent = false;   ///< the table as it is, or it may have been
    CatalogueCard m_sentCard; ///< the last one that went out of the editor
};
