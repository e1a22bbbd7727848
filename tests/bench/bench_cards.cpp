#include "bench_cards.h"

#include "card_json.h"
#include "catalogue_client.h"
#include "json.h"
#include "measure.h"

namespace
{
constexpr int cardCount = 10000;

/// Every attribute filled, some with what JSON has to escape.
QVector<CatalogueCard> makeCards(const WorkbenchGroup &group)
{
    QVector<CatalogueCard> cards;
    for (int i = 0; i < cardCount; ++i) {
        CatalogueCard card;
        for (const TableColumn &column : group.columns(card)) {
            if (!column.field.isEmpty())
                card.set(column.field, QString("Значение \"%1\"").arg(i));
        }
        card.set(CardFields::GoodId, {});
        card.set(CardFields::Kind, cardKindText(CardKind::Unit));
        card.set(CardFields::DeclarationDate, "05.03.2024");
        card.set(CardFields::CertificateDate, "05.03.2024");
        cards << card;
    }
    return cards;
}
} // namespace

int benchCards()
{
    int broken = 0;
    for (const WorkbenchGroup &group : workbenchGroups()) {
        const QVector<CatalogueCard> cards = makeCards(group);
        std::vector<Json> feeds;
        for (int from = 0; from < cardCount; from += group.mostCards)
            feeds.push_back(*parseJson(
                cardFeed(cards.mid(from, group.mostCards), group, FeedSource::Table, true).body));
        const auto prepare = [&] {
            return milliseconds([&] {
                for (int from = 0; from < cardCount; from += group.mostCards)
                    cardFeed(cards.mid(from, group.mostCards), group, FeedSource::Table, true);
            });
        };
        const auto write = [&] {
            return milliseconds([&] {
                for (const Json &feed : feeds)
                    toBytes(feed);
            });
        };
        // Groups whose lists decide which attributes a card has look more up for each that is
        // written.
        const double limit = group.key == "tires" || group.key == "lp" ? 3 : 4;
        broken += !compare("Feeds of cards, " + group.key + " / writing their JSON", limit, prepare,
                           write);
    }
    return broken;
}
