/*
 * Holds the cards of the table and keeps the grid's rows in step with them. The table shows either
 * cards listed by the catalogue, one row each, or composed ones, where a set takes a row for each
 * piece; cardOf() and rowOf() translate between the two counts. show() rebuilds rows and columns
 * from the cards, while smaller changes edit the rows in place. Titles depend on the first card
 * and faults on all cards, so both are renewed after composed cards change.
 */
#include "card_table.h"

#include "row_faults.h"

namespace
{
GridModel::Row listedRow(const ListedCard &card)
{
    // The first cell belongs to the row number. The others stand in the order of the titles in
    // showTitles(), so the two lists have to change together.
    return {"",          card.gtin,   card.name, card.brand, card.status, card.detailedStatus,
            card.reason, card.goodId, card.date, card.time};
}
} // namespace

CardTable::CardTable(const WorkbenchGroup &group, QObject *parent)
    : GridModel(parent)
    , m_group(group)
{
}

int CardTable::cardOf(int row) const
{
    // With one row for each card the row is the card. A negative row comes back negative.
    if (row < 0 || !hasPieces())
        return row < count() ? row : -1;
    for (int card = 0; card < m_cards.size(); ++card) {
        // Takes off the rows of one card after another. With cards of 3 and 1 rows, row 3 becomes
        // 0, then -1, which is card 1; row 4 never gets below zero and gives -1.
        row -= rowsOf(m_cards.at(card));
        if (row < 0)
            return card;
    }
    return -1;
}

int CardTable::rowOf(int card) const
{
    if (!hasPieces())
        return card;
    int row = 0;
    for (int i = 0; i < card; ++i)
        row += rowsOf(m_cards.at(i));
    return row;
}

void CardTable::showListed(const QVector<ListedCard> &cards)
{
    m_mode = Mode::Listed;
    m_listed = cards;
    // show() prefers composed cards whenever there are some, so they have to go first.
    setCards({});
    show();
}

void CardTable::changeListed(const QVector<ListedCard> &cards)
{
    m_listed = cards;
    if (cards.isEmpty())
        return;
    // Rows are overwritten by position and none are added, so there must not be more cards than
    // rows shown.
    editRows([&](std::vector<Row> &rows) {
        for (qsizetype row = 0; row < cards.size(); ++row)
            rows[std::size_t(row)] = listedRow(cards.at(row));
    });
}

void CardTable::setCards(const QVector<CatalogueCard> &cards)
{
    m_cards = cards;
    m_keys.clear();
    // Keys run parallel to the cards and are not used twice, so a key kept from earlier can't
    // match a new card.
    for (qsizetype i = 0; i < cards.size(); ++i)
        m_keys << ++m_lastKey;
}

void CardTable::showComposed(const QVector<CatalogueCard> &cards)
{
    m_mode = Mode::Composed;
    setCards(cards);
    m_listed.clear();
    m_hasUnsaved = false;
    show();
}

void CardTable::addCard(const CatalogueCard &card)
{
    if (!isComposed()) {
        m_mode = Mode::Composed;
        m_listed.clear();
    }
    m_cards << card;
    m_keys << ++m_lastKey;
    const TableContents contents = contentsOf(m_cards);
    // The first card decides the columns, and a later one may bring new ones, such as the
    // quantities of an order. Otherwise its rows are simply appended.
    if (count() == 1 || contents != m_contents) {
        show(); // it needs other columns
    } else {
        for (const QStringList &row : layout().rows(card))
            addRow(QStringList{""} + row);
        showFaults();
    }
    m_hasUnsaved = true;
}

void CardTable::setCard(int card, const CatalogueCard &value)
{
    QVector<CatalogueCard> cards = m_cards;
    cards[card] = value;
    changeCards(cards);
}

// The keys stay as they are, so these must be the same cards in the same order. There has to be at
// least one, because layout() reads the first.
void CardTable::changeCards(const QVector<CatalogueCard> &cards)
{
    // Compared before the cards are replaced; a mark set earlier stays.
    m_hasUnsaved = m_hasUnsaved || cards != m_cards;
    m_cards = cards;
    const TableContents contents = contentsOf(cards);
    if ((contents.pieces && !m_contents.pieces) || (contents.words && !m_contents.words)) {
        show(); // it needs other columns
        return;
    }
    // m_contents is still that of the last show(), so the rows are built for the kinds of columns
    // already there.
    editRows([this](std::vector<Row> &rows) { rows = composedRows(); });
    showTitles();
    showFaults();
}

void CardTable::deleteCard(int card)
{
    // Without cards there is no layout to take titles from, so removing the last one empties the
    // table as a whole.
    if (count() == 1) {
        clearCards();
        return;
    }
    const int first = rowOf(card);
    // Worked out while the card is still there: one that begins in row 4 and has 3 rows takes away
    // rows 4 to 6.
    const int last = isComposed() ? first + rowsOf(m_cards.at(card)) - 1 : first;
    if (isComposed()) {
        m_cards.remove(card);
        m_keys.remove(card);
    } else {
        m_listed.remove(card);
    }
    deleteRows(first, last);
    showTitles();
    showFaults();
}

void CardTable::clearCards()
{
    setCards({});
    m_listed.clear();
    m_hasUnsaved = false;
    show();
}

bool CardTable::isColumnShown(int column) const
{
    return m_cards.isEmpty() || column == Number ||
           isColumnNeeded(layout().columns().at(column - 1), m_cards);
}

QList<int> CardTable::mainColumns() const
{
    if (m_cards.isEmpty())
        return {Gtin, DetailedStatus, Reason};
    const TableLayout shown = layout();
    // The column of the status has to be last, because showFaults() writes there.
    return {columnOf(CardFields::Gtin, shown.columns()) + 1,
            columnOf(CardFields::Status, shown.columns()) + 1};
}

/// The pointer over a row tells all of what is wrong with it.
QVariant CardTable::data(const QModelIndex &index, int role) const
{
    const int card = role == Qt::ToolTipRole && isComposed() ? cardOf(index.row()) : -1;
    if (card < 0)
        return GridModel::data(index, role);
    return fault(card).isEmpty() ? m_cards.at(card)[CardFields::Status] : fault(card);
}

TableLayout CardTable::layout() const
{
    // Needs at least one composed card and an m_contents that fits the rows shown.
    return {m_group, m_cards.first(), m_contents};
}

std::vector<GridModel::Row> CardTable::composedRows() const
{
    std::vector<Row> rows;
    // One layout serves all cards, so columns are worked out once for each heading and not for
    // each card.
    TableLayout layout = this->layout();
    for (const CatalogueCard &card : m_cards) {
        for (const QStringList &row : layout.rows(card))
            rows.push_back(QStringList{""} + row);
    }
    return rows;
}

void CardTable::show()
{
    // Has to come before layout() is used, which reads it.
    m_contents = contentsOf(m_cards);
    std::vector<Row> rows;
    int columns = ColumnCount;
    if (m_cards.isEmpty()) {
        for (const ListedCard &card : m_listed)
            rows.push_back(listedRow(card));
    } else {
        rows = composedRows();
        columns = int(layout().columns().size()) + 1;
    }
    // An empty table keeps a single column, for the one blank title that showTitles() gives it.
    replaceRows(std::move(rows), count() == 0 ? 1 : columns);
    showTitles();
    showFaults();
}

/// The first card decides what they say, and it may have gone or changed.
void CardTable::showTitles()
{
    QStringList titles{"№"};
    if (!m_cards.isEmpty()) {
        // Named on purpose: columns() returns a reference into the layout, and a temporary could
        // be gone while the loop still runs.
        const TableLayout shown = layout();
        for (const TableColumn &column : shown.columns())
            titles << (column.field == CardFields::Status ? QString("Состояние") : column.title);
    } else if (!m_listed.isEmpty()) {
        titles << QStringList{
            "GTIN",    "Наименование", "Товарный знак", "Статус", "Подробный статус",
            "Причина", "ID Товара",    "Дата",          "Время"};
    } else {
        titles = {""};
    }
    setTitles(titles);
}

/// What keeps a card from being sent stands in its row, in place of its status.
void CardTable::showFaults()
{
    // Renewed before the early return, so faults of removed cards don't linger.
    m_faults = rowFaults(m_cards, m_group);
    if (m_cards.isEmpty())
        return;
    const int column = mainColumns().last();
    const OneChange change(*this);
    int row = 0;
    for (int card = 0; card < m_cards.size(); ++card) {
        const QString told =
            fault(card).isEmpty() ? m_cards.at(card)[CardFields::Status] : fault(card);
        // Only cells that differ are written. A fault that has been mended gives way to the card's
        // status again.
        if (text(row, column) != told)
            setText(row, column, told);
        // Only the first row of a card is written: with cards of 3 and 1 rows, those are rows 0
        // and 3.
        row += rowsOf(m_cards.at(card));
    }
}
