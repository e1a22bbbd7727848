#include "card_table.h"

#include "card_rows.h"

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
    addRow(QStringList{""} + cardRow(card, tableColumns(m_group, m_cards.first())));
}

void CardTable::setCard(int row, const CatalogueCard &card)
{
    m_cards[row] = card;
    const QStringList cells = cardRow(card, tableColumns(m_group, m_cards.first()));
    const OneChange change(*this);
    for (int column = 0; column < cells.size(); ++column)
        setCell(column + 1, row, cells.at(column));
}

void CardTable::deleteCard(int row)
{
    if (count() == 1) {
        clearCards();
        return;
    }
    if (isComposed())
        m_cards.remove(row);
    else
        m_listed.remove(row);
    deleteRow(row);
}

void CardTable::clearCards()
{
    m_cards.clear();
    m_listed.clear();
    show();
}

void CardTable::show()
{
    QStringList titles{"№"};
    std::vector<Row> rows;
    if (m_cards.isEmpty()) {
        titles << QStringList{
            "GTIN",      "Наименование", "Товарный знак", "Статус", "Подробный статус",
            "ID Товара", "Дата",         "Время"};
        for (const ListedCard &card : m_listed)
            rows.push_back({"", card.gtin, card.name, card.brand, card.status, card.detailedStatus,
                            card.goodId, card.date, card.time});
    } else {
        const QVector<TableColumn> columns = tableColumns(m_group, m_cards.first());
        for (const TableColumn &column : columns)
            titles << column.title;
        for (const CatalogueCard &card : m_cards)
            rows.push_back(QStringList{""} + cardRow(card, columns));
    }
    if (count() == 0)
        titles = {""};
    const int columns = int(titles.size());
    replaceRows(std::move(rows), columns);
    setTitles(titles);
}
