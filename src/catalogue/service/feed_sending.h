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

/// How far the catalogue is with a feed; "" when there is nothing to say. Errors of a rejected one
/// go into the journal too.
QString feedStatusMessage(CatalogueClient &client, const QString &feedId);
