/*
 * Joins the catalogue's list of goods with the cards kept on file into one table, and writes
 * changes to the cards back. Changes go to the file first and reach the table only if that worked,
 * so the two don't drift apart. import() is the exception: it writes the file alone, and load()
 * has to follow before the new values show.
 */
#include "gtin_card_table.h"

#include "gtin_list.h"
#include "text.h"

#include <QSet>

GtinCardTable::GtinCardTable(const ProgramState &state)
    : m_listFile(gtinListFile(state))
    , m_cards(state)
{
}

void GtinCardTable::load()
{
    std::vector<Row> list = readGtinList(m_listFile);
    QStringList titles = {"№", "GTIN", "Наименование товара", "Товарный знак"};
    // The first row of the list holds its titles and must be taken out, or it would be listed as
    // goods.
    if (!list.empty()) {
        titles = list.front();
        list.erase(list.begin());
    }
    titles.resize(GtinColumn::FirstOfCard); // those of the card are the program's own
    titles.resize(GtinColumn::Count);
    for (const GtinCardField &field : gtinCardFields())
        titles[field.column] = field.title;

    QSet<QString> listed;
    for (const Row &row : list)
        listed << row.value(GtinColumn::Gtin);
    // Goods that have a card but aren't in the list follow at the end, with just their GTIN until
    // the card is read.
    for (const QString &gtin : m_cards.gtins()) {
        if (!listed.contains(gtin))
            list.push_back({{}, gtin});
    }
    for (Row &row : list)
        m_cards.read(row.value(GtinColumn::Gtin), row);
    replaceRows(std::move(list), GtinColumn::Count);
    setTitles(titles);
}

QStringList GtinCardTable::brands() const
{
    QStringList brands;
    for (int i = 0; i < rows(); ++i)
        brands << text(i, GtinColumn::Brand);
    // Goods without a brand would otherwise add an empty entry to the choice.
    brands.removeAll(QString());
    brands.removeDuplicates();
    brands.sort(Qt::CaseInsensitive);
    return brands;
}

int GtinCardTable::rowOf(const QString &gtin) const
{
    for (int i = 0; i < rows(); ++i) {
        if (text(i, GtinColumn::Gtin) == gtin)
            return i;
    }
    return -1;
}

int GtinCardTable::save(const Row &card, const Row &shown)
{
    if (!m_cards.write(card, shown))
        return -1;
    const QString gtin = card.value(GtinColumn::Gtin);
    if (rowOf(gtin) < 0)
        addRow({{}, gtin});
    const int place = rowOf(gtin);
    // The card is read back from the file into a copy of the row, so the table shows what was kept
    // and not what was typed.
    Row saved = row(place);
    m_cards.read(gtin, saved);
    const OneChange change(*this);
    // The columns before FirstOfCard are left as they are, since they don't belong to the card.
    for (int column = GtinColumn::FirstOfCard; column < GtinColumn::Count; ++column)
        setText(place, column, saved.at(column));
    return place;
}

bool GtinCardTable::erase(const QString &gtin)
{
    if (!m_cards.erase(gtin))
        return false;
    if (const int place = rowOf(gtin); place >= 0)
        deleteRow(place);
    return true;
}

GtinCardTable::Imported GtinCardTable::import(const QStringList &lines, CardImport kind,
                                              const QString &rate)
{
    // Indexed by the value of CardImport, so the order must follow that enum.
    static constexpr int columns[] = {GtinColumn::Price, GtinColumn::Ean, GtinColumn::OzonId};
    Imported imported;
    QList<GtinCards::Field> fields;
    for (int i = 0; i < rows(); ++i) {
        const QString gtin = trimmedText(text(i, GtinColumn::Gtin));
        const QString value = importedValue(lines, gtin, kind);
        // Goods that the file gives no value for keep what their card has.
        if (value.isEmpty())
            continue;
        ++imported.goods;
        fields.append({gtin, columns[int(kind)], value});
        // A price adds a second field for the same goods, which is why goods are counted apart
        // from the fields.
        if (kind == CardImport::Price && !rate.isEmpty())
            fields.append({gtin, GtinColumn::VatRate, rate});
    }
    // All fields go in one call after the loop, so there is one result for the whole import.
    imported.isWritten = m_cards.writeFields(fields);
    return imported;
}
