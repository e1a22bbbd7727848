#pragma once

#include "card_table.h"

class CardEditor;
class CardTablePane;

/// The way of cards between the table and the editor's fields.
class RowEditing : public QObject
{
    Q_OBJECT

public:
    RowEditing(QWidget &window, const WorkbenchGroup &group, CardEditor &editor,
               CardTablePane &pane);

    /// The place in the table of the card that the fields are; -1 for none.
    int editedRow() const;
    /// What is typed and stands nowhere yet goes only when the user agrees.
    bool mayLeaveCard();

    void sbSaveGtinClick();
    void sbCorrectClick();
    void rowChosen();
    void addToSet();
    void fillCountry(const QString &country);

    /// The catalogue took the editor's card, or may have.
    void oneCardSent(const CatalogueCard &card);
    /// The row in the editor may have got its GTIN with all others: updating it must not wipe it
    /// out.
    void showGivenGtin();

private:
    int rowWithGtin(const CatalogueCard &card) const;
    void updateRow(int row, CatalogueCard card);
    void followRow();

    QWidget &m_window;
    const WorkbenchGroup &m_group;
    CardEditor &m_editor;
    CardTablePane &m_pane;
    CardTable &m_table; ///< of the pane
};
