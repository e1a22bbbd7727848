#pragma once

#include "workbench_group.h"

#include <QSet>
#include <QWidget>

#include <memory>

class DescribedFields;

namespace Ui
{
class CardEditor;
}

/// Holds one card and shows it in the fields that the group describes. What no field can show stays
/// as it is. The name builds itself while the fields are filled in, until the user writes his own.
class CardEditor : public QWidget
{
    Q_OBJECT

public:
    explicit CardEditor(const WorkbenchGroup &group, QWidget *parent = nullptr);
    ~CardEditor() override;

    /// What would be sent: fields that the card hasn't are empty.
    CatalogueCard card() const;
    /// Replaces the whole card; looking at it changes none of its values.
    void setCard(const CatalogueCard &card);
    /// Another card as the beginning of a new one of this participant.
    void setCopy(CatalogueCard card);
    /// The same of another producer's, as the group wants it.
    void setForeignCopy(CatalogueCard card);
    /// Empty fields: when another card is to be read, nothing of the present one may stay.
    void clear();

    void setNaming(const Naming &naming);
    /// Whether new cards are being made: then a heading brings its sample's values.
    void setComposing(bool composing) { m_composing = composing; }

    /// Whether there are cards whose country can be filled in.
    void setFillsTable(bool fills);
    /// A country that isn't one of the list goes into no card.
    void tellOfLostCountry();

    CardKind kind() const { return m_card.kind().value_or(CardKind::Unit); }
    void setKind(CardKind kind);

    /// GTINs to choose from; the first is taken.
    void offerGtins(const QStringList &gtins);
    const QStringList offeredGtins() const;
    /// The catalogue has accepted a new card with it: the next one needs another.
    void gtinUsed(const QString &gtin);
    /// The catalogue has cards with them: a new card mustn't take one over from the old.
    void gtinsSent(const QStringList &gtins);
    /// The row that the fields were filled from has gone.
    void leaveRow();

    /// Whether the card may be added or sent; says why not, and offers to get a missing GTIN.
    bool CheckKartNK();

    /// The field that differs from card to card gets the focus.
    void comeTo(CardField field);
    /// As if the user had chosen it.
    void setValue(CardField field, const QString &value);
    void setCustomsCode(const QString &code) { setValue(CardFields::TariffCode, code); }
    /// One more of it when the set has it already.
    void addToSet(const SetComponent &component);

    /// The settings of the workbench are a further page.
    int addPage(QWidget *page, const QString &title);
    void showPage(int page);
    void setPageVisible(int page, bool visible);

signals:
    void pageShown(int page);
    void kindChosen();
    void gtinWanted();                    ///< a new one
    void freeGtinsWanted();               ///< those that no card has yet
    void copyWanted(const QString &gtin); ///< of the card that has it
    /// The fields are a new card from now on: no row's, and none of the catalogue's.
    void becameNew();
    void pictureWanted(const QString &name, const QString &address);
    void lookUpWanted(const EditorField &field); ///< the button behind it was pressed
    void permitInfoWanted();  ///< support staff look at the answer in the exchange log
    void setTemplateWanted(); ///< a workbook that begins with the set in the fields
    /// "Заполнить": the country is to be that of all cards in the table.
    void countryForAll(const QString &country);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void fieldChanged(CardField field, const QString &value);
    void changed(CardField field);
    void settle(CardField changed);
    void followHeading(CardField changed);
    void showCard();
    void showKind();

    bool isKnown() const;
    void becomeNew();
    void takeNextGtin();
    bool hasGtin() const;
    bool wantsOptional() const;
    void UpdateMemo();
    void cbTovarGtinSelect();
    void cbNotMandatClick();
    void cbContryClick();

    void showFault(const CardFault &fault);
    bool askForGtin();
    bool confirmExisting();

    std::unique_ptr<Ui::CardEditor> ui;
    const WorkbenchGroup &m_group;
    DescribedFields *m_fields;
    CatalogueCard m_card;
    QSet<QString> m_sentGtins;
    Naming m_naming;
    bool m_nameIsBuilt = false; ///< the card came with the name that its fields give
    QString m_headingBefore;    ///< while a set is made
    bool m_composing = true;
    bool m_showing = false; ///< the fields change because the card is shown, not by the user
};
