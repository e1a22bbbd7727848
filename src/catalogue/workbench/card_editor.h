#pragma once

#include "workbench_group.h"

#include <QWidget>

#include <memory>

class AutoCompleteBox;
class QFormLayout;
class QLabel;

namespace Ui
{
class CardEditor;
}

/// The fields of one card, as the group describes them. The name builds itself while they are
/// filled in, until the user writes his own.
class CardEditor : public QWidget
{
    Q_OBJECT

public:
    explicit CardEditor(const WorkbenchGroup &group, QWidget *parent = nullptr);
    ~CardEditor() override;

    /// What the fields hold now.
    CatalogueCard card() const;
    /// Replaces every field. A name that the card has stays as it is.
    void setCard(const CatalogueCard &card);
    /// Another producer's card as the beginning of a technical one.
    void setCopy(CatalogueCard card);

    void setNaming(const Naming &naming);
    /// Whether new cards are being made: then a heading brings its sample's values.
    void setComposing(bool composing) { m_composing = composing; }

    /// Whether there are cards whose country can be filled in.
    void setFillsTable(bool fills);
    /// A country that isn't one of the list goes into no card.
    void tellOfLostCountry();

    CardKind kind() const;
    void setKind(CardKind kind);

    /// GTINs to choose from; the first is taken.
    void offerGtins(const QStringList &gtins);
    const QStringList offeredGtins() const;

    /// Whether the card may be added or sent; says why not, and offers to get a missing GTIN.
    bool CheckKartNK();

    /// The field that differs from card to card gets the focus.
    void comeToArticle();
    void setCustomsCode(const QString &code);
    /// The catalogue's card that was clicked becomes the current component of the set.
    void putIntoSet(const SetComponent &component);

    /// The settings of the workbench are a further page.
    int addPage(QWidget *page, const QString &title);
    void showPage(int page);
    void setPageVisible(int page, bool visible);

signals:
    void pageShown(int page);
    void kindChosen();
    void gtinWanted();      ///< a new one
    void freeGtinsWanted(); ///< those that no card has yet
    void customsCodeWanted();
    void permitInfoWanted(); ///< support staff look at the answer in the exchange log
    /// "Заполнить": the country is to be that of all cards in the table.
    void countryForAll(const QString &country);

private:
    struct Control;

    void makeFields();
    void alignLabels();
    void orderTabs();
    void makeField(const EditorField &field, QFormLayout &form);
    int headingOf(const CatalogueCard &card) const;

    void becomeNew();
    bool hasGtin() const;
    void showGtin();
    void fieldChanged(CardField field);
    void showFields();
    void UpdateMemo();
    void cbTovarGtinSelect();
    void cbNoSertClick();
    void cbNotMandatClick();
    void cbContryClick();
    void showFault(const CardFault &fault);
    bool askForGtin();
    bool confirmExisting();
    bool wantsOptional() const;

    std::unique_ptr<Ui::CardEditor> ui;
    const WorkbenchGroup &m_group;
    std::vector<Control> m_controls;
    Naming m_naming;
    QString m_goodId;           ///< always of the card that the fields show
    bool m_unread = false;      ///< the same
    bool m_nameIsBuilt = false; ///< the card came with the name that its fields give
    int m_headingBefore = -1;   ///< while a set is made
    bool m_composing = true;
    bool m_loading = false;
};
