#pragma once

#include "gtin_card_table.h"
#include "sorted_view.h"

#include <QDialog>

#include <memory>

class CompanyLookup;
class NameByInn;
class QLineEdit;
struct ProgramState;

namespace Ui
{
class TGtin_Frm;
}

/// "Карточка GTIN": lists the participant's goods and edits what he tells of them himself.
class TGtin_Frm : public QDialog
{
    Q_OBJECT

public:
    /// The goods with the GTIN are shown first, if it is one.
    TGtin_Frm(ProgramState &state, CompanyLookup &companies, QWidget *parent,
              const QString &gtin = {});
    ~TGtin_Frm() override;

    void reject() override;

private:
    void connectFields();
    void clearCard();
    void FormShow();
    void showGoods(int row); ///< selects them, and shows their card
    void showCard(int row);
    void sbSearshClick();
    /// The same once the user has settled what becomes of the card shown.
    void search();
    void sbSaveGtinClick();
    /// Keeps the fields as the card of these goods. False when it is not on the disk; the user
    /// knows why.
    bool save(const QString &gtin);
    void sbDelGtinClick();
    void sbPriceClick();
    void edINN_GTINChange();
    void edINN_GTINExit();
    void showPicture();
    void choosePicture();

    /// What stands in the fields, in the columns of the list, as the card of these goods.
    GridModel::Row typedCard(const QString &gtin) const;
    QString typedGtin() const;
    bool isChanged() const;
    /// Whose the fields are. They belong to the card shown, but what is typed after the GTIN of
    /// goods that have none belongs to these.
    QString gtinOfFields() const;
    void rememberCard();
    /// Asks when something was typed since then. True when the fields may show something else.
    bool cardMayGo();
    void refuse(const QString &text, QWidget *field);

    std::unique_ptr<Ui::TGtin_Frm> ui;
    NameByInn *m_producerName;
    GtinCardTable m_goods;
    SortedView m_view;
    /// Most fields hold a text of one column each.
    QList<std::pair<int, QLineEdit *>> m_fields;
    GridModel::Row m_shownCard;  ///< as it was before anything was typed
    QString m_shownGtin;         ///< empty while no card is shown
    int m_shownRow = 0;          ///< of the goods
    bool m_hasOtherGtin = false; ///< in its field
    bool m_wasChanged = false;   ///< when the user began to type another GTIN
    bool m_isRateChosen = false; ///< since the card came up
    QString m_inn;               ///< whose the producer's name is, as far as is known
};
