#pragma once

#include "card_reading.h"

#include <functional>

// A moderated card is published by the participant's signature over a document that the catalogue
// makes of it.

struct Publication {
    int published = 0;
    QStringList answers = {}; ///< of the catalogue and the signer, a line a batch
    QString message = {};     ///< the outcome, for the user
    bool isStopped = false;   ///< before all cards had their turn
    /// A batch failed, and the user may want to stop here.
    QString question = {};
    QVector<ListedCard> left = {};       ///< that had no turn
    QHash<QString, QString> faults = {}; ///< why cards aren't published, or may not be, by GTIN
};

/// Publishes the cards in batches until one fails. `goesOn` is told how many are done, and ends the
/// run with false.
Publication publishCards(CatalogueClient &client, const QVector<ListedCard> &cards,
                         const std::function<bool(int done)> &goesOn);

/// What to tell the user of a run that was to publish so many.
QString publicationOutcome(int published, int wanted, const QStringList &answers);

/// One card, with all that the catalogue says to it.
Publication publishCard(CatalogueClient &client, const QString &gtin);
