#pragma once

#include "catalogue_client.h"
#include "workbench_group.h"

#include <functional>

// The participant's cards out of the catalogue.

/// A card as the list of the catalogue has it.
struct ListedCard {
    QString gtin = {};
    QString name = {};
    QString brand = {};
    QString status = {};         ///< in words
    QString detailedStatus = {}; ///< in words
    QString goodId = {};
    QString date = {}; ///< of the last change
    QString time = {};
    QString reason = {}; ///< why it couldn't be signed
};

// Statuses in words. A card may have several of them.
inline const QString Draft = QStringLiteral("Черновик");
inline const QString WantsChanges = QStringLiteral("Требует изменений");
inline const QString WaitsForSignature = QStringLiteral("Ожидает подписания");
inline const QString Published = QStringLiteral("Опубликована");
inline const QString Archived = QStringLiteral("В архиве");

bool mayBeModerated(const ListedCard &card);
bool mayBeSigned(const ListedCard &card);

struct CardListing {
    QVector<ListedCard> cards;
    QString message = {}; ///< of what went wrong; cards may have come all the same
    bool tooMany = false; ///< the period has more cards than the catalogue gives
    bool isAnswered = false;
};

/// Told how much is done of how much; false stops the reading.
using ReadingProgress = std::function<bool(int done, int total)>;

/// All cards of the group in the period, page by page.
CardListing listCards(CatalogueClient &client, const CatalogueClient::CardListQuery &query,
                      const WorkbenchGroup &group, const ReadingProgress &progress);

/// The status word of a card in the list, or those of all its codes.
QString listedStatus(const QString &codes, bool all = false);

struct ReadCards {
    QVector<CatalogueCard> cards; ///< one for each that was asked for, in that order
    int unread = 0;               ///< how many of them the catalogue didn't tell
};
/// Everything that the catalogue knows of the cards, `batch` of them a request.
ReadCards readCards(CatalogueClient &client, const QVector<ListedCard> &listed,
                    const WorkbenchGroup &group, int batch, const ReadingProgress &progress);

struct OneCard {
    std::optional<CatalogueCard> card;
    QString message = {}; ///< why there is none, for the user
};
enum class Whose { Own, Anybodys };
OneCard readOneCard(CatalogueClient &client, const QString &gtin, const WorkbenchGroup &group,
                    Whose whose);
