#pragma once

#include "json.h"
#include "workbench_group.h"

// The catalogue's JSON of a card, written and read by the group's description.

enum class FeedSource { Table, Editor };

/// Cards as one feed sends them, or why they can't go.
struct CardFeed {
    QByteArray body = {};
    QString fault = {}; ///< for the user; then there is no body
};
CardFeed cardFeed(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group,
                  FeedSource source, bool moderation);

/// A card of the catalogue's answer. What the answer doesn't have stays empty. A card that is read
/// alone has its full name and brand among the attributes, and keeps permits that have no date.
enum class CardAnswer { OneOfMany, Alone };
CatalogueCard readCard(const Json &answer, const WorkbenchGroup &group,
                       CardAnswer kind = CardAnswer::OneOfMany);
