#pragma once

#include "card_form.h"
#include "fields_owner.h"

class SentCards;

/// Holds one card and shows it in the fields that the group describes. What no field can show stays
/// as it is. The name builds itself while the fields are filled in, until the user writes his own.
class CardEditor : public CardForm
{
    Q_OBJECT

public:
    explicit CardEditor(const WorkbenchGroup &group, const SentCards *sent = nullptr,
                        QWidget *parent = nullptr);

    /// What would be sent: fields that the card hasn't are empty.
    CatalogueCard card() const;
    /// With what no field shows.
    const CatalogueCard &wholeCard() const { return m_card; }
    /// Replaces the whole card; looking at it changes none of its values. The key is that of a card
    /// of the table.
    void setCard(const CatalogueCard &card, int key = 0);
    /// Another card as the beginning of a new one of this participant.
    void setCopy(CatalogueCard card);
    /// The same of another producer's, as the group wants it.
    void setForeignCopy(CatalogueCard card);
    /// A new card of the same kind, with nothing of the present one.
    void clear();

    /// Whose the fields are. It changes when the user comes to another card or asks for a new one,
    /// never by itself.
    const FieldsOwner &owner() const { return m_owner; }
    /// Whether the fields have something that stands neither in the table nor in the catalogue.
    bool hasTyped() const;
    /// The card in the fields was added to the table, put right there or sent: it is that one.
    void stay(int key);
    /// The card of the table has gone from there, or stands in another table now.
    void leaveRow();
    void moveToRow(int key);

    void setNaming(const Naming &naming);
    /// Whether new cards are being made: then a heading brings its sample's values.
    void setComposing(bool composing) { m_composing = composing; }

    /// Whether there are cards whose country can be filled in.
    void setFillsTable(bool fills);
    /// A country that isn't one of the list goes into no card.
    void tellOfLostCountry();

    CardKind kind() const { return m_card.kind().value_or(CardKind::Unit); }

    /// GTINs for this card, if it lacks one, and for the next ones.
    void offerGtins(const QStringList &gtins);
    /// What the fields show becomes a new card. False when there is no GTIN for another one: then
    /// they are still the old one's.
    bool becomeAnother();
    /// Whether the user has written a GTIN for another card than the fields were.
    bool hasOtherGtin() const;
    /// The same with the first of these.
    void beginAnother(const QStringList &gtins);
    /// The card in the fields has got what this one has of the catalogue.
    void setNumbers(const CatalogueCard &card, FieldsOwner::Kind kind);

    enum class Use { Add, Send };
    /// Whether the card may be added to the table or sent; says why not, asks whose it is and
    /// offers to get a missing GTIN.
    bool CheckKartNK(Use use);

    /// The field that differs from card to card gets the focus.
    void comeTo(CardField field);
    /// As if the user had chosen it.
    void setValue(CardField field, const QString &value);
    void setCustomsCode(const QString &code) { setValue(CardFields::TariffCode, code); }

signals:
    void kindChosen();
    void gtinWanted();                    ///< for the card in the fields, which has none
    void copyWanted(const QString &gtin); ///< of the card that has it
    void ownerChanged();
    void typed(); ///< into any field
    void pictureWanted(const QString &name, const QString &address);
    void lookUpWanted(const EditorField &field); ///< the button behind it was pressed
    /// "Заполнить": the country is to be that of all cards in the table.
    void countryForAll(const QString &country);

private:
    void cbTovarGtinSelect(const QString &kind);
    void changeGtin(const QString &gtin);
    void fieldChanged(CardField field, const QString &value);
    void changed(CardField field, const CatalogueCard &before);
    void settle(CardField changed, const CatalogueCard &before);
    void followHeading(CardField changed);
    void load(const CatalogueCard &card);
    void startAnew();
    void showOwner();

    void setOwner(const FieldsOwner &owner);
    bool isKnown() const;
    void becomeNew();
    void takeNextGtin();
    void chooseOwnName(bool own);
    void UpdateMemo();
    void cbContryClick();

    const WorkbenchGroup &m_group;
    const SentCards *m_sent; ///< may be none
    CatalogueCard m_card;
    FieldsOwner m_owner;
    Naming m_naming;
    QString m_headingBefore; ///< while a set is made
    bool m_composing = true;
};
