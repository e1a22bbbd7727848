#include "card_table.h"

#include "row_faults.h"

CardTable::CardTable(const WorkbenchGroup &group, QObject *parent)
    : GridModel(parent)
    , m_group(group)
{
}

void CardTable::showListed(const QVector<ListedCard> &cards)
{
    m_mode = Mode::Listed;
    m_listed = cards;
    m_cards.clear();
    show();
}

void CardTable::showComposed(const QVector<CatalogueCard> &cards)
{
    m_mode = Mode::Composed;
    m_cards = cards;
    m_listed.clear();
    show();
}

void CardTable::addCard(const CatalogueCard &card)
{
    if (!isComposed() || m_cards.isEmpty()) {
        showComposed({card});
        return;
    }
    m_cards << card;
    m_faults.clear();
    addRow(QStringList{""} + layout().row(card));
}

void CardTable::setCard(int row, const CatalogueCard &card)
{
    m_cards[row] = card;
    m_faults.clear();
    const QStringList cells = layout().row(card);
    const OneChange change(*this);
    for (int column = 0; column < cells.size(); ++column)
        setText(row, column + 1, cells.at(column));
    showTitles();
}

void CardTable::changeCards(const QVector<CatalogueCard> &cards)
{
    m_cards = cards;
    m_faults.clear();
    TableLayout layout = this->layout();
    editRows([&](std::vector<Row> &rows) {
        for (qsizetype row = 0; row < m_cards.size(); ++row)
            rows[std::size_t(row)] = QStringList{""} + layout.row(m_cards.at(row));
    });
}

void CardTable::deleteCard(int row)
{
    if (count() == 1) {
        clearCards();
        return;
    }
    m_faults.clear();
    if (isComposed())
        m_cards.remove(row);
    else
        m_listed.remove(row);
    deleteRow(row);
    showTitles();
}

void CardTable::clearCards()
{
    m_cards.clear();
    m_listed.clear();
    show();
}

QString CardTable::fault(int row) const
{
    if (m_faults.isEmpty())
        m_faults = rowFaults(m_cards, m_group);
    return m_faults.value(row);
}

bool CardTable::isColumnShown(int column) const
{
    return m_cards.isEmpty() || column == Number ||
           isColumnNeeded(layout().columns().at(column - 1), m_cards);
}

/// The pointer over a red row tells what is wrong with it.
QVariant CardTable::data(const QModelIndex &index, int role) const
{
    if (role != Qt::ToolTipRole || index.row() >= m_cards.size())
        return GridModel::data(index, role);
    const QString why = fault(index.row());
    return why.isEmpty() ? m_cards.at(index.row())[CardFields::Status] : why;
}

TableLayout CardTable::layout() const
{
    return {m_group, m_cards.first(), m_hasQuantities};
}

void CardTable::show()
{
    m_faults.clear();
    m_hasQuantities = hasQuantities(m_cards);
    std::vector<Row> rows;
    int columns = Time + 1;
    if (m_cards.isEmpty()) {
        for (const ListedCard &card : m_listed)
            rows.push_back({"", card.gtin, card.name, card.brand, card.status, card.detailedStatus,
                            card.goodId, card.date, card.time});
    } else {
        TableLayout layout = this->layout();
        columns = int(layout.columns().size()) + 1;
        for (const CatalogueCard &card : m_cards)
            rows.push_back(QStringList{""} + layout.row(card));
    }
    replaceRows(std::move(rows), count() == 0 ? 1 : columns);
    showTitles();
}

/// The first card decides what they say, and it may have gone or changed.
void CardTable::showTitles()
{
    QStringList titles{"№"};
    if (!m_cards.isEmpty()) {
        const TableLayout shown = layout();
        for (const TableColumn &column : shown.columns())
            titles << column.title;
    } else if (!m_listed.isEmpty()) {
        titles << QStringList{
            "GTIN",      "Наименование", "Товарный знак", "Статус", "Подробный статус",
            "ID Товара", "Дата",         "Время"};
    } else {
        titles = {""};
    }
    setTitles(titles);
}
