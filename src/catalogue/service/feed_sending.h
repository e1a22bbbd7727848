#pragma once

#include "card_json.h"

#include <functional>

class CatalogueClient;

// Cards on their way into the catalogue: as a feed, or by their ids there.

/// What became of a feed, and what to tell the user of it.
struct FeedOutcome {
    QString feedId = {}; ///< "" when the catalogue didn't confirm any
    QString message = {};
    bool mayExist = false; ///< the cards may be there all the same
};

/// Sends the cards as drafts or to moderation, once. The feed's id goes into the journal
/// "feed.ini".
FeedOutcome sendCards(CatalogueClient &client, const QVector<CatalogueCard> &cards,
                      const WorkbenchGroup &group, FeedSource source, bool moderation);

/// Puts one card of the catalogue to moderation.
QString moderateCard(CatalogueClient &client, const QString &goodId);

/// Does so with many. `goesOn` is told how many are done and stops the run with false.
QString moderateCards(CatalogueClient &client, const QStringList &goodIds,
                      const std::function<bool(int done)> &goesOn);

struct FeedStatus {
    QString message;                ///< for the user; "" when there is nothing to say
    QHash<QString, QString> faults; ///< what the moderator wants changed, by GTIN
};
/// How far the catalogue is with a feed. Errors of a rejected one go into the journal too.
FeedStatus feedStatus(CatalogueClient &client, const QString &feedId);
