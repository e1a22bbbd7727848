#pragma once

#include "card_reading.h"
#include "card_rows.h"
#include "grid_model.h"

/// The cards that the workbench shows: either what the catalogue lists, or whole cards that are
/// being composed. Column 0 is the row's number. A set has a row for each of its pieces.
class CardTable : public GridModel
{
    Q_OBJECT

public:
    enum class Mode {
        Listed,  ///< "AL"
        Composed ///< "TK" and "NABOR"
    };
    /// Columns of listed cards.
    enum Column {
        Number,
        Gtin,
        Name,
        Brand,
        Status,
        DetailedStatus,
        Reason,
        GoodId,
        Date,
        Time,
        ColumnCount
    };

    explicit CardTable(const WorkbenchGroup &group, QObject *parent = nullptr);

    Mode mode() const { return m_mode; }
    int count() const { return int(isComposed() ? m_cards.size() : m_listed.size()); }
    bool isComposed() const { return m_mode == Mode::Composed; }

    const QVector<ListedCard> &listed() const { return m_listed; }
    const QVector<CatalogueCard> &cards() const { return m_cards; }

    int cardOf(int row) const; ///< -1 for none
    int rowOf(int card) const; ///< its first
    bool hasPieces() const { return m_contents.pieces; }

    /// Names a composed card as long as it stands here, wherever it comes to stand.
    int keyOf(int card) const { return m_keys.at(card); }
    int cardWith(int key) const { return int(m_keys.indexOf(key)); } ///< -1 when it has gone

    /// Why the composed card can't be sent; "" when it can.
    QString fault(int card) const { return m_faults.value(card); }
    /// Whether the column is needed: some are only there for values that few cards have.
    bool isColumnShown(int column) const;
    /// Those that the user works by, the most important one first.
    QList<int> mainColumns() const;

    /// Whose numbers the cards have.
    const QString &company() const { return m_company; }
    void setCompany(const QString &inn) { m_company = inn; }

    /// Composed cards that stand in no workbook and not in the catalogue.
    bool hasUnsaved() const { return m_hasUnsaved && isComposed() && count() > 0; }
    void setUnsaved(bool unsaved) { m_hasUnsaved = unsaved; }

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;

    void showListed(const QVector<ListedCard> &cards);
    /// Other values for the same listed cards.
    void changeListed(const QVector<ListedCard> &cards);
    /// Cards that stand somewhere else as well.
    void showComposed(const QVector<CatalogueCard> &cards);
    void addCard(const CatalogueCard &card);
    void setCard(int card, const CatalogueCard &value);
    /// Other values for the same cards; the user stays in his row.
    void changeCards(const QVector<CatalogueCard> &cards);
    void deleteCard(int card);
    /// Empties the table; its mode stays.
    void clearCards();

private:
    void setCards(const QVector<CatalogueCard> &cards);
    void show();
    void showTitles();
    void showFaults();
    std::vector<Row> composedRows() const;
    TableLayout layout() const;

    const WorkbenchGroup &m_group;
    QString m_company;
    Mode m_mode = Mode::Listed;
    QVector<ListedCard> m_listed;
    QVector<CatalogueCard> m_cards;
    QVector<int> m_keys; ///< of the cards
    int m_lastKey = 0;
    bool m_hasUnsaved = false;
    /// Decided when the table is filled: its columns mustn't shift while rows go and change.
    TableContents m_contents;
    QStringList m_faults; ///< of the composed cards
};
