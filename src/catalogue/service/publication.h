#pragma once

#include <QStringList>

#include <functional>

class CatalogueClient;

// A moderated card is published by the participant's signature over a document that the catalogue
// makes of it.

struct Publication {
    int published = 0;
    QStringList answers = {}; ///< of the catalogue and the signer, a line a batch
    QString message = {};     ///< the outcome, for the user
};

/// Publishes the cards in batches. `goesOn` is told how many are done, `asksOn` what went wrong
/// with a batch; each ends the run with false.
Publication publishCards(CatalogueClient &client, const QStringList &gtins,
                         const std::function<bool(int done)> &goesOn,
                         const std::function<bool(const QString &question)> &asksOn);

/// One card, with all that the catalogue says to it.
Publication publishCard(CatalogueClient &client, const QString &gtin);
