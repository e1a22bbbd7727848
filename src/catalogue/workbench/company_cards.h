#pragma once

#include "card_reading.h"
#include "fields_owner.h"

#include <QHash>
#include <QStringList>

class CardEditor;
class CardTablePane;
class SettingsPage;

/// Lets companies take turns at the workbench. The next one may go on with the cards, but what the
/// catalogue has given to one company, or told it of them, waits here until that one comes back.
class CompanyCards
{
public:
    CompanyCards(CardEditor &editor, CardTablePane &pane, SettingsPage &settings);

    /// The cards lose what they have of the company before.
    void putAside();
    /// They get back what they had when the company worked here last, unless they have become other
    /// goods since.
    void bringBack(const QString &company);

private:
    struct Kept {
        QHash<int, CatalogueCard> cards = {}; ///< of the table, by their keys
        QVector<ListedCard> listed = {};
        FieldsOwner fields = {};
        CatalogueCard card = {}; ///< in the fields
        QStringList gtins = {};  ///< for new cards
        QString feedId = {};
        bool isUnsaved = false;
    };

    void changeRows(const QHash<int, CatalogueCard> &own);
    void changeFields(const Kept &own);

    CardEditor &m_editor;
    CardTablePane &m_pane;
    SettingsPage &m_settings;
    QHash<QString, Kept> m_kept; ///< by INN
};
