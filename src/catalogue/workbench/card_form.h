#pragma once

#include "workbench_group.h"

#include <QWidget>

#include <memory>

class DescribedFields;

namespace Ui
{
class CardForm;
}

/// All fields of a card on their pages. It shows a card and tells what the user changes; the card
/// itself belongs to the editor.
class CardForm : public QWidget
{
    Q_OBJECT

public:
    ~CardForm() override;

    /// As if the user had chosen it.
    void setKind(CardKind kind);
    /// One more of it when the set has it already.
    void addToSet(const SetComponent &component);
    /// GTINs that new cards can have, the next one first.
    QStringList offeredGtins() const;

    /// The settings of the workbench are a further page.
    int addPage(QWidget *page, const QString &title);
    void showPage(int page);
    void setPageVisible(int page, bool visible);

signals:
    void pageShown(int page);
    void anotherGtinWanted(); ///< for a new card
    void freeGtinsWanted();   ///< those that no card has yet
    void permitInfoWanted();  ///< support staff look at the answer in the exchange log
    void setTemplateWanted(); ///< a workbook that begins with the set in the fields

    // By the user. What the group describes is told by described().
    void kindPicked(const QString &kind);
    void gtinTyped(const QString &gtin);
    void nameTyped(const QString &name);
    void ownNameSwitched();
    void piecesChanged(const QVector<SetComponent> &pieces);
    void copyPressed();
    void picturePressed();

protected:
    explicit CardForm(const WorkbenchGroup &group, QWidget *parent = nullptr);

    DescribedFields &described() const { return *m_fields; }
    void showCard(const CatalogueCard &card);
    void showKind(const CatalogueCard &card, const QString &title);
    /// Comes to the field's page as well.
    void comeToField(CardField field, const CatalogueCard &card);
    void endTyping() const;

    void setOfferedGtins(const QStringList &gtins);
    /// The user writes the name himself.
    bool hasOwnName() const;
    void setOwnName(bool own);
    /// The card has the values that few cards need.
    bool wantsOptional() const;
    void setWantsOptional(bool wants);

    void keyPressEvent(QKeyEvent *event) override;

private:
    void connectFields();
    void connectPieces();
    void showPieceButtons();
    void cbNotMandatClick();

    std::unique_ptr<Ui::CardForm> ui;
    const WorkbenchGroup &m_group;
    DescribedFields *m_fields;
    bool m_isSet = false;
    bool m_showing = false; ///< the fields change because a card is shown, not by the user
};

/// The catalogue gives technical cards theirs, which the user looks them up by.
bool hasGtin(const CatalogueCard &card);
