#pragma once

#include "workbench_group.h"

#include <optional>

class CardTable;
class CardTablePane;
class CatalogueClient;
class QWidget;

/// Makes the composed cards ready to be sent: puts them right, leaves out those with faults and
/// gets GTINs for the rest. The user decides at each step.
class TableFeed
{
public:
    TableFeed(QWidget &window, CatalogueClient &client, const WorkbenchGroup &group,
              CardTablePane &pane);

    /// The cards to send; none when it came to nothing, and the user knows why.
    QVector<CatalogueCard> PrepareFeed();

private:
    bool putRight(QVector<CatalogueCard> &cards);
    bool getGtins();
    QVector<CatalogueCard> soundCards() const;

    QWidget &m_window;
    CatalogueClient &m_client;
    const WorkbenchGroup &m_group;
    CardTablePane &m_pane;
    CardTable &m_table;
};

/// Whether the catalogue gives a GTIN to the card.
bool takesGtin(const CatalogueCard &card);
