#pragma once

#include "card_editor.h"

/// Whether the editor's card may be added to the table or sent: it says why not, asks whose it is
/// and offers to get a missing GTIN.
class CardCheck
{
public:
    CardCheck(CardEditor &editor, const WorkbenchGroup &group, const SentCards *sent);

    bool passes(CardEditor::Use use);

private:
    std::optional<CardFault> findFault() const;
    bool isSound(bool withGtin);
    bool agreesWhose();
    bool isNewToTable();
    bool agreesToNewGtin();
    bool getGtin();

    CardEditor &m_editor;
    const WorkbenchGroup &m_group;
    const SentCards *m_sent; ///< may be none
};
