#pragma once

#include "card_reading.h"
#include "card_rows.h"
#include "grid_model.h"

/// The cards that the workbench shows: either what the catalogue lists, or whole cards that are
/// being composed. Column 0 is the row's number.
class CardTable : public GridModel
{
    Q_OBJECT

public:
    enum class Mode {
        Listed,  ///< "AL"
        Composed ///< "TK"
    };
    /// Columns of listed cards.
    enum Column { Number, Gtin, Name, Brand, Status, DetailedStatus, GoodId, Date, Time };

    explicit CardTable(const WorkbenchGroup &group, QObject *parent = nullptr);

    Mode mode() const { return m_mode; }
    int count() const { return int(isComposed() ? m_cards.size() : m_listed.size()); }
    bool isComposed() const { return m_mode == Mode::Composed; }

    const QVector<ListedCard> &listed() const { return m_listed; }
    const QVector<CatalogueCard> &cards() const { return m_cards; }

    /// Why the composed card can't be sent; "" when it can.
    QString fault(int row) const;
    /// Whether the column is needed: some are only there for values that few cards have.
    bool isColumnShown(int column) const;

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;

    void showListed(const QVector<ListedCard> &cards);
    void showComposed(const QVector<CatalogueCard> &cards);
    void addCard(const CatalogueCard &card);
    void setCard(int row, const CatalogueCard &card);
    /// Other values for the same cards; the user stays in his row.
    void changeCards(const QVector<CatalogueCard> &cards);
    void deleteCard(int row);
    /// Empties the table; its mode stays.
    void clearCards();

private:
    void show();
    void showTitles();
    TableLayout layout() const;

    const WorkbenchGroup &m_group;
    Mode m_mode = Mode::Listed;
    QVector<ListedCard> m_listed;
    QVector<CatalogueCard> m_cards;
    /// Decided when the table is filled: its columns mustn't shift while rows go and change.
    bool m_hasQuantities = false;
    mutable QStringList m_faults; ///< made when first asked for
};
