#pragma once

#include "dialogs.h"
#include "workbench_group.h"

/// Whose the editor's fields are. What is typed into them changes that card and no other.
struct FieldsOwner {
    enum Kind {
        NewCard,
        TableCard, ///< which the catalogue may have as well
        SentCard   ///< only the catalogue has it, or may have
    };
    Kind kind = NewCard;
    int key = 0;             ///< of the table's card
    CatalogueCard card = {}; ///< as it stands there, or as the new one began
    bool isBlank = false;    ///< the new one began with nothing that the user wants to keep

    /// Whether the fields say something else; which GTIN they have doesn't count.
    bool isChangedBy(CatalogueCard fields) const;
    /// What stands above the fields: "Карточка товара: новая".
    QString title(CardKind fields) const;
};

/// What to ask before the card goes that the fields hold now.
struct OwnerQuestion {
    QString name = {}; ///< of the card that would be replaced; "" for none
    QString gtin = {};
    bool repeats = false;     ///< a technical card that the catalogue has would be there twice
    bool isCorrected = false; ///< the card before can take the new values
    /// But the catalogue keeps its brand and category, and one of these was changed.
    bool isPartlyCorrected = false;

    bool isNeeded() const { return repeats || !name.isEmpty(); }
};

enum class OwnerAnswer { Same, Another, Cancel };
OwnerAnswer askWhose(QWidget *asking, const OwnerQuestion &question);
