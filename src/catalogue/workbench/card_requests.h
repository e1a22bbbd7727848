#pragma once

#include "card_reading.h"

#include <QObject>

class CardTable;
class CardTablePane;
class QComboBox;
class SettingsPage;
struct ProgramState;

/// Brings cards out of the catalogue: its list into the table, and whole cards.
class CardRequests : public QObject
{
    Q_OBJECT

public:
    /// The box has the statuses that cards are asked for by.
    CardRequests(QWidget &window, ProgramState &state, CatalogueClient &client,
                 const WorkbenchGroup &group, CardTablePane &pane, const SettingsPage &settings,
                 const QComboBox &statuses);

    void sbGetAllClick();
    void readAttributes(const QVector<ListedCard> &listed);
    /// Tells the user why it doesn't come.
    std::optional<CatalogueCard> readCard(const QString &gtin, Whose whose);
    /// The composed cards of an order get what the catalogue has of the same goods.
    void sbPereborClick();

signals:
    void answered();     ///< the table has what the catalogue lists
    void periodWanted(); ///< the present one has more cards than the catalogue gives

private:
    CardListing readListing();

    QWidget &m_window;
    ProgramState &m_state;
    CatalogueClient &m_client;
    const WorkbenchGroup &m_group;
    CardTablePane &m_pane;
    CardTable &m_table; ///< of the pane
    const SettingsPage &m_settings;
    const QComboBox &m_statuses;
};
