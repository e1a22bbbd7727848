#pragma once

#include <QStringList>

#include <functional>

class CatalogueClient;

/// GTINs that the catalogue gives to the participant for new cards.
struct GivenGtins {
    QStringList gtins = {};
    QString message = {}; ///< why there are none, or fewer than wanted, for the user
    /// The participant may only make technical cards, which need no GTIN.
    bool technicalOnly = false;
};

GivenGtins generateGtin(CatalogueClient &client);
/// Those given earlier that no card has yet.
GivenGtins freeGtins(CatalogueClient &client);

/// As many as a table lacks, in batches. What came before a failure is kept.
GivenGtins generateGtins(CatalogueClient &client, int count,
                         const std::function<bool(int done)> &goesOn);
